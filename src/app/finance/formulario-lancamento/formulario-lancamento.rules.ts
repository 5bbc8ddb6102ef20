import { addMonths } from 'date-fns/addMonths';
import { format } from 'date-fns/format';
import { parseISO } from 'date-fns/parseISO';
import type { Editado } from '../../core/data/record-service';
import {
  OpcoesSituacoesPagamento,
  OpcoesTipoLancamento,
  SituacoesPagamento,
  TipoLancamento,
} from '../../core/enums/financeiro';
import type { OpcaoServico } from '../../core/establishment/servico.model';
import { formatarData, parseDate, type Regiao } from '../../core/format/dates';
import { centavos, dividirIgual, reais, restoReais, somarReais } from '../../core/format/money';
import type { Opcao } from '../../core/utils/opcao.model';
import { obterTodasOpcoes } from '../../core/utils/opcoes';
import type { Agendamento } from '../../scheduling/agendamento.model';
import type { Lancamento, OpcaoCategoria, PacoteLancamento } from '../lancamento.model';
import type { FormaPagamento, OpcaoSituacaoPagamento } from '../pagamento.model';

/** What decides which kinds of entry a member of the staff may write. */
export interface DireitosLancamento {
  entradasSaidas: boolean;
  pagamentoAgenda: boolean;
  /** The establishment sells packages. */
  pacotes: boolean;
}

/** @param vale the form was opened for an advance to an agenda */
export function opcoesTiposLancamento(
  { entradasSaidas, pagamentoAgenda, pacotes }: DireitosLancamento,
  vale: boolean,
): Opcao<TipoLancamento>[] {
  const preferido = vale ? TipoLancamento.Pagamento : TipoLancamento.Entrada;
  return OpcoesTipoLancamento.filter(
    ({ valor }) =>
      (entradasSaidas || valor === preferido) &&
      (pagamentoAgenda || valor !== TipoLancamento.Pagamento) &&
      (pacotes || valor !== TipoLancamento.Pacote),
  );
}

/** Something sold along with a visit, counted when the visit ends. */
export function itemExtraDoAgendamento(
  agendamento: Agendamento,
  regiao: Regiao,
): Editado<Lancamento> {
  const { id, data, termino, usuario, agendas, cliente } = agendamento;
  return {
    tipo: TipoLancamento.Entrada,
    dataLancamento: parseDate(`${data} ${termino}`, 'yyyy-MM-dd HH:mm', regiao) ?? undefined,
    situacaoPagamento: SituacoesPagamento.Pendente,
    dataSituacaoPagamento: null,
    cliente: usuario,
    agendaDestino: null,
    agendas,
    agendamentos: [id],
    itemExtra: true,
    descricao: usuario ? null : cliente?.nome,
  };
}

/** An entry on a day of an agenda, at the present time of day. */
export function lancamentoDoDia(data: string, vale: boolean, regiao: Regiao): Editado<Lancamento> {
  const hora = formatarData(regiao.obterHorarioAtual(), 'HH:mm', regiao);
  return {
    dataLancamento: parseDate(`${data} ${hora}`, 'yyyy-MM-dd HH:mm', regiao) ?? undefined,
    ...(vale && { tipo: TipoLancamento.Pagamento }),
  };
}

/** The categories say what is sold, and for how much. */
export function sugestaoDasCategorias(
  categorias: readonly OpcaoCategoria[],
  clienteSemCadastro?: string | null,
): { valor: number; descricao: string } {
  const nomes = categorias.map(({ label }) => label).join(' & ');
  return {
    valor: somarReais(categorias.map(({ extras }) => extras?.valor)),
    descricao: [clienteSemCadastro, nomes].filter(Boolean).join(' - '),
  };
}

export function descricaoPacote(
  servico: string | null | undefined,
  sessoes: number,
  servicos: OpcaoServico[],
): string {
  const opcao = obterTodasOpcoes(servicos).find(({ valor }) => valor === servico);
  return `${opcao?.labelCompleto || opcao?.label || 'Pacote'} com ${sessoes} sessões.`;
}

/** Parts of a cent are dropped. */
export const valorPorSessao = (valor: number, sessoes: number): number =>
  reais(Math.trunc(centavos(valor) / sessoes));

/** A package holds at least the visits that it pays by now. */
export function sessoesInsuficientes(
  sessoes: number | null,
  guardado: PacoteLancamento | null | undefined,
): string | null {
  const { sessoes: vendidas, sessoesSaldo } = guardado ?? {};
  if (!sessoes || !vendidas || sessoes >= vendidas) return null;
  const agendadas = vendidas - (sessoesSaldo ?? vendidas);
  return sessoes < agendadas ? `Este pacote já tem ${agendadas} sessões agendadas!` : null;
}

