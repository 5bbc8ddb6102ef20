import { SituacoesAgendamento } from '../core/enums/agendamento';
import { SituacoesComanda } from '../core/enums/comanda';
import { SituacoesPedido } from '../core/enums/pedido';
import { diaMes } from '../core/format/dates';
import { iguais } from '../core/utils/diff-objetos';
import type { Opcao } from '../core/utils/opcao.model';
import type { Agendamento } from '../scheduling/agendamento.model';
import type { Comanda } from './comanda.model';

/** How many clients wait for each agenda, by its id. One that is missing has none. */
export type FilaAgenda = Record<string, number>;

/**
 * A tab waits for an agenda until a booking of the tab is there; then the booking does.
 *
 * @param comandas the open ones of a day
 * @param agendamentos the confirmed ones of that day, also those without a tab
 */
export function filasPorAgenda(
  comandas: readonly Pick<Comanda, 'id' | 'agendas'>[],
  agendamentos: readonly Pick<Agendamento, 'comanda' | 'agendas'>[],
): FilaAgenda {
  const agendados = new Set(
    agendamentos.flatMap(({ comanda, agendas }) =>
      (agendas ?? []).map((agenda) => `${comanda}|${agenda}`),
    ),
  );
  const esperados = [
    ...comandas.flatMap(({ id, agendas }) =>
      (agendas ?? []).filter((agenda) => !agendados.has(`${id}|${agenda}`)),
    ),
    ...agendamentos.flatMap(({ agendas }) => agendas ?? []),
  ];
  const filas: FilaAgenda = {};
  for (const agenda of esperados) filas[agenda] = (filas[agenda] ?? 0) + 1;
  return filas;
}

/** A tab as a choice for a record of the day `dia`. Numbers begin anew each day, so one of another day says so. */
export function opcaoComanda(
  { id, numero, data }: Pick<Comanda, 'id' | 'numero' | 'data'>,
  dia: string,
  ontem: string,
): Opcao<string> {
  const outroDia = data === ontem ? 'ontem' : diaMes(data);
  return {
    valor: id,
    label: `Comanda ${numero ?? '...'}${data === dia ? '' : ` (${outroDia})`}`,
  };
}

/** By then the last guests of an evening have gone. */
const FIM_DA_NOITE = '06:00';

/** The day of what is added to a tab: its own, also when somebody enters it late; who still sits there is served now. */
export const diaDoConsumo = (
  { data, situacao }: Pick<Comanda, 'data' | 'situacao'>,
  { hoje, ontem, hora }: Record<'hoje' | 'ontem' | 'hora', string>,
): string =>
  situacao === SituacoesComanda.Aberta && data === ontem && hora < FIM_DA_NOITE ? hoje : data;

const A_REALIZAR: readonly unknown[] = [
  SituacoesAgendamento.AguardandoConfirmacao,
  SituacoesAgendamento.Confirmado,
  SituacoesPedido.AguardandoConfirmacao,
  SituacoesPedido.Confirmado,
];

/** A booking or an order that is done once its tab is closed; what was cancelled, or is out for delivery, stays so. */
export const aRealizar = (registro: { situacao?: string } | null): boolean =>
  A_REALIZAR.includes(registro?.situacao);

/** Whether the client owes it: what was called off free of charge stays on the tab, but not on the bill. */
export const devido = (
  registro: { situacao?: string; cobrado?: boolean; cancelado?: boolean } | null,
): boolean => aRealizar(registro) || (registro?.cobrado !== false && !registro?.cancelado);

/** What the form of a tab holds. */
export type FormularioComanda = Required<
  Pick<Comanda, 'data' | 'agendas' | 'cliente' | 'observacoes' | 'clienteNaoCadastrado'>
>;

/**
 * All of a new tab; of a stored one what differs from it, so that what somebody else changed meanwhile stays.
 *
 * @param comanda as the form took it
 */
export function comandaParaSalvar(
  formulario: FormularioComanda,
  comanda: Partial<Comanda>,
): Partial<Comanda> {
  const { cliente, clienteNaoCadastrado } = formulario;
  const valores = {
    ...formulario,
    // A client with a file has name and phone there.
    clienteNaoCadastrado: cliente
      ? { dependente: clienteNaoCadastrado?.dependente ?? null }
      : clienteNaoCadastrado,
  };
  if (!comanda.id) return valores;
  const mudados = Object.entries(valores).filter(
    ([campo, valor]) => !iguais(preenchido(valor), preenchido(comanda[campo as keyof Comanda])),
  );
  return { ...Object.fromEntries(mudados), id: comanda.id };
}

/** An empty field of a group may as well be missing. */
function preenchido(valor: unknown): unknown {
  if (valor?.constructor !== Object) return valor ?? null;
  const campos = Object.entries(valor).filter(([, campo]) => campo);
  return campos.length ? Object.fromEntries(campos) : null;
}
