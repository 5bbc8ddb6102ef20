import { RegraTotalizadores, SituacoesAgendamento } from '../enums/agendamento';
import { Funcionalidades, MostrarBotaoAgendeAgora } from '../enums/estabelecimento';
import type {
  ConfigAgendamento,
  Estabelecimento,
  OpcaoEstabelecimento,
} from './estabelecimento.model';

/** How customers book at an establishment that has not chosen anything yet. */
export const configPadraoAgendamentos = {
  agendamentos: {
    labelBtnAgendeAgora: 'Agende Agora',
    labelBtnMeusHorarios: 'Meus Horários',
    labelBtnMarcarHorario: 'Marcar Horário!',
    agendarSomenteComUmaAgenda: false,
    regraTotalizadores: RegraTotalizadores.Total,
  },
  mostrarValor: false,
  mostrarAgendas: true,
  horasAntecedenciaAgendamento: 0,
  mostrarBotaoCancelamento: 6,
  limiteAgendamentosConfirmacaoAutomatica: 2,
  mostrarBotaoAgendeAgora: MostrarBotaoAgendeAgora.Todos,
  situacoesRealizacao: [
    SituacoesAgendamento.Confirmado,
    SituacoesAgendamento.Realizado,
    SituacoesAgendamento.Recuperado,
  ],
  situacoesCobranca: [
    SituacoesAgendamento.Confirmado,
    SituacoesAgendamento.Realizado,
    SituacoesAgendamento.Recuperado,
    SituacoesAgendamento.CanceladoComCobranca,
    SituacoesAgendamento.NaoCompareceu,
  ],
} satisfies ConfigAgendamento;

/** Of the same settings, what only the platform's administrators change. */
export const CONFIG_DA_PLATAFORMA = [
  'fatorHorariosAgenda',
  'situacoesUtilizadas',
  'situacoesRealizacao',
  'situacoesCobranca',
] as const satisfies (keyof ConfigAgendamento)[];

/** A new establishment that takes bookings starts with the defaults, whatever the record says. */
export function comConfigPadrao<T extends Partial<Pick<Estabelecimento, 'id' | 'funcionalidades'>>>(
  estabelecimento: T,
): T {
  const novo = !estabelecimento.id;
  return novo && estabelecimento.funcionalidades?.includes(Funcionalidades.agendamentos)
    ? { ...estabelecimento, ...configPadraoAgendamentos }
    : estabelecimento;
}

/** The options with the given ids; without a list all of them. */
export function filtrarOpcoesEstabelecimentos(
  opcoes: OpcaoEstabelecimento[],
  ids?: string[] | null,
  ativos = false,
): OpcaoEstabelecimento[] {
  return opcoes.filter(
    ({ valor, extras }) => (!ids || ids.includes(valor)) && (!ativos || extras?.ativo),
  );
}