/** Only what is not settled can be split, and only once: a package paid in instalments has them already. */
export const podeParcelar = ({
  quitado,
  valorPendente,
}: Partial<Pick<Lancamento, 'quitado' | 'valorPendente'>>): boolean =>
  !quitado && !(valorPendente && valorPendente > 0);

/**
 * A package paid by credit card: the first instalment stays with the package, each later one is an entry that pays the
 * package. They are stored together, so each has its id beforehand.
 */
export function parcelarPacote(
  pacote: Editado<Lancamento> & Pick<Lancamento, 'id'>,
  quantidade: number,
  regiao: Regiao,
): (Editado<Lancamento> & Pick<Lancamento, 'id'>)[] {
  const agora = regiao.obterHorarioAtual();
  const [primeira, ...outras] = dividirIgual(centavos(pacote.valor), quantidade).map(reais);
  const base = formatarData(pacote.dataSituacaoPagamento ?? agora, 'yyyy-MM-dd HH:mm', regiao);
  const [dia, hora] = base.split(' ');
  const daqui = (meses: number) => {
    const data = format(addMonths(parseISO(dia), meses), 'yyyy-MM-dd');
    return parseDate(`${data} ${hora}`, 'yyyy-MM-dd HH:mm', regiao)!;
  };
  return [
    { ...pacote, valorPago: primeira, valorPendente: restoReais(pacote.valor, primeira) },
    ...outras.map((valor, i) => ({
      id: `${pacote.id}-parcela-${i + 2}`,
      cliente: pacote.cliente,
      tipo: TipoLancamento.Entrada,
      dataLancamento: agora,
      situacaoPagamento: SituacoesPagamento.CartaoCredito,
      dataSituacaoPagamento: daqui(i + 1),
      valor,
      descricao: `Pagamento parcelado no cartão, ${i + 2}ª parcela.\n${pacote.descricao ?? ''}`,
      agendaDestino: pacote.agendaDestino,
      agendas: pacote.agendas,
      agendamentos: null,
      lancamentos: [pacote.id],
      valores: { [pacote.id]: valor },
      itemExtra: false,
    })),
  ];
}

/** What a copy of an entry begins with: the same, neither paid nor tied to visits. */
export function duplicarLancamento<L extends Editado<Lancamento>>(lancamento: L, agora: Date) {
  const { fatura } = lancamento;
  return {
    ...lancamento,
    id: null,
    dataLancamento: agora,
    situacaoPagamento: SituacoesPagamento.Pendente,
    dataSituacaoPagamento: agora,
    agendamentos: null,
    pgto: { formaPagamento: null, comprovante: { arquivo: null } },
    ...(fatura && { fatura: { ...fatura, transacao: null, assinatura: null } }),
  };
}

/** An entry keeps the way in which it was paid, though the establishment may no longer offer it. */
export function comPagamentoAtual(
  opcoes: readonly OpcaoSituacaoPagamento[],
  situacao: SituacoesPagamento | null | undefined,
  forma: FormaPagamento | null | undefined,
): OpcaoSituacaoPagamento[] {
  const ofertada = opcoes.find(({ valor }) => valor === situacao);
  const opcao: OpcaoSituacaoPagamento | undefined =
    ofertada ?? OpcoesSituacoesPagamento.find(({ valor }) => valor === situacao);
  if (!opcao) return [...opcoes];
  const formas = opcao.extras?.formasPagamento ?? [];
  const nova = forma && !formas.some(({ valor }) => valor === forma.id);
  const formasPagamento = nova
    ? [...formas, { valor: forma.id, label: forma.nome ?? '', extras: forma }]
    : formas;
  const atual = { ...opcao, extras: { ...opcao.extras, formasPagamento } };
  return ofertada
    ? opcoes.map((outra) => (outra === ofertada ? atual : outra))
    : [...opcoes, atual];
}

/** With what the server keeps of it. Fields that were never filled are not stored as empty ones. */
export function pacoteEditado(
  editado: PacoteLancamento | null | undefined,
  guardado: PacoteLancamento | null | undefined,
): PacoteLancamento {
  const campos = Object.entries(editado ?? {}).filter(
    ([campo, valor]) => valor !== null || (guardado && campo in guardado),
  );
  return { ...guardado, ...Object.fromEntries(campos) };
}
