/*
 * Gathers for one open form what it can be filled from: rights, features, options, the stored
 * entry and the first values of a new one. The route decides much of it: its data marks an
 * advance, and its parameters say whether the kind is fixed and what a new entry begins with. The
 * component provides this class itself, so the route and formaAtual belong to that one form.
 * fontes holds streams, which the component combines with the entry into a single signal.
 */
import { inject, Injectable, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { asapScheduler, map, observeOn, of, switchMap, take, type Observable } from 'rxjs';
import type { Editado } from '../../core/data/record-service';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { SituacoesPagamento, TipoLancamento } from '../../core/enums/financeiro';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { AgendasService } from '../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { I18N } from '../../core/tokens';
import { AgendamentosService } from '../../scheduling/agendamentos.service';
import { CategoriasLancamentosService } from '../categorias-lancamentos.service';
import { FinanceiroService } from '../financeiro.service';
import { FormasPagamentoService } from '../formas-pagamento.service';
import type { Lancamento } from '../lancamento.model';
import type { FormaPagamento } from '../pagamento.model';
import { itemExtraDoAgendamento, lancamentoDoDia } from './formulario-lancamento.rules';

/** What an entry can be made of, and with what a new one begins. */
@Injectable()
export class DadosLancamento {
  private readonly agendamentos = inject(AgendamentosService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly financeiro = inject(FinanceiroService);
  private readonly formasPagamento = inject(FormasPagamentoService);
  private readonly i18n = inject(I18N);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);
  /**
   * A snapshot, read once: parameters that change while the form stays open are not seen. It has
   * to stand above vale and tipoFixo, which read it as they are initialized.
   */
  private readonly rota = inject(ActivatedRoute).snapshot;

  /** The form was opened for an advance to an agenda. */
  readonly vale = !!this.rota.data['vale'];
  /** Where the form was opened decides what kind of entry it is. */
  readonly tipoFixo = ['agendamento', 'cliente', 'lancamento'].some(
    (parametro) => parametro in this.rota.params,
  );

  /** By which the stored entry was paid; the establishment may no longer offer it. */
  readonly formaAtual = signal<FormaPagamento | null>(null);

  /**
   * Built while the class is created, because it calls inject, and below the injected services,
   * because pode and ligada already use them here.
   */
  readonly fontes = {
    membro: this.profissionais.membro$,
    usuario: this.permissoes.idUsuario$,
    entradasSaidas: this.pode('financeiroEntradasSaidasLancamento'),
    pagamentoAgenda: this.pode('financeiroLancamentoPagamentoAgenda'),
    podeAtualizarPagamento: this.pode('agendaPodeAtualizarSituacaoPagamento'),
    pacotes: this.ligada('financeiroPacotesCliente'),
    /** The platform bills its establishments with the entries of its own. */
    faturas: this.ligada('movrel'),
    agendas: inject(AgendasService).obterOpcoesAgenda(true),
    categorias: inject(CategoriasLancamentosService).obterOpcoesCategorias(),
    servicos: this.permissoes.estabelecimento$.pipe(
      switchMap((e) => this.estabelecimentos.obterOpcoesServicos(e, null, true)),
    ),
    situacoes: this.formasPagamento.obterOpcoesSituacaoPagamento([SituacoesPagamento.Pacote]),
    estabelecimentos: this.ligada('movrel').pipe(
      switchMap((ligada) =>
        ligada ? this.estabelecimentos.obterTodasOpcoesEstabelecimentos() : of([]),
      ),
    ),
  };

  /**
   * Reads the entry first and then the way it was paid by, and gives out the entry only after
   * both. A newer version of the entry drops a lookup that is still running.
   */
  obterLancamento(id: string): Observable<Lancamento | null> {
    return this.financeiro.obterLancamento(id).pipe(
      switchMap((lancamento) =>
        this.formasPagamento.obterFormaPagamento(lancamento?.pgto?.formaPagamento).pipe(
          map((forma) => {
            // Set before the entry goes on, so whoever receives the entry already finds its way to
            // pay here, or null if it has none.
            this.formaAtual.set(forma);
            return lancamento;
          }),
        ),
      ),
      // Opened again, it is there at once: before the screen has all of its fields.
      observeOn(asapScheduler),
    );
  }

  /** What the address says about a new entry. */
  obterInicial(): Observable<Editado<Lancamento>> {
    // The first match wins: a client, then a day, then an appointment. With only a client "c1" the
    // entry begins as a package for "c1"; an address that names just a stored entry gives an empty
    // start.
    const { agendamento, cliente, data } = this.rota.params;
    if (cliente) return of({ tipo: TipoLancamento.Pacote, cliente });
    if (data) return of(lancamentoDoDia(data, this.vale, this.i18n));
    if (!agendamento) return of({});
    // Takes the appointment once, so that a later change to it does not write over what has been
    // typed since. One that is not found gives an empty start as well.
    return this.permissoes.estabelecimento$.pipe(
      switchMap((e) => this.agendamentos.obterAgendamento(e, agendamento)),
      take(1),
      map((registro) => (registro ? itemExtraDoAgendamento(registro, this.i18n) : {})),
    );
  }

  /**
   * Takes the name of the right, not its value, so a misspelt name does not compile.
   */
  private pode(permissao: keyof typeof PermissoesProfissional) {
    return this.profissionais.possuiPermissao(PermissoesProfissional[permissao]);
  }

  private ligada(funcionalidade: keyof typeof Funcionalidades) {
    return this.permissoes.funcionalidadeHabilitada(Funcionalidades[funcionalidade]);
  }
}
