import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { abrirLancamentos } from '../agenda/modals';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { Conexao } from '../core/data/conexao';
import { SemServidor, type Escrita } from '../core/data/writes';
import { comLoading } from '../core/dialogs/com-loading';
import { ModaisService } from '../core/dialogs/modais.service';
import { TipoLancamento } from '../core/enums/financeiro';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import { comLimite } from '../core/utils/com-limite';
import type { Agendamento } from '../scheduling/agendamento.model';
import {
  avisoOutroCliente,
  avisosAoMudarVisita,
  destinos,
  mudancaPagamento,
  perguntaExcluirLancamento,
  type Ligacoes,
} from './avisos-quem-deve.rules';
import { ConsultasFinanceirasService } from './consultas-financeiras.service';
import { FinanceiroService } from './financeiro.service';
import type { Lancamento } from './lancamento.model';
import { camposSemLancamento, pagaOutros, pendente, type RegistroLigado } from './quem-deve.rules';
import type { ReferenciaRegistro } from './registro-financeiro.model';
import { caminhoRegistro } from './registro-financeiro.rules';

type Pagavel = ReferenciaRegistro & { tipo: 'agendamento' | 'lancamento' };

export interface ExclusaoLancamento {
  pergunta: string;
  /** Null when it was refused, which the person has read. */
  excluir: () => Promise<true | null>;
}

/** Milliseconds; who can't be told which payments there are is told that there are some. */
const LIMITE = 15_000;
const DECIDEM = 'O pagamento não foi alterado. Para isso, altere ou exclua antes:';
const ALTERADO =
  'Nada foi excluído, pois outra pessoa alterou estes pagamentos! Exclua novamente, se ainda quiser.';

