/*
 * Words what deleting an entry or changing a visit does to the money that hangs on it; nothing is
 * written here. For a deletion, one question is put together from paragraphs, and those with
 * nothing to say drop out. For a visit, mudancaPagamento first finds what changes, and
 * avisosAoMudarVisita then picks sentences by whether entries pay the visit or it was paid
 * directly. Sums are compared in cents and turned back into reais for the text.
 */
import { TipoLancamento } from '../core/enums/financeiro';
import { centavos, reais } from '../core/format/money';
import { formatarValor } from '../core/format/numbers';
import type { Agendamento } from '../scheduling/agendamento.model';
import { recebido } from '../scheduling/permissoes-agendamento.rules';
import { valorSemCashback } from '../scheduling/valores-agendamento.rules';
import { avisoComprovanteAlheio, avisoComprovantes } from './comprovante.rules';
import type { Lancamento } from './lancamento.model';
import {
  lancamentoDoDia,
  type Partes,
  pagaOutros,
  partesDe,
  pendente,
  type RegistroLigado,
  restoComPreco,
  segueCliente,
  semPrecoAinda,
  voltaInteiro,
} from './quem-deve.rules';
import { valorEmAberto } from './registro-financeiro.rules';

/** Writes a stored date by the establishment's clock. */
type Formatar = (data: unknown, padrao: string) => string;

export interface Ligacoes {
  /** The entries that pay it. */
  pagadores: readonly Lancamento[];
  /** What it is to pay while it is open. */
  pagos: readonly RegistroLigado[];
}

/** Never broken into two lines. */
const emReais = (valor: number | null | undefined): string =>
  `R$\u00a0${formatarValor(valor ?? 0, 'valor')}`;

/** Asked before an entry is deleted: what becomes of the records that hang together with it. */
export function perguntaExcluirLancamento(
  lancamento: Lancamento,
  { pagadores, pagos }: Ligacoes,
  formatar: Formatar,
): string {
  // The warning about proofs is empty when none waits; the filter then keeps a stray space off the
  // end.
  const pergunta = [
    'Você tem certeza que deseja excluir este lançamento?',
    avisoComprovantes([lancamento]),
  ]
    .filter(Boolean)
    .join(' ');
  const outros = pagadores.map((um) => `${tituloDe(um)}: ${emReais(um.valor)}`);
  // An entry that pays others is answered here and goes no further: its payment is undone, and so
  // are those of the entries that pay it. Without such payers the second paragraph is empty and
  // dropped.
  if (pagaOutros(lancamento)) {
    const desfeitos = outros.length
      ? ['Estes pagamentos dele também são desfeitos:', ...outros]
      : [];
    return [`${pergunta} O que ele pagou volta a ficar em aberto.`, desfeitos.join('\n')]
      .filter(Boolean)
      .join('\n\n');
  }
  // What this entry itself brought in: nothing while it is pending, otherwise valorPago, or the
  // full valor where none is stored. A stored 0 stays 0, and the sentence about the cash book is
  // then left out.
  const recebidoPorEle = pendente(lancamento) ? 0 : (lancamento.valorPago ?? lancamento.valor);
  // Unlike above, the payers outlive the entry here. Without payers the whole paragraph is
  // missing, the amount that leaves the cash book included.
  const continuam = outros.length
    ? [
        recebidoPorEle ? `${emReais(recebidoPorEle)} saem do caixa.` : '',
        'Estes lançamentos, que pagam o restante dele, continuam:',
        ...outros,
      ].filter(Boolean)
    : [];
  return [
    pergunta,
    avisoHorariosDoPacote(lancamento),
    destinos(lancamento, pagos, formatar).join('\n'),
    continuam.join('\n'),
  ]
    .filter(Boolean)
    .join('\n\n');
}

/** The visits that were booked with it are owed by themselves again. */
function avisoHorariosDoPacote({ tipo, agendamentos }: Lancamento): string {
  // Other types count as 0 even if they carry agendamentos, and 0 gives no paragraph.
  const horarios = tipo === TipoLancamento.Pacote ? (agendamentos?.length ?? 0) : 0;
  if (!horarios) return '';
  return horarios === 1
    ? '1 horário deixa de ser pago por este pacote.'
    : `${horarios} horários deixam de ser pagos por este pacote.`;
}

