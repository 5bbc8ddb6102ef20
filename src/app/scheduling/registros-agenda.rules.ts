import { compararPor } from '../core/utils/comparar';
import type { Lancamento } from '../finance/lancamento.model';
import type { Agendamento, EtapaAgendamento, ExcecaoAgenda } from './agendamento.model';
import type {
  HorarioAgenda,
  LinhaAgenda,
  LinhaAgendamentos,
  RegistroAgenda,
} from './horario.model';

const idLinha = ({ agendamento, etapa }: LinhaAgendamentos['registros'][number]): string =>
  [agendamento.id, etapa?.id ?? []].flat().join(' ');

/**
 * The rows of bookings. With `agrupar`, those of the same date, start and services share one.
 *
 * @param agenda shows, of a booking with stages, the stages on this agenda, each as a row
 */
export function linhasAgendamentos<A extends Agendamento>(
  agendamentos: A[] | null | undefined,
  agenda?: string | null,
  agrupar = true,
): LinhaAgendamentos<A>[] {
  const linhas = new Map<string, LinhaAgendamentos<A>>();
  for (const agendamento of agendamentos ?? []) {
    const etapas: (EtapaAgendamento | null)[] =
      agenda && agendamento.etapas
        ? agendamento.etapas.filter((etapa) => etapa.agenda === agenda)
        : [null];
    for (const etapa of etapas) {
      const { inicio } = etapa ?? agendamento;
      const chave = agrupar
        ? [agendamento.data, inicio, ...(etapa ? [etapa.id] : (agendamento.servicos ?? []))]
        : [agendamento.id, etapa?.id];
      const linha = linhas.get(chave.join(' '));
      if (linha) linha.registros.push({ agendamento, etapa });
      else {
        linhas.set(chave.join(' '), {
          id: idLinha({ agendamento, etapa }),
          tipo: 'agendamento',
          horario: inicio,
          registros: [{ agendamento, etapa }],
        });
      }
    }
  }
  return [...linhas.values()];
}

/** For long lists, which draw only the rows in sight: each booking is a row, also where several share their time. */
export const linhasPartidas = (linhas: RegistroAgenda[]): RegistroAgenda[] =>
  linhas.flatMap((linha) =>
    linha.tipo === 'agendamento' && linha.registros.length > 1
      ? linha.registros.map((registro, i) => ({
          ...linha,
          id: idLinha(registro),
          registros: [registro],
          parte: i + 1,
        }))
      : linha,
  );

/** Whether the row goes on with what the one before it began. */
export const continua = (linha: RegistroAgenda): boolean =>
  linha.tipo === 'agendamento' && (linha.parte ?? 1) > 1;

const porHorario = compararPor<RegistroAgenda>('horario');
const ORDEM: RegistroAgenda['tipo'][] = ['excecao', 'agendamento', 'entrada-saida', 'disponivel'];

/** All that an agenda holds on one day, by time. What has not arrived yet is left out. */
export function linhasDoDia(
  dia: {
    agendamentos?: LinhaAgendamentos[] | null;
    horarios?: HorarioAgenda[] | null;
    excecoes?: ExcecaoAgenda[] | null;
    lancamentos?: Lancamento[] | null;
  },
  hora: (data: unknown) => string,
  momento: (data: unknown) => number,
): RegistroAgenda[] {
  const existentes = <T>(registros: T[] | null | undefined) =>
    (registros ?? []).filter((registro) => registro);
  const linhas: RegistroAgenda[] = [
    ...existentes(dia.agendamentos),
    ...existentes(dia.horarios).map((registro): LinhaAgenda => ({
      id: ['disponivel', registro.horario, registro.servico ?? []].flat().join(' '),
      tipo: 'disponivel',
      horario: registro.horario,
      registro,
    })),
    ...existentes(dia.excecoes).map((registro): LinhaAgenda => ({
      id: registro.id,
      tipo: 'excecao',
      horario: registro.inicio,
      registro,
    })),
    ...existentes(dia.lancamentos)
      .sort((a, b) => momento(a.dataCadastro) - momento(b.dataCadastro))
      .map((registro): LinhaAgenda => ({
        id: registro.id,
        tipo: 'entrada-saida',
        horario: hora(registro.dataLancamento),
        registro,
      })),
  ];
  return linhas.sort((a, b) => porHorario(a, b) || ORDEM.indexOf(a.tipo) - ORDEM.indexOf(b.tipo));
}
