import { SituacoesAgendamento } from '../core/enums/agendamento';
import { SituacoesPagamento } from '../core/enums/financeiro';
import type { RespostaInformativo } from '../core/establishment/servico.model';
import { timestampToDate } from '../core/format/timestamps';
import { compararPor } from '../core/utils/comparar';
import { iguais } from '../core/utils/diff-objetos';
import type { Lancamento } from '../finance/lancamento.model';
import type { RegistroFinanceiro } from '../finance/registro-financeiro.model';
import { registroFinanceiro } from '../finance/registro-financeiro.rules';
import type { Agendamento, ExcecaoAgenda } from './agendamento.model';
import { respostasDoTitular } from './informativos.rules';
import { recebido } from './permissoes-agendamento.rules';

export const colecaoAgendamentos = (estabelecimento: string | null | undefined) =>
  estabelecimento ? `/estabelecimentos/${estabelecimento}/agendamentos` : null;

export const compararHorarios = compararPor<Pick<Agendamento, 'data' | 'inicio' | 'termino'>>(
  'data',
  'inicio',
  'termino',
);

/** When a visit begins, also while it is kept on the device: `dataHoraInicio` comes from the server. */
export const inicioVisita = ({ data, inicio }: Pick<Agendamento, 'data' | 'inicio'>): string =>
  `${data}T${inicio}:00`;

/** What the staff enters afterwards has taken place. */
export function situacaoInicial(inicio: Date | null, agora: Date): SituacoesAgendamento {
  return inicio && inicio > agora
    ? SituacoesAgendamento.Confirmado
    : SituacoesAgendamento.Realizado;
}

const UMA_HORA = 3_600_000;

/** Who pays for a visit that has begun, or is about to, has come. */
export function realizadoAoPagar(
  { situacao, dataHoraInicio }: Pick<Agendamento, 'situacao' | 'dataHoraInicio'>,
  situacaoPagamento: string | null | undefined,
  agora: Date,
): boolean {
  const inicio = timestampToDate(dataHoraInicio)?.getTime();
  return (
    situacao === SituacoesAgendamento.Confirmado &&
    situacaoPagamento !== SituacoesPagamento.Pendente &&
    inicio !== undefined &&
    inicio < agora.getTime() + UMA_HORA
  );
}

/** The history with the situation that is about to be replaced at its head. */
export function historicoComAtual({
  situacao,
  dataSituacao,
  historicoSituacoes,
}: Pick<Agendamento, 'situacao' | 'dataSituacao' | 'historicoSituacoes'>) {
  return [{ situacao, data: dataSituacao ?? null }, ...(historicoSituacoes ?? [])];
}

/** Fields that follow from each other: who changes one of them has to know how the others are. */
const JUNTOS: readonly (readonly (keyof Agendamento)[])[] = [
  ['data', 'inicio', 'termino', 'duracao', 'agendas', 'servicos', 'etapas'],
  ['servicos', 'valores', 'valor', 'fidelizacao'],
  ['pacote', 'situacaoPagamento', 'pgto'],
];

/** What says the same as no value. */
const SEM_VALOR: Partial<Agendamento> = {
  situacaoPagamento: SituacoesPagamento.Pendente,
  pgto: {},
};

/** What has to be as it was seen when these changes are stored. */
export const camposConferidos = (mudancas: Partial<Agendamento>): (keyof Agendamento)[] =>
  JUNTOS.filter((campos) => campos.some((campo) => campo in mudancas)).flat();

/**
 * Whether somebody else has changed what the changes rest on. What is stored already as it is to be was stored by the
 * press before, whose answer was lost.
 *
 * @param visto the booking as it was when somebody began to change it
 */