/** What becomes of each record that an open entry was to pay. */
export function destinos(
  lancamento: Pick<Lancamento, 'valores'>,
  pagos: readonly RegistroLigado[],
  formatar: Formatar,
): string[] {
  // Either the record is owed in full again, with its whole open amount, or only the share that
  // this entry holds for it in valores is dropped. A missing share reads as zero.
  return pagos.map((pago) => {
    const { tipo, registro, outros } = pago;
    const nome =
      tipo === 'agendamento'
        ? `horário de ${formatar(registro.dataHoraInicio, 'dd/MM/yyyy HH:mm')}`
        : `lançamento "${tituloDe(registro)}"`;
    return voltaInteiro(registro, tipo, outros)
      ? `O ${nome} volta a ser cobrado por inteiro: ${emReais(valorEmAberto(pago))}.`
      : `${emReais(lancamento.valores?.[registro.id])} do ${nome} deixam de ser cobrados.`;
  });
}

/**
 * First line of the description without its final full stop, so "Corte.\nObs" gives "Corte"; the
 * type stands in when that leaves nothing.
 */
const tituloDe = ({ descricao, tipo }: Lancamento): string =>
  descricao?.split('\n')[0].replace(/\.$/, '') || tipo;

type Visita = Partial<Agendamento> & Pick<Agendamento, 'id'>;

/** What changes for the entries that pay a visit; null for nothing. */
export function mudancaPagamento(antes: Visita, mudancas: Partial<Agendamento>) {
  // While the visit is pending there is no payment to speak of, whatever changes.
  if (pendente(antes)) return null;
  // A key that is present in mudancas wins even when it is null, which is how a client or a
  // package is taken away.
  const depois = { ...antes, ...mudancas };
  // In cents, so that the comparison below is not upset by fractions of floating-point sums.
  const [preco, novoPreco] = [antes, depois].map((visita) => centavos(valorSemCashback(visita)));
  // Null and undefined both mean no package, so going from one to the other is no change.
  const outroPacote = (antes.pacote ?? null) !== (depois.pacote ?? null);
  // A swap of one package for another counts as entrou, not as saiu, and the two exclude each
  // other. The price matters only with no package before or after. For data the key's presence is
  // enough; its value is not compared.
  const mudou = {
    cliente: (antes.usuario ?? null) !== (depois.usuario ?? null),
    preco: preco !== novoPreco && !antes.pacote && !depois.pacote,
    data: 'dataSituacaoPagamento' in mudancas && !outroPacote,
    entrou: outroPacote && !!depois.pacote,
    saiu: outroPacote && !depois.pacote,
  };
  return Object.values(mudou).includes(true)
    ? { ...mudou, depois, precos: [preco, novoPreco] }
    : null;
}

/**
 * What has to be said before a visit that was paid, or waits for its instalments, is changed. Nothing when all follows by
 * itself.
 *
 * @param lancamentos those that pay it, and those that pay these in turn; null when nobody can tell
 */
export function avisosAoMudarVisita(
  antes: Visita,
  mudancas: Partial<Agendamento>,
  lancamentos: readonly Lancamento[] | null,
): string[] {
  const mudou = mudancaPagamento(antes, mudancas);
  if (!mudou) return [];
  const { depois, precos } = mudou;
  // Still a matter of the package, unless the visit leaves it and then counts as received by
  // itself.
  const pagoPeloPacote = antes.pacote && !(mudou.saiu && recebido(depois));
  // Has to come before the test for null: a visit paid by its package gets no warning when entries
  // are missing or unknown, while any other gets the general one.
  if (pagoPeloPacote && !lancamentos?.length) return [];
  if (!lancamentos) return ['Já existe pagamento registrado para este horário!'];

  const partes = partesDe(antes.id, lancamentos);
  const comprovado = !antes.pacote && !!antes.pgto?.comprovante?.arquivo;
  // No entry holds a share for this visit, so the payment is stored with the visit itself. A share
  // of 0 still counts as an entry.
  const direto = !lancamentos.some(({ valores }) => valores?.[antes.id] !== undefined);
  // Each line gives a sentence or something that is no string (false, null, undefined), which the
  // filter removes. Several can apply at once, say a new price and a new client, and they keep
  // this order.
  return [
    mudou.entrou && avisoPacote(antes, direto, partes.recebido),
    mudou.saiu && (direto ? avisoSemPacote(depois) : avisoAMais(precos[1], partes)),
    mudou.preco &&
      (direto
        ? recebido(antes) && PRECO_PAGO
        : avisoPreco(antes, precos, partes, !!semPrecoAinda(antes, lancamentos).length)),
    mudou.cliente && !direto && avisoCliente(antes, depois.usuario, lancamentos),
    mudou.cliente && direto && comprovado && ficam([recebidos(centavos(valorSemCashback(antes)))]),
    mudou.data && !direto && !lancamentoDoDia(antes, lancamentos) && DATA_DO_CAIXA,
  ].filter((aviso) => typeof aviso === 'string');
}

