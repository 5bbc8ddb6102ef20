/*
 * Gathers the current establishment, the roles of the user and the features that are switched on
 * into one observable object. `DetalheEstabelecimentoComponent` provides the class, subscribes to
 * `dados$` and hands each value to its sections.
 */
import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { map, type ObservedValueOf } from 'rxjs';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { AgendasService } from '../../core/establishment/agendas.service';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { FormUtils } from '../../core/utils/form-utils';

/** The screen must not wait for the slowest of its sources. */
const PAUSA = 50;

/** What decides which parts of the dashboard somebody sees. */
@Injectable()
export class DadosPainel {
  /**
   * Must stay above `dados$`, whose initializer already uses it, also through `ligada`.
   */
  private readonly permissoes = inject(PermissoesService);

  private readonly estabelecimento$ = inject(AgendasService).objEstabelecimento$;

  /**
   * `naoEncontrado` turns true only when the establishment has been answered with nothing, so the
   * page can tell one that is missing from one still on its way.
   */
  readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      estabelecimento: this.estabelecimento$,
      naoEncontrado: this.estabelecimento$.pipe(map((estabelecimento) => !estabelecimento)),
      administradorGeral: this.permissoes.possuiPermissaoAdministradorGeral(),
      administrador: this.permissoes.possuiPermissaoEstabelecimento(true),
      agendamentos: this.ligada('agendamentos'),
      restaurantes: this.ligada('restaurantes'),
      fidelizacao: this.ligada('fidelizacao'),
      recibos: this.ligada('financeiroReciboPagamentoClientes'),
      impressaoRecibos: this.ligada('financeiroImpressaoReciboPagamentoClientes'),
      termosServicos: this.ligada('termosServicos'),
      financeiroFormasPagamento: this.ligada('financeiroFormasPagamento'),
      restaurantesPodeEditarConfiguracoes: inject(ProfissionaisService).possuiPermissao(
        PermissoesProfissional.restaurantesPodeEditarConfiguracoes,
      ),
      impressao: this.ligada('pedidosImpressao'),
      // The printer is coupled with the phone on which its settings are opened.
      impressaoBluetooth: this.ligada('pedidosImpressaoBluetooth').pipe(
        map(
          (ligada) =>
            ligada && Capacitor.isNativePlatform() && Capacitor.getPlatform() === 'android',
        ),
      ),
      nfce: this.ligada('pedidosEmissaoNFCe'),
    },
    true,
    PAUSA,
  );

  /**
   * Takes the name of the feature, not its value, so a misspelt one does not compile.
   */
  private ligada(funcionalidade: keyof typeof Funcionalidades) {
    return this.permissoes.funcionalidadeHabilitada(Funcionalidades[funcionalidade]);
  }
}

/**
 * Derived from `dados$`, so a key added there appears here without a second declaration.
 */
export type VisaoPainel = ObservedValueOf<DadosPainel['dados$']>;
