/*
 * Checks that visitaLivre finds a visit again among the free times of the agendas it was offered
 * with. The visit is given either by its start and agendas or by its stages, and the two tests
 * cover one form each.
 */
import type { ServicoEscolhido } from './horario.model';
import { visitaLivre } from './visita.rules';

const servico = (valor: string, duracao: string): ServicoEscolhido => ({
  valor,
  label: valor,
  extras: { duracao, agendas: ['a'] },
});
it('finds an offered visit again that ends after midnight', () => {
  const visita = { inicio: '23:45', agendas: ['a'] };
  // The time at 23:15 lies before the visit and is filtered out; 23:45 has to survive although the
  // visit ends on the next day.
  const dias = { a: { fator: '00:30', horarios: [{ horario: '23:15' }, { horario: '23:45' }] } };
  const achada = visitaLivre(visita, [servico('corte', '00:30')], dias);
  expect(achada).toMatchObject(visita);
});

it('keeps the order in which services were offered that share an agenda and a room', () => {
  const livres = { fator: '00:30', horarios: [{ horario: '09:00' }, { horario: '09:30' }] };
  const comSala = (valor: string): ServicoEscolhido => {
    const { label, extras } = servico(valor, '00:30');
    return { valor, label, extras: { ...extras, agendaAmbiente: 'sala' } };
  };
  const etapas = ['a', 'sala'].flatMap((agenda) => [
    { id: 'barba', agenda, inicio: '09:00', termino: '09:30' },
    { id: 'corte', agenda, inicio: '09:30', termino: '10:00' },
  ]);
  const achada = visitaLivre(
    { inicio: '09:00', agendas: ['a', 'sala'], etapas },
    [comSala('corte'), comSala('barba')],
    { a: livres, sala: livres },
  );
  expect(achada?.etapas?.map(({ id }) => id)).toEqual(['barba', 'barba', 'corte', 'corte']);
});
