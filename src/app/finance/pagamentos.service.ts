import { inject, Injectable } from '@angular/core';
import { filter, firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import type { Editado } from '../core/data/record-service';
import type { Escrita } from '../core/data/writes';
import { SituacoesAgendamento } from '../core/enums/agendamento';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { SituacoesPagamento } from '../core/enums/financeiro';
import { formatarData } from '../core/format/dates';
import { PermissoesService } from '../core/identity/permissoes.service';
import { I18N } from '../core/tokens';
import { PedidosService } from '../restaurant/pedidos.service';
import type { Agendamento } from '../scheduling/agendamento.model';
import { realizadoAoPagar } from '../scheduling/agendamentos.rules';
import { ComprovantesService, novoComprovante } from './comprovantes.service';
import type { FiltroExtratoAgendas, LinhaExtratoAgenda } from './extrato-agendas.model';
import { linhasPerdidas } from './extrato-agendas.rules';
import { ConsultasFinanceirasService } from './consultas-financeiras.service';
import { FinanceiroService } from './financeiro.service';
import type { Lancamento } from './lancamento.model';
import type { Pagamento } from './pagamento.model';
import type { ContextoPagamento, DadosPagamento } from './plano-pagamento.model';
import {
  lancamentoDoComprovante,
  pagamentosPedidos,
  planejarPagamento,
  registrosDoPlano,
} from './plano-pagamento.rules';
import { acertarLancamento, pagaMenos, pagaOutros } from './quem-deve.rules';
import type { ReferenciaRegistro } from './registro-financeiro.model';
import {
  avisoJaPagos,
  caminhoRegistro,
  mesmoPagamento,
  pagamentoMudou,
  PAGO_POR_OUTRA_PESSOA,
  PRECO_ALTERADO,
  precoMudou,
  type PrecoVisto,
} from './registro-financeiro.rules';

type RegistroAPagar = ReferenciaRegistro & {
  tipo: 'agendamento' | 'lancamento';
  /** Of an entry: others that it pays itself. */
  lancamentos?: string[] | null;
};

/**
 * Registers that somebody has paid. What is stored decides, not what a screen shows: of two who take the money for the
 * same record, the second is told, and nothing is written for him.
 *
 * Resolves with true once the payment is stored, and with null when it was refused, which the person has read. Rejects
 * with the reason when it could not be tried.
 */
@Injectable({ providedIn: 'root' })
export class PagamentosService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly comprovantes = inject(ComprovantesService);
  private readonly consultas = inject(ConsultasFinanceirasService);
  private readonly financeiro = inject(FinanceiroService);
  private readonly i18n = inject(I18N);
  private readonly pedidos = inject(PedidosService);
  private readonly permissoes = inject(PermissoesService);

  /** Several records at once: all or none. Only the orders of a tab follow afterwards, and may stay open. */
  async pagarRegistros(dados: DadosPagamento): Promise<true | null> {
    const contexto = await this.obterContexto();
    const { estabelecimento } = contexto;
    await this.comprovantes.conferirBucket(dados.pgto, estabelecimento);

    const registros = registrosDoPlano(dados);
    if (registros.length) {
      const caminhos = registros.map((registro) => caminhoRegistro(estabelecimento, registro));
      const pagos = await this.bancoDados.conferirEGravar<(Agendamento | Lancamento)[]>(
        caminhos,
        (atuais) => planejarPagamento(dados, atuais, contexto),
      );
      if (!pagos) return null;
      const id = lancamentoDoComprovante(dados);
      if (id) await this.anexar(estabelecimento, { tipo: 'lancamento', id }, dados.pgto);
    }
    const pagamentos = pagamentosPedidos(dados);
    if (pagamentos.length) {
      await this.pedidos.salvarPagamentosPedidos(pagamentos, true, dados.pgto, dados.id);
    }
    this.consultas.pago$.next();
    return true;
  }

  /**
   * One booking or entry, from its row. A visit that is paid has taken place.
   *
   * @param vista the payment situation that the row showed
   * @param preco what the amount was worked out from, for a payment that brings one
   */
  async pagarRegistro(
    registro: RegistroAPagar,
    vista: string | null | undefined,
    campos: Editado<Agendamento> | Editado<Lancamento>,
    preco: PrecoVisto = {},
  ): Promise<true | null> {
    const estabelecimento = await this.obterEstabelecimento();
    await this.comprovantes.conferirBucket(campos.pgto, estabelecimento);
    const caminho = caminhoRegistro(estabelecimento, registro);
    const outros = (registro.lancamentos ?? []).map((id) =>
      caminhoRegistro(estabelecimento, { tipo: 'lancamento', id }),
    );
    let semDevedor = false;
    const pago = await this.bancoDados.conferirEGravar<(Agendamento | Lancamento)[]>(
      [caminho, ...outros],
      ([atual, ...pagos]) => {
        if (!atual || pagamentoMudou(atual, vista, campos)) return PAGO_POR_OUTRA_PESSOA;
        // Stored already, only the answer got lost.
        if (!mesmoPagamento(atual, campos) && precoMudou(atual, preco)) return PRECO_ALTERADO;
        if (registro.tipo === 'agendamento') {
          const valor = semComprovanteNovo({ ...campos, ...this.realizar(atual, campos) });
          return [{ operacao: 'atualizar', caminho, valor }];
        }
        const lancamento = atual as Lancamento;
        const valor = acertarLancamento(lancamento, campos as Editado<Lancamento>);
        const devolvido = valor.situacaoPagamento === SituacoesPagamento.Pendente;
        semDevedor = devolvido && pagaOutros(lancamento) && !lancamento.cliente;
        if (semDevedor) return [];
        return [
          { operacao: 'atualizar', caminho, valor: semComprovanteNovo(valor) },
          ...pagos.flatMap((um, i): Escrita[] => {
            const menos = um && pagaMenos(um as Lancamento, lancamento, valor);
            return menos ? [{ operacao: 'atualizar', caminho: outros[i], valor: menos }] : [];
          }),
        ];
      },
    );
    // What several clients of a tab had paid: each owes his own again.
    if (pago && semDevedor) await this.financeiro.desfazerPagamento('lancamento', registro.id);
    if (!pago) return null;
    this.consultas.pago$.next();
    await this.anexar(estabelecimento, registro, campos.pgto);
    return pago;
  }

  /**
   * An agenda gets its part of some lines of its statement. Always rejects when it was not paid.
   *
   * @param lancamento with an id made for this payout: sent again after a lost answer, it pays nothing twice
   * @param filtro the statement that the lines come from
   */
  async pagarAgenda(
    lancamento: Editado<Lancamento> & Pick<Lancamento, 'id'>,
    linhas: readonly LinhaExtratoAgenda[],
    filtro: FiltroExtratoAgendas,
  ): Promise<true> {
    await this.conferirLinhas(lancamento.id, linhas, filtro);
    const opcoes = { silencioso: true };
    if (await this.financeiro.salvarLancamentos([lancamento], null, opcoes)) return true;
    // The server refuses who comes a moment too late, without saying why.
    await this.conferirLinhas(lancamento.id, linhas, filtro);
    throw new Error('Não foi possível salvar, tente novamente!');
  }

  private async conferirLinhas(
    id: string,
    linhas: readonly LinhaExtratoAgenda[],
    filtro: FiltroExtratoAgendas,
  ): Promise<void> {
    const extrato$ = this.consultas.obterDadosExtratoPagamentoAgendas(filtro);
    const extrato = await firstValueFrom(extrato$.pipe(filter((resposta) => !!resposta)));
    const perdidas = linhasPerdidas(linhas, extrato.registros);
    if (!perdidas.length || (await firstValueFrom(this.financeiro.obterLancamento(id)))) return;
    const formatar = (data: string) => formatarData(data, 'dd/MM/yyyy HH:mm', this.i18n);
    throw new Error(
      avisoJaPagos(perdidas.map((linha) => `${linha.descricao}: ${formatar(linha.data)}`)),
    );
  }

  private realizar(
    atual: Agendamento | Lancamento,
    { situacaoPagamento }: Editado<Agendamento> | Editado<Lancamento>,
  ): Editado<Agendamento> {
    return realizadoAoPagar(atual as Agendamento, situacaoPagamento, this.i18n.obterHorarioAtual())
      ? {
          situacao: SituacoesAgendamento.Realizado,
          dataSituacao: this.bancoDados.dataServidor(),
        }
      : {};
  }

  /** The picture of the proof takes its time, and is worth nothing without the payment. */
  private async anexar(
    estabelecimento: string,
    registro: ReferenciaRegistro,
    pgto: Pagamento | null | undefined,
  ): Promise<void> {
    const guardado = await this.comprovantes.guardarComprovante(pgto, estabelecimento, registro);
    if (guardado !== pgto) {
      await this.bancoDados.atualizarValor(caminhoRegistro(estabelecimento, registro), {
        pgto: guardado,
      });
    }
  }

  private async obterEstabelecimento(): Promise<string> {
    const estabelecimento = await firstValueFrom(this.permissoes.estabelecimento$);
    if (!estabelecimento) throw new Error('Nenhum estabelecimento selecionado!');
    return estabelecimento;
  }

  private async obterContexto(): Promise<ContextoPagamento> {
    const habilitada = (funcionalidade: Funcionalidades) =>
      firstValueFrom(this.permissoes.funcionalidadeHabilitada(funcionalidade));
    const [estabelecimento, usuario, recibo, imprimirRecibo, historicoSituacoes] =
      await Promise.all([
        this.obterEstabelecimento(),
        this.permissoes.obterIdUsuarioLogin(),
        habilitada(Funcionalidades.financeiroReciboPagamentoClientes),
        habilitada(Funcionalidades.financeiroImpressaoReciboPagamentoClientes),
        habilitada(Funcionalidades.agendamentosHistoricoSituacoes),
      ]);
    const autoria = { usuario, dataCadastro: this.bancoDados.dataServidor() };
    return {
      estabelecimento,
      regiao: this.i18n,
      recibo,
      imprimirRecibo,
      historicoSituacoes,
      autoria,
    };
  }
}

/** The proof follows once its picture is stored. */
function semComprovanteNovo<C extends { pgto?: Pagamento | null }>(campos: C): C {
  const { pgto } = campos;
  return novoComprovante(pgto)
    ? { ...campos, pgto: { formaPagamento: pgto?.formaPagamento } }
    : campos;
}
