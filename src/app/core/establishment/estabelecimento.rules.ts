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

const DESLIGADA = {
  [Funcionalidades.agendamentos]:
    'Este estabelecimento não recebe agendamentos através do aplicativo!',
  [Funcionalidades.restaurantes]: 'Este estabelecimento não recebe pedidos através do aplicativo!',
};

/**
 * Why customers cannot book there, or not order; null when they can. An old record that does not say whether it is active
 * refuses nobody: new ones are stored as inactive.
 */
export function motivoFechado(
  estabelecimento: Pick<Estabelecimento, 'admin' | 'funcionalidades'>,
  funcionalidade: keyof typeof DESLIGADA,
): string | null {
  const { admin, funcionalidades } = estabelecimento;
  if (admin?.ativo === false) return 'Aplicativo está inativo neste momento!';
  return funcionalidades?.includes(funcionalidade) ? null : DESLIGADA[funcionalidade];
}

/**
 * A new establishment is inactive until the platform opens it. If it takes bookings it starts with the defaults, whatever
 * the record says.
 */
export function comConfigPadrao<
  T extends Partial<Pick<Estabelecimento, 'id' | 'funcionalidades' | 'admin'>>,
>(estabelecimento: T): T {
  if (estabelecimento.id) return estabelecimento;
  const agenda = estabelecimento.funcionalidades?.includes(Funcionalidades.agendamentos);
  return {
    admin: { ativo: false },
    ...estabelecimento,
    ...(agenda && configPadraoAgendamentos),
  };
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
