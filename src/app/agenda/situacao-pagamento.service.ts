/*
 * Runs everything that follows a press on a payment button: it offers the choices that fit the
 * record, then opens another screen or stores a new payment situation. The choices and the stored
 * fields come from plain functions in the rules module, and this service feeds them with the
 * person's rights, the establishment's options and the answers of the modals. Control passes
 * through early returns, with the checks on linked entries placed before anything is written. Both
 * ways of storing, with and without details, end in the same local function.
 */
import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { comLoading } from '../core/dialogs/com-loading';
import { ModaisService } from '../core/dialogs/modais.service';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { NavegarPara } from '../core/navigation/navegacao.actions';
import { I18N } from '../core/tokens';
import { ComprovantesService } from '../finance/comprovantes.service';
import { FidelizacaoService } from '../finance/fidelizacao.service';
import { FormasPagamentoService } from '../finance/formas-pagamento.service';
import { comprovanteAguardando } from '../finance/comprovante.rules';
import { LancamentosLigadosService } from '../finance/lancamentos-ligados.service';
import { abrirFinanceiro, abrirPagamento } from '../finance/modals';
import { valorAposPontos } from '../finance/modal-pagamento/valores-pagamento.rules';
import type { OpcaoSituacaoPagamento } from '../finance/pagamento.model';
import { PagamentosService } from '../finance/pagamentos.service';
import type { InfoPagamento } from '../finance/registro-financeiro.model';
import type { PrecoVisto } from '../finance/registro-financeiro.rules';
import { abrirPedido } from '../orders/modals';
import { valoresPorServico } from '../scheduling/valores-agendamento.rules';
import { escolherSituacao } from './modals';
import {
  AcoesPagamento,
  camposPagos,
  camposSemDetalhes,
  escolhasPagamento,
  infoPagamento,
  SITUACAO_PACOTE,
  type RegistroPagavel,
} from './situacao-pagamento.rules';

/** Changes how a booking or an entry was paid, and leads to what else concerns its money. */
@Injectable({ providedIn: 'root' })
export class SituacaoPagamentoService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly comprovantes = inject(ComprovantesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly fidelizacao = inject(FidelizacaoService);
  private readonly formasPagamento = inject(FormasPagamentoService);
  private readonly i18n = inject(I18N);
  private readonly ligados = inject(LancamentosLigadosService);
  private readonly modais = inject(ModaisService);
  private readonly pagamentos = inject(PagamentosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly store = inject(Store);
  private readonly comLoading = comLoading();

  /** @param pode whether the person may change payments; everybody else finds what remains */
  async atualizarSituacaoPagamento(
    evento: Event,
    registro: RegistroPagavel,
    pode: boolean,
  ): Promise<void> {
    // This comes before the menu and does not depend on `pode`: while a receipt waits, a press
    // leads to its validation and no situation can be chosen.
    if (comprovanteAguardando(registro.pgto)) return this.comprovantes.abrirValidacao();

    const { id, cliente, situacaoPagamento: atual } = registro;
    // With an empty list the menu holds actions alone. For a booking these are the extra item and,
    // given a client and the shop feature, the shop; for an entry nothing is left.
    const situacoes = pode ? await this.obterSituacoes(registro) : [];
    const loja = await firstValueFrom(
      this.permissoes.funcionalidadeHabilitada(Funcionalidades.restaurantes),
    );
    const escolha = await escolherSituacao(this.modais, evento, {
      situacao: atual,
      situacoes: escolhasPagamento(registro, situacoes, { pode, loja }),
    });
    // Each action ends in this switch, so what passes it can only be a payment situation, and the
    // compiler narrows `escolha` to that for the code below.
    switch (escolha) {
      case null:
        return;
      case AcoesPagamento.Financeiro:
        // The assertion holds because `escolhasPagamento` offers this action only to a record with
        // a client.
        await abrirFinanceiro(this.modais, { cliente: cliente! });
        return;
      case AcoesPagamento.ItemExtra:
        return this.navegar(`lancamentos/adicionar/agendamento/${id}`);
      case AcoesPagamento.Loja:
        await abrirPedido(this.modais, { cliente });
        return;
      case AcoesPagamento.Associados:
        // Only a strict `false` brings the alert; any other result ends without a message.
        if ((await this.ligados.mostrar(registro)) === false) {
          await this.modais.alerta(registro.semAssociados, AcoesPagamento.Associados);
        }
        return;
    }
    const formas = situacoes.find(({ valor }) => valor === escolha)?.extras?.formasPagamento;
    // Choosing the present situation again makes sense only where there are payment forms to pick
    // from. Without them nothing would change, so nothing is opened or stored.
    if (escolha === atual && !formas?.length) return;
    const { lancamento } = registro;
    // Asked only of entries, and only when the situation changes. Editing the details within the
    // same situation skips this check and the next one.
    if (escolha !== atual && lancamento && (await this.ligados.valeDescontado(lancamento))) return;
    // The entries that pay a record decide how it stands.
    if (escolha !== atual && !(await this.ligados.decideSozinho(registro))) return;
    // The payment before it, `pgto`, goes unless there is a new one.
    const gravar = (
      campos: Parameters<PagamentosService['pagarRegistro']>[2],
      preco?: PrecoVisto,
    ) =>
      this.comLoading('Salvando...', () =>
        this.pagamentos.pagarRegistro(
          { ...registro, lancamentos: lancamento?.lancamentos },
          atual,
          { ...campos, situacaoPagamento: escolha },
          preco,
        ),
      );
    // Stored at once, without a modal. A booking gets the server's date as its payment date, while
    // an entry keeps its own.
    if (registro.semDetalhes.includes(escolha)) {
      await gravar(camposSemDetalhes(registro.tipo, this.bancoDados.dataServidor()));
      return;
    }
    await abrirPagamento(
      this.modais,
      await this.comValores(infoPagamento(registro, escolha, this.i18n.obterHorarioAtual())),
      async (retorno) => {
        // Compares the details that came back with those that the record began with. A reason
        // means that the points do not allow this payment: it is shown, and nothing is stored.
        const motivo = await this.fidelizacao.motivoSemPontos(
          { usuario: cliente, ...retorno },
          { usuario: cliente, ...registro.detalhes },
          valorAposPontos(retorno),
        );
        // The details from before the edit go along as the price that the person saw, which the
        // way without details does not pass.
        if (!motivo) return gravar(camposPagos(registro, escolha, retorno), registro.detalhes);
        await this.modais.alerta(motivo, 'Atenção');
        return null;
      },
      formas,
    );
  }

  private async obterSituacoes({
    dePacote,
    excluidas,
  }: RegistroPagavel): Promise<OpcaoSituacaoPagamento[]> {
    // The package situation is among the `excluidas` of a booking, so for one that its package
    // pays it has to come from here, as the only choice.
    return dePacote
      ? SITUACAO_PACOTE
      : firstValueFrom(this.formasPagamento.obterOpcoesSituacaoPagamento(excluidas));
  }

  private async comValores(info: InfoPagamento): Promise<InfoPagamento> {
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    const precos = await firstValueFrom(this.estabelecimentos.obterObjetoTodasOpcoesServicos(e));
    // The computed values come after the spread and therefore replace those in `info`, which the
    // function still receives.
    return { ...info, valores: valoresPorServico(info, precos) };
  }

  /**
   * Booking 7 at the establishment `salao` leads to
   * `/e/salao/financeiro/lancamentos/adicionar/agendamento/7`.
   */
  private async navegar(tela: string): Promise<void> {
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    this.store.dispatch(new NavegarPara({ caminho: `/e/${e}/financeiro/${tela}` }));
  }
}
