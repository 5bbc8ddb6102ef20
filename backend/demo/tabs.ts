/*
 * Makes up to three open tabs for a demo establishment from what the database already holds. The
 * establishment gives the current day, and that day's bookings give the clients of the second and
 * third tab, so both must be stored before this runs. The first tab needs no booking. The writes
 * are returned, not carried out.
 */
import { SituacoesAgendamento } from '../../src/app/core/enums/agendamento';
import { SituacoesComanda } from '../../src/app/core/enums/comanda';
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import { SituacoesPagamento } from '../../src/app/core/enums/financeiro';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import { clockOf } from '../domain/clock';
import type { Data, Write } from '../types';
import type { Making } from './client-records';
import type { Estabelecimento } from './records';

/** Today's tabs: clients who wait, with a booking and without one, and one who has paid. */
export function demoTabs(one: Estabelecimento, { db, id }: Making): Write[] {
  if (!one.funcionalidades.includes(Funcionalidades.comandas)) return [];
  const path = `/estabelecimentos/${id(one.key)}`;
  const { today } = clockOf(db.get(path));
  const agendas = one.agendas.map(({ key }) => id(key));
  // Bookings without a user are left out, since the tab takes its client from there.
  const visits = db
    .list<Agendamento>(`${path}/agendamentos`, ['data', '==', today])
    .filter(({ usuario }) => usuario);
  const waiting = visits.find(({ situacao }) => situacao === SituacoesAgendamento.Confirmado);
  // A booking that says nothing about payment counts as pending.
  const paid = visits.find(
    ({ situacaoPagamento = SituacoesPagamento.Pendente }) =>
      situacaoPagamento !== SituacoesPagamento.Pendente,
  );

  // The given value is spread last, so it could replace any of the defaults.
  const tab = (number: number, value: Data): Write => {
    const key = id(`comanda ${one.key} ${number}`);
    const now = new Date();
    const made = { dataCadastro: now, dataSituacao: now, usuarioCadastro: id(one.administrador) };
    const common = { id: key, numero: number, data: today, situacao: SituacoesComanda.Aberta };
    return { set: `${path}/comandas/${key}`, value: { ...common, ...made, ...value } };
  };
  // The booking gets the id of its tab, built from the same key as in the function above; the two
  // must change together. Without a booking the number is skipped, not passed on: tabs 1 and 3 may
  // stand alone.
  const ofVisit = (number: number, visit: Agendamento | undefined): Write[] =>
    visit
      ? [
          tab(number, { cliente: visit.usuario, agendas: visit.agendas }),
          {
            update: `${path}/agendamentos/${visit.id}`,
            value: { comanda: id(`comanda ${one.key} ${number}`) },
          },
        ]
      : [];
  return [
    tab(1, {
      clienteNaoCadastrado: { nome: 'Marcelo Pires', telefone: '+5551988887777' },
      agendas: agendas.slice(0, 1),
      observacoes: 'Tem pressa: sai às 18h.',
    }),
    ...ofVisit(2, waiting),
    ...ofVisit(3, paid),
  ];
}