export function mudouDesde(
  visto: Partial<Agendamento>,
  atual: Partial<Agendamento>,
  mudancas: Partial<Agendamento>,
): boolean {
  const valor = (um: Partial<Agendamento>, campo: keyof Agendamento) =>
    um[campo] ?? SEM_VALOR[campo] ?? null;
  return (
    contariaComoPago(visto, atual, mudancas) ||
    camposConferidos(mudancas).some(
      (campo) =>
        !iguais(valor(atual, campo), valor(visto, campo)) &&
        !(campo in mudancas && iguais(valor(atual, campo), valor(mudancas, campo))),
    )
  );
}

/** Somebody has taken the old price meanwhile, and nobody the new one. */
function contariaComoPago(
  visto: Partial<Agendamento>,
  atual: Partial<Agendamento>,
  mudancas: Partial<Agendamento>,
): boolean {
  const outroPreco =
    'valor' in mudancas &&
    [visto, atual].every(({ valor }) => (valor ?? 0) !== (mudancas.valor ?? 0));
  return outroPreco && recebido(atual) && !recebido(visto);
}

/** The fields that are not the same in all versions, as the last one has them; undefined where it has none. */
export function mudancasEntre(versoes: readonly object[]): object {
  const todas = versoes as readonly Record<string, unknown>[];
  const ultima = todas.at(-1)!;
  return Object.fromEntries(
    Object.keys(Object.assign({}, ...versoes))
      .filter((campo) => todas.some((versao) => !iguais(versao[campo], ultima[campo])))
      .map((campo) => [campo, ultima[campo]]),
  );
}

/** Whether the booking would keep busy what it keeps busy now. */
export const mesmoHorario = (
  mudancas: Partial<Agendamento>,
  atual: Partial<Agendamento>,
): boolean =>
  (['data', 'inicio', 'duracao', 'agendas', 'etapas'] as const).every(
    (campo) => !(campo in mudancas) || iguais(mudancas[campo] ?? null, atual[campo] ?? null),
  );

/** So many bookings, and so many entries, stand at most in the list of what a client owes. */
export const LIMITE_PENDENTES = 30;

/**
 * Bookings and cash book entries in one list, by their date.
 *
 * @param momento reads a stored date, as milliseconds
 */
export function juntarRegistrosFinanceiros(
  agendamentos: Agendamento[] | null | undefined,
  lancamentos: Lancamento[] | null | undefined,
  ordem: 'asc' | 'desc',
  momento: (data: unknown) => number,
): RegistroFinanceiro[] {
  const sentido = ordem === 'asc' ? 1 : -1;
  const porData = (a: unknown, b: unknown) => sentido * (momento(a) - momento(b));
  const porTipo = compararPor<RegistroFinanceiro>('tipo');
  const registros = [
    ...(agendamentos ?? []).map((registro) =>
      registroFinanceiro({ tipo: 'agendamento', registro }),
    ),
    ...(lancamentos ?? []).map((registro) => registroFinanceiro({ tipo: 'lancamento', registro })),
  ];
  return registros.sort(
    (a, b) =>
      porData(a.data, b.data) ||
      porTipo(a, b) ||
      porData(a.registro.dataCadastro, b.registro.dataCadastro),
  );
}

/** An agenda has one exception at a start: a second one replaces the first. */
export const idExcecao = ({ data, inicio }: Pick<ExcecaoAgenda, 'data' | 'inicio'>): string =>
  `${data}T${inicio}`;

/** What clients answered in several bookings; the last answer to a question counts. */
export function respostasPorCliente(
  agendamentos: readonly Partial<Pick<Agendamento, 'usuario' | 'informativos' | 'extras'>>[],
): Map<string, RespostaInformativo[]> {
  const clientes = new Map<string, Map<string, RespostaInformativo>>();
  for (const agendamento of agendamentos) {
    const { usuario } = agendamento;
    const dadas = respostasDoTitular(agendamento);
    if (!usuario || !dadas?.length) continue;
    const respostas = clientes.get(usuario) ?? new Map<string, RespostaInformativo>();
    clientes.set(usuario, respostas);
    for (const resposta of dadas) respostas.set(resposta.id, resposta);
  }
  return new Map([...clientes].map(([id, respostas]) => [id, [...respostas.values()]]));
}