/** The entries of the cash book that pay other records, asked of the server: what it doesn't answer is not "none". */
@Injectable({ providedIn: 'root' })
export class LancamentosLigadosService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly conexao = inject(Conexao);
  private readonly consultas = inject(ConsultasFinanceirasService);
  private readonly financeiro = inject(FinanceiroService);
  private readonly formatar = inject(FormatarDados);
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);
  private readonly comLoading = comLoading();

  /** Shows those that pay a record: they decide how it stands. False when there are none, null when nobody can tell. */
  async mostrar({ tipo, id }: Pagavel, aviso?: string): Promise<boolean | null> {
    const ids = await this.comLoading('Consultando pagamentos...', () =>
      this.idsQuePagam(tipo, id),
    );
    if (!ids?.length) return ids && false;
    await abrirLancamentos(this.modais, ids, aviso);
    return true;
  }

  /** Whether a record's payment may be changed by itself. Who reads what decides it instead knows what to do first. */
  async decideSozinho(registro: Pagavel): Promise<boolean> {
    return (await this.mostrar(registro, DECIDEM)) === false;
  }

  /** An advance that a payout has deducted stays as it is: who wants to change it reads so. */
  async valeDescontado({ id, tipo, pagamento }: Lancamento): Promise<boolean> {
    if (tipo !== TipoLancamento.Pagamento || pagamento) return false;
    const acertos = await this.comLoading('Consultando pagamentos...', () =>
      this.conexao
        .esperar(firstValueFrom(this.financeiro.obterAcertosDoVale(id)), () => new SemServidor())
        // Nobody can tell: then the server refuses what may not be.
        .catch(() => []),
    );
    if (!acertos?.length) return false;
    const [acerto] = acertos;
    const data = this.escreverData(acerto.dataLancamento, 'dd/MM/yyyy HH:mm');
    await this.modais.alerta(
      `Este vale já foi descontado no pagamento de ${data}. Para alterar ou excluir o vale, exclua antes esse pagamento!`,
      'Atenção',
    );
    return true;
  }

  /** Those that pay a record, and those that pay these in turn. Rejects when nobody can tell. */
  async quePagam(tipo: Pagavel['tipo'], id: string): Promise<Lancamento[]> {
    const diretos = await this.lerTodos(await this.idsQuePagam(tipo, id));
    // Only what was paid in part is paid by others.
    const emParte = diretos.filter(({ valorPendente }) => valorPendente);
    const outros = await Promise.all(emParte.map((um) => this.quePagam('lancamento', um.id)));
    const todos = [...diretos, ...outros.flat()];
    return [...new Map(todos.map((um) => [um.id, um])).values()];
  }

  /**
   * What has to be asked before an entry is deleted, and how that is done. Null when it can't be deleted, which the person
   * has read.
   */
  async prepararExclusao(lancamento: Lancamento): Promise<ExclusaoLancamento | null> {
    if (await this.valeDescontado(lancamento)) return null;
    const { id, valores, valorPendente } = lancamento;
    const sozinho = !valorPendente && !Object.keys(valores ?? {}).length;
    const ligacoes = sozinho
      ? { pagadores: [], pagos: [] }
      : await this.comLoading('Consultando pagamentos...', () => this.lerLigacoes(lancamento));
    if (!ligacoes) return null;
    return {
      pergunta: perguntaExcluirLancamento(lancamento, ligacoes, this.escreverData),
      excluir: () => {
        if (sozinho) return this.financeiro.excluirLancamento(lancamento);
        return pagaOutros(lancamento)
          ? this.financeiro.desfazerPagamento('lancamento', id)
          : this.excluirLigado(lancamento, ligacoes.pagos);
      },
    };
  }

  /** Whoever changes a visit for which money came, or is to come, reads first what of it stays as it is. */
  async aceitaMudanca(
    guardado: Partial<Agendamento>,
    mudancas: Partial<Agendamento>,
  ): Promise<boolean> {
    const visita = { ...guardado, id: guardado.id! };
    const avisos = [avisoOutroCliente(visita, mudancas)].filter((aviso) => aviso !== null);
    if (mudancaPagamento(visita, mudancas)) {
      const lancamentos = await this.comLoading('Consultando pagamentos...', () =>
        comLimite(this.quePagam('agendamento', visita.id), LIMITE, null),
      );
      avisos.push(...avisosAoMudarVisita(visita, mudancas, lancamentos));
    }
    const pergunta = [...avisos, 'Deseja salvar mesmo assim?'].join('\n\n');
    return !avisos.length || !!(await this.modais.confirmacao(pergunta));
  }

  private async lerLigacoes(lancamento: Lancamento): Promise<Ligacoes> {
    const { id, valorPendente, agendamentos, lancamentos, valores } = lancamento;
    const ler = async (tipo: Pagavel['tipo'], pago: string): Promise<RegistroLigado[]> => {
      const ids = await this.idsQuePagam(tipo, pago);
      const outros = await this.lerTodos(ids.filter((outro) => outro !== id));
      const caminho = caminhoRegistro(await this.estabelecimento(), { tipo, id: pago });
      const registro = await this.bancoDados.obterDocServer<Agendamento & Lancamento>(caminho);
      return registro ? [{ tipo, registro, outros }] : [];
    };
    const nomeados = (ids: string[] | null | undefined) =>
      pendente(lancamento) ? (ids ?? []).filter((pago) => pago in (valores ?? {})) : [];
    const [pagadores, ...pagos] = await Promise.all([
      valorPendente ? this.idsQuePagam('lancamento', id).then((ids) => this.lerTodos(ids)) : [],
      ...nomeados(agendamentos).map((pago) => ler('agendamento', pago)),
      ...nomeados(lancamentos).map((pago) => ler('lancamento', pago)),
    ]);
    return { pagadores, pagos: pagos.flat() };
  }

  /** What it was to pay is owed otherwise, in the same transaction, or by nobody any more. */
  private async excluirLigado(
    lancamento: Lancamento,
    pagos: readonly RegistroLigado[],
  ): Promise<true | null> {
    const e = await this.estabelecimento();
    const caminho = (registro: Pagavel) => caminhoRegistro(e, registro);
    const proprio = caminho({ tipo: 'lancamento', id: lancamento.id });
    const outros = [...new Set(pagos.flatMap((pago) => pago.outros.map(({ id }) => id)))];
    const lidos = [
      proprio,
      ...pagos.map(({ tipo, registro: { id } }) => caminho({ tipo, id })),
      ...outros.map((id) => caminho({ tipo: 'lancamento', id })),
    ];
    return this.bancoDados.conferirEGravar<(Agendamento | Lancamento)[]>(lidos, (atuais) => {
      const atual = atuais[0] as Lancamento | null;
      if (!atual) return [];
      const agora = pagos.map((pago, i) => ({
        ...pago,
        registro: atuais[i + 1],
        outros: pago.outros.filter(({ id }) => atuais[1 + pagos.length + outros.indexOf(id)]),
      })) as RegistroLigado[];
      const dizer = (um: Lancamento, ligados: readonly RegistroLigado[]) =>
        destinos(um, ligados, this.escreverData).join();
      const mudou =
        pendente(atual) !== pendente(lancamento) ||
        agora.some(({ registro }) => !registro) ||
        dizer(atual, agora) !== dizer(lancamento, pagos);
      if (mudou) return ALTERADO;
      return [
        { operacao: 'excluir', caminho: proprio },
        ...agora.flatMap((pago): Escrita[] => {
          const valor = camposSemLancamento(atual, pago);
          const { tipo, registro } = pago;
          return valor
            ? [{ operacao: 'atualizar', caminho: caminho({ tipo, id: registro.id }), valor }]
            : [];
        }),
      ];
    });
  }

  private async idsQuePagam(tipo: Pagavel['tipo'], id: string): Promise<string[]> {
    const ids = await firstValueFrom(this.consultas.consultarLancamentosAssociados(tipo, id)).catch(
      () => null,
    );
    if (!ids) {
      throw new Error(
        'Não foi possível consultar os pagamentos ligados a este registro, nada foi alterado. Tente novamente!',
      );
    }
    return ids;
  }

  private async lerTodos(ids: readonly string[]): Promise<Lancamento[]> {
    const e = await this.estabelecimento();
    const lidos = ids.map((id) =>
      this.bancoDados.obterDocServer<Lancamento>(caminhoRegistro(e, { tipo: 'lancamento', id })),
    );
    return (await Promise.all(lidos)).filter((um) => um !== null);
  }

  private async estabelecimento(): Promise<string> {
    return (await firstValueFrom(this.permissoes.estabelecimento$)) ?? '';
  }

  private readonly escreverData = (data: unknown, padrao: string): string =>
    this.formatar.formatarData(data, padrao);
}
