import { SituacoesAgendamento } from '../core/enums/agendamento';
import { SituacoesPagamento } from '../core/enums/financeiro';
import { PermissoesProfissional } from '../core/enums/profissional';
import { pode, podeNasAgendas, type MembroEquipe } from '../core/identity/equipe.rules';
import { iguais } from '../core/utils/diff-objetos';
import type { Agendamento } from './agendamento.model';

type Gravado = Partial<Agendamento> | null;

/** Fields that go with a payment, with a situation, or that only the server decides. */
const PAGAMENTO: (keyof Agendamento)[] = ['situacaoPagamento', 'dataSituacaoPagamento', 'pgto'];
const VALORES: (keyof Agendamento)[] = ['valor', 'valores', 'fidelizacao'];
/** With these come other prices. */
const COM_PRECO: (keyof Agendamento)[] = ['servicos', 'agendas', 'etapas', 'pacote'];
const LIVRES: (keyof Agendamento)[] = [
  ...PAGAMENTO,
  ...VALORES,
  ...(['id', 'estabelecimento', 'valorPago', 'situacao', 'dataSituacao'] as const),
  ...([
    'historicoSituacoes',
    'dataHoraInicio',
    'quitado',
    'restanteZerado',
    'cobrado',
    'mensagens',
  ] as const),
  ...(['dataAlteracaoCliente', 'dataConfirmacaoPresenca', 'motivoCancelamento'] as const),
  ...(['realizado', 'prontuarioAtendimento', 'dataCadastro', 'usuarioCadastro'] as const),
  'dataUsoPontos',
];

/**
 * Whether the member may make, change (from `antes` to `depois`) or delete the booking.
 *
 * @param ganhos the most points that its services earn by the house's own prices
 */
export function podeGravarAgendamento(
  membro: MembroEquipe,
  antes: Gravado,
  depois: Gravado,
  ganhos: () => number,
): boolean {
  const {
    agendaPodeAgendarHorarios,
    agendaPodeAtualizarSituacaoHorarios,
    agendaPodeAtualizarSituacaoPagamento,
    agendaPodeAtualizarValoresAgendamento,
    agendaPodeExcluirAgendamento,
  } = PermissoesProfissional;
  const podeAgendar = (agendamento: Gravado) =>
    podeNasAgendas(membro, agendaPodeAgendarHorarios, agendamento?.agendas ?? []);

  if (!depois) return pode(membro, agendaPodeExcluirAgendamento);
  const podeValores = pode(membro, agendaPodeAtualizarValoresAgendamento);
  const mesmosPontos = pontos(antes) === pontos(depois);
  // Points are money: nobody else decides how many there are.
  const pontosDevidos = podeValores || mesmosPontos || pontos(depois) <= ganhos();
  if (!antes) return podeAgendar(depois) && pontosDevidos;

  const mudou = (campo: keyof Agendamento) => !iguais(antes[campo] ?? null, depois[campo] ?? null);
  const outros = ([...Object.keys(antes), ...Object.keys(depois)] as (keyof Agendamento)[]).filter(
    (campo) => !LIVRES.includes(campo) && mudou(campo),
  );
  // Who may delete a series may also end it.
  const soRepeticao = outros.every((campo) => campo === 'replica');
  const remarcou =
    !outros.length ||
    (podeAgendar(antes) && podeAgendar(depois)) ||
    (soRepeticao && pode(membro, agendaPodeExcluirAgendamento));

  // "Realizado" also follows from a payment, a clinical record or a closed tab.
  const situacao =
    !mudou('situacao') ||
    depois.situacao === SituacoesAgendamento.Realizado ||
    podeNasAgendas(membro, agendaPodeAtualizarSituacaoHorarios, antes.agendas ?? []);

  // Everybody on the staff receives what is owed; what was paid is for those who may correct it.
  const pendente =
    (antes.situacaoPagamento ?? SituacoesPagamento.Pendente) === SituacoesPagamento.Pendente;
  const pagamento = PAGAMENTO.some(mudou);
  const pago =
    (depois.situacaoPagamento ?? SituacoesPagamento.Pendente) !== SituacoesPagamento.Pendente;
  const saiuDoPacote = !!antes.pacote && !depois.pacote && !pago;
  const recebeu =
    !pagamento || pendente || saiuDoPacote || pode(membro, agendaPodeAtualizarSituacaoPagamento);

  // Other services have other prices, and a payment may bring its own, but no other points. What a client has paid is in
  // the books: who takes a service out must not take its money out with it.
  const valores =
    (mesmosPontos &&
      (iguais(quantias(antes, antes), quantias(depois, antes)) || (pagamento && pago))) ||
    (COM_PRECO.some(mudou) &&
      pontosDevidos &&
      !(recebido(antes) && (depois.valor ?? 0) < (antes.valor ?? 0))) ||
    podeValores;

  return remarcou && situacao && recebeu && valores;
}

/** Neither a package nor a health plan pays into the cash book. */
export const recebido = ({ pacote, situacaoPagamento }: Partial<Agendamento>): boolean =>
  !pacote &&
  !!situacaoPagamento &&
  ![SituacoesPagamento.Pendente, SituacoesPagamento.Convenio].some(
    (um) => um === situacaoPagamento,
  );

/** What the client earns, or spends. */
const pontos = (agendamento: Gravado): number => agendamento?.fidelizacao?.pontos || 0;

/**
 * What the client pays, as it is compared with the stored booking. Older ones of customers only know the price of the
 * whole, others none at all: who edits one first adds what is missing.
 */
const quantias = (
  { valor, valores, servicos }: Partial<Agendamento>,
  guardado: Partial<Agendamento>,
) => [
  ...(guardado.valores || typeof guardado.valor === 'number' ? [valor || 0] : []),
  ...(guardado.valores ? (servicos ?? []).map((id) => valores?.[id] || 0) : []),
];

/** The clinical record of a booking. Repeating a booking copies its record, too. */
export function podeGravarProntuario(
  membro: MembroEquipe,
  agendas: readonly string[],
  novo: boolean,
): boolean {
  const { agendaPodeAtualizarProntuarioAtendimentos, agendaPodeAgendarHorarios } =
    PermissoesProfissional;
  return (
    podeNasAgendas(membro, agendaPodeAtualizarProntuarioAtendimentos, agendas) ||
    (novo && podeNasAgendas(membro, agendaPodeAgendarHorarios, agendas))
  );
}
