import type { Agenda } from '../../src/app/core/establishment/agenda.model';
import type { OpcaoServico } from '../../src/app/core/establishment/servico.model';
import { somarDuracao } from '../../src/app/core/format/durations';
import { obterTodasOpcoes } from '../../src/app/core/utils/opcoes';
import type { DiaAgenda, HorarioAgenda } from '../../src/app/scheduling/horario.model';
import { buscarHorarios } from '../../src/app/scheduling/slots.rules';
import { addDays, clockOf } from '../domain/clock';
import type { Data, Documents, Write } from '../types';

/** On how many days around today there are bookings. */
const PAST = 14;
const AHEAD = 10;

/**
 * Bookings of the establishment's clients, found by the same search that customers use: some done and paid, some ahead.
 * `key` makes the ids, always the same ones.
 */
export function demoBookings(e: string, id: (key: string) => string, db: Documents): Write[] {
  const path = `/estabelecimentos/${e}`;
  const establishment = db.get(path);
  const { today, now, moment } = clockOf(establishment);
  const { opcoes } = db.get<{ opcoes: string }>(`${path}/opcoes/servicos`) ?? {};
  const services = obterTodasOpcoes(JSON.parse(opcoes ?? '[]') as OpcaoServico[]).filter(
    ({ filhos }) => !filhos,
  );
  const clients = db.list<{ usuario: string }>(`${path}/clientes`);
  const agendas = db.list<Agenda>(`${path}/agenda`);
  if (!services.length || !clients.length) return [];

  return Array.from({ length: PAST + AHEAD }, (_, i) => i - PAST).flatMap((offset) => {
    const date = addDays(today, offset);
    // The past has no free times any more: the same weekday ahead shows how the day was open.
    const open = addDays(date, offset < 0 ? 7 * Math.ceil(-offset / 7) : 0);
    const free = new Map(
      agendas.map((agenda) => {
        const day = db.get<DiaAgenda>(`${path}/agenda/${agenda.id}/dias/${open}`);
        return [agenda.id, JSON.parse(day?.horarios ?? '[]') as HorarioAgenda[]];
      }),
    );
    return Array.from({ length: 3 }, (_, n): Write[] => {
      const number = (offset + PAST) * 3 + n;
      const service = services[number % services.length];
      const options = buscarHorarios(
        [service],
        Object.fromEntries([...free].map(([a, horarios]) => [a, { fator: '00:15', horarios }])),
      );
      const chosen = options[(number * 7) % Math.max(options.length, 1)]?.extras;
      if (!chosen) return [];
      const busyUntil = somarDuracao(chosen.inicio, chosen.duracao);
      for (const agenda of chosen.agendas) {
        const rest = free
          .get(agenda)!
          .filter(({ horario }) => horario < chosen.inicio || horario >= busyUntil);
        free.set(agenda, rest);
      }
      const start = moment(date, chosen.inicio)!;
      const done = start < now;
      const made = done ? start : now;
      const key = id(`agendamento ${e} ${date} ${n}`);
      const value: Data = {
        ...{
          id: key,
          estabelecimento: e,
          data: date,
          usuario: clients[number % clients.length].usuario,
        },
        ...{ inicio: chosen.inicio, termino: chosen.termino, duracao: chosen.duracao },
        ...{
          duracaoCliente: chosen.duracaoCliente,
          agendas: chosen.agendas,
          etapas: chosen.etapas,
        },
        ...{ servicos: [service.valor], valor: service.extras?.valor ?? null, pacote: null },
        valores: { [service.valor]: service.extras?.valor ?? 0 },
        situacao: done ? 'Realizado' : number % 5 ? 'Confirmado' : 'Aguardando Confirmação',
        situacaoPagamento:
          done && number % 4 ? ['Pix', 'Dinheiro', 'Cartão Débito'][number % 3] : 'Pendente',
        ...{ dataCadastro: made, dataSituacao: made, dataSituacaoPagamento: made },
      };
      return [{ set: `${path}/agendamentos/${key}`, value }];
    }).flat();
  });
}
