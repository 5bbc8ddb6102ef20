/*
 * Gathers permissions, enabled features, agenda options and the readable months into one context
 * for the monthly reports. `obter` combines live streams, so a change in any of them gives a new
 * context, while the months are a plain argument: other months need another call. The service
 * keeps no state of its own.
 */
import { inject, Injectable } from '@angular/core';
import { combineLatest, map, of, switchMap, type Observable } from 'rxjs';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import type { OpcoesMeses } from '../../finance/consultas-financeiras.model';
import type { Contexto } from './tela-mensal.rules';

/** What the person may see of the monthly reports. */
@Injectable({ providedIn: 'root' })
export class ContextoMensal {
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);

  /** @param meses null while they cannot be read */
  obter(meses: OpcoesMeses | null): Observable<Contexto> {
    // Used twice below: as a value of the context and to decide which agendas are asked for.
    const relatorios$ = this.profissionais.possuiPermissao(
      PermissoesProfissional.financeiroPodeVisualizarRelatoriosMensais,
    );
    // The first context comes only once every one of these streams has given a value; one that
    // stays silent holds back all. The agenda statement needs the feature and the person's
    // permission, and the permission is asked for only while the feature is on. Without months the
    // list is empty and the current month null, so the rest of the context still arrives.
    return combineLatest({
      relatorios: relatorios$,
      agendamentos: this.habilitada(Funcionalidades.agendamentos),
      restaurantes: this.habilitada(Funcionalidades.restaurantes),
      entradasSaidas: this.habilitada(Funcionalidades.financeiroEntradasSaidas),
      extratoAgendas: this.habilitada(Funcionalidades.financeiroExtratoPgtoAgendas).pipe(
        switchMap((habilitada) =>
          habilitada
            ? this.profissionais.possuiPermissao(
                PermissoesProfissional.financeiroExtratoPgtoAgendasRelatorio,
              )
            : of(false),
        ),
      ),
      agendas: relatorios$.pipe(
        switchMap((relatorios) => this.profissionais.obterOpcoesAgenda(true, relatorios)),
      ),
    }).pipe(
      map((contexto) => ({
        ...contexto,
        agendamentosContinuos: !!meses?.agendamentoContinuo,
        meses: meses?.opcoes.map(({ valor }) => valor) ?? [],
        mesAtual: meses?.atual ?? null,
      })),
    );
  }

  private habilitada(funcionalidade: Funcionalidades): Observable<boolean> {
    return this.permissoes.funcionalidadeHabilitada(funcionalidade);
  }
}