const PRECO_PAGO = 'Este horário já foi pago, e o novo valor também contará como pago.';
const DATA_DO_CAIXA =
  'No caixa, os pagamentos deste horário continuam nas datas em que foram lançados.';

function avisoPacote(antes: Visita, direto: boolean, cents: number): string | null {
  // Money that came through entries stays in the cash book, while money stored with the visit
  // leaves it once the package pays. No money received, no sentence.
  if (!direto)
    return cents
      ? `${emReais(reais(cents))} já recebidos por este horário continuam no caixa.`
      : null;
  return recebido(antes)
    ? `O pacote passa a pagar este horário, e ${emReais(valorSemCashback(antes))} já recebidos por ele saem do caixa!`
    : null;
}

/** What it was paid with before the package is still stored with it. */
function avisoSemPacote(depois: Visita): string | null {
  // Worked out from the visit as it will be, since its own payment counts again once the package
  // is gone.
  const valor = valorSemCashback(depois);
  return recebido(depois) && valor
    ? `O pacote deixa de pagar este horário, e ${emReais(valor)} já recebidos por ele voltam ao caixa, na data em que foram pagos!`
    : null;
}

function avisoPreco(
  { restanteZerado }: Visita,
  [antes, depois]: number[],
  partes: Partes,
  semPreco: boolean,
): string | null {
  // Too much received comes first and excludes the sentence about a difference: the two would
  // contradict each other.
  const aMais = avisoAMais(depois, partes);
  if (aMais) return aMais;
  const falta = restoComPreco(antes, depois, partes);
  // Said only if nothing else would collect the difference: no open share, no restanteZerado, and
  // no entry still without a price for the visit.
  return falta > 0 && !partes.aberto && !restanteZerado && !semPreco
    ? `Este horário já foi pago: a diferença de ${emReais(reais(falta))} não será cobrada.`
    : null;
}

function avisoAMais(preco: number, { recebido }: Partes): string | null {
  // With 8000 cents received and a new price of 5000, 3000 are too much; at 8000 or more there is
  // nothing to say.
  const aMais = recebido - preco;
  return aMais > 0
    ? `Já foram recebidos ${emReais(reais(recebido))} por este horário: ${emReais(reais(aMais))} a mais, que continuam no caixa.`
    : null;
}

function avisoCliente(
  { id }: Visita,
  cliente: string | null | undefined,
  lancamentos: readonly Lancamento[],
): string | null {
  // Grows as entries are found to follow the visit, so that one paying such an entry can follow
  // too. This depends on the order of the list: an entry has to come before those that pay it.
  const seguem = new Set([id]);
  // What stays pays nothing for whoever the visit is given to.
  const seguintes = lancamentos.map((um) => {
    // The copy keeps its place in the list but is worth nothing; the caller's entries stay
    // untouched.
    if (!segueCliente(um, cliente, (registro) => !seguem.has(registro))) {
      return { ...um, valor: 0, valorPago: null };
    }
    seguem.add(um.id);
    return um;
  });
  // Shares of all entries less those of the ones that follow give what stays behind: 8000 cents
  // received, 5000 of them in entries that follow, leave 3000 with the former client.
  const [todas, delas] = [lancamentos, seguintes].map((uns) => partesDe(id, uns));
  const [recebido, aberto] = [todas.recebido - delas.recebido, todas.aberto - delas.aberto];
  return ficam([recebidos(recebido), aberto && `${emReais(reais(aberto))} em aberto`]);
}

/**
 * Gives 0 instead of a sentence for no money, which ficam filters out.
 */
const recebidos = (cents: number) => cents && `${emReais(reais(cents))} já recebidos`;

function ficam(valores: (string | 0)[]): string | null {
  // Null when both parts are empty, so the caller shows no warning.
  const partes = valores.filter(Boolean);
  return partes.length
    ? `Continuam com o cliente anterior: ${partes.join(' e ')} deste horário.`
    : null;
}

/** Of a booking that gets another client. */
export const avisoOutroCliente = (antes: Visita, mudancas: Partial<Agendamento>): string | null =>
  'usuario' in mudancas && (mudancas.usuario ?? null) !== (antes.usuario ?? null)
    ? avisoComprovanteAlheio(antes)
    : null;
