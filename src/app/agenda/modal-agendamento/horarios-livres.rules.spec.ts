import { duracaoPara, periodoDigitado, periodosProprios } from './horarios-livres.rules';

it('counts the times of the booking itself as free, on its own day', () => {
  const guardado = {
    id: 'x',
    data: '2027-01-04',
    inicio: '09:00',
    duracao: '00:30',
    agendas: ['a'],
  };
  const periodo = { agenda: 'a', inicio: '09:00', termino: '09:30' };
  expect(periodosProprios(guardado, '2027-01-04')).toEqual([periodo]);
  expect(periodosProprios(guardado, '2027-01-05')).toEqual([]);
  expect(periodosProprios({ ...guardado, id: undefined }, '2027-01-04')).toEqual([]);
  const etapas = [{ ...periodo, agenda: 'b', id: 'e' }];
  expect(periodosProprios({ ...guardado, etapas } as never, '2027-01-04')).toEqual([
    { ...periodo, agenda: 'b' },
  ]);
});

const corte = { valor: 'corte', label: 'Corte', extras: { duracao: '00:45' } };

it('takes the duration of the services with their own end, else the time until then', () => {
  const extras = { termino: '10:30', duracao: '00:45' };
  const opcao = { valor: '10:00', label: '10:00', extras } as never;
  expect(duracaoPara('10:00', '10:30', opcao)).toBe('00:45');
  expect(duracaoPara('10:00', '11:30', opcao)).toBe('01:30');
  expect(periodoDigitado('10:07', [corte])).toEqual({ inicio: '10:07', termino: '10:52' });
});
