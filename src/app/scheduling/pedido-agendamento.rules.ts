import { addMinutes } from 'date-fns/addMinutes';
import { MostrarBotaoAgendeAgora } from '../core/enums/estabelecimento';
import type { Estabelecimento } from '../core/establishment/estabelecimento.model';
import { diaMes } from '../core/format/dates';
import { formatarValor } from '../core/format/numbers';
import type { Opcao } from '../core/utils/opcao.model';
import type { Agendamento } from './agendamento.model';
import { clienteEsperado } from './cancelamento.rules';
import type { OpcaoHorario, ServicoEscolhido } from './horario.model';

/**
 * What a customer may ask for. The booking form offers by these rules, and the server refuses by them.
 */

/** What makes a request to book another one, as the form holds it. */
export interface PedidoAgendamento {
  data: string | null;
  horario: Pick<OpcaoHorario, 'valor'> | null;
  servicos: ServicoEscolhido[] | null;
  pet?: Opcao<string> | null;
  pacote?: Opcao<string> | null;
  extras?: { nomePessoa?: string | null } | null;
}

/** Everybody, or only the clients whom the establishment has allowed to. */
export function podeAgendar(
  { mostrarBotaoAgendeAgora }: Pick<Estabelecimento, 'mostrarBotaoAgendeAgora'>,
  cliente: { permiteAgendar?: boolean } | null | undefined,
): boolean {
  const quem = mostrarBotaoAgendeAgora || MostrarBotaoAgendeAgora.Todos;
  return quem === MostrarBotaoAgendeAgora.Todos || !!cliente?.permiteAgendar;
}

/**
 * Only what begins later leaves the establishment its notice.
 *
 * @param antecedencia in hours; 1.5 is an hour and a half
 */
export const limiteAntecedencia = (agora: Date, antecedencia: number | null | undefined): Date =>
  addMinutes(agora, Math.round((antecedencia ?? 0) * 60));

/** Whether a booking, still to come, is what was asked for. An agenda counts only where the customer chose it. */
export function atendePedido(agendamento: Agendamento, pedido: PedidoAgendamento): boolean {
  const servicos = pedido.servicos ?? [];
  const { extras } = agendamento;
  return (
    clienteEsperado(agendamento) &&
    agendamento.data === pedido.data &&
    agendamento.inicio === pedido.horario?.valor &&
    agendamento.servicos.length === servicos.length &&
    servicos.every((servico) => fazServico(agendamento, servico)) &&
    (agendamento.pet || null) === (pedido.pet?.valor ?? null) &&
    (agendamento.pacote || null) === (pedido.pacote?.valor ?? null) &&
    (extras?.nomePessoa || null) === (pedido.extras?.nomePessoa || null)
  );
}

function fazServico({ servicos, etapas, agendas }: Agendamento, pedido: ServicoEscolhido): boolean {
  const agenda = pedido.extras?.agenda;
  const quem = etapas?.length
    ? etapas.filter(({ servico }) => servico === pedido.valor).map((etapa) => etapa.agenda)
    : agendas;
  return servicos.includes(pedido.valor) && (!agenda || quem.includes(agenda));
}

export const avisoPedidoRecebido = ({
  data,
  inicio,
}: Pick<Agendamento, 'data' | 'inicio'>): string =>
  `O seu pedido anterior foi recebido: ${diaMes(data)} às ${inicio}. Confira este horário antes de marcar outro!`;

/** Nobody books at a higher price than he has seen. The form shows the new one by itself. */
export const avisoValorMudou = (valor: number | null): string =>
  `O valor do agendamento mudou para R$ ${formatarValor(valor, 'valor')}, confira e agende novamente!`;
