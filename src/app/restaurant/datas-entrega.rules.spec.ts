/*
 * Checks which dates are offered for an order: the match with category and delivery, the hours of
 * notice, the joining of entries for one day, and the limit on how many are shown.
 */
import { opcoesDataEntrega, proximasDatas, type ExtrasData } from './datas-entrega.rules';

describe('dates for an order', () => {
  const data = (valor: string, extras: Partial<ExtrasData> = {}) => ({
    valor,
    label: valor,
    extras: { inicio: '10:00', termino: '22:00', ...extras },
  });
  const horas = (...valores: string[]) => valores.map((valor) => ({ valor, label: valor }));
  const [quinta, sexta, sabado, domingo] = ['10', '11', '12', '13'].map((d) => `2026-12-${d}`);
  // `Date` counts months from 0, so this is the evening of `quinta`, four hours before midnight.
  const agora = new Date(2026, 11, 10, 20, 0);
  const massas = (horasAntecedencia: number) => ({
    valor: 'massas',
    label: '',
    extras: { horasAntecedencia },
  });

  // A matching category scores 4. In the third case that score sets the bar although the delivery
  // doesn't fit, so the general date with 0 is out as well. With 6 hours the limit is 02:00 on
  // `sexta`, which drops `quinta`. With 30, one whole day and the passed midnight skip two dates,
  // and the 6 hours left rule out 01:00 on `sabado` but not on `domingo`.
  it.each<[string, number, ReturnType<typeof data>[], string[]]>([
    ['the past is gone', 0, [data('2026-12-09'), data(sexta), data(quinta)], [quinta, sexta]],
    [
      'a restricted date beats a general one',
      0,
      [data(quinta), data(sexta, { categorias: ['massas'] })],
      [sexta],
    ],
    [
      'one that is right for the category but not for the delivery rules out the general one',
      0,
      [data(quinta, { categorias: ['massas'], teleEntregas: ['outra'] }), data(sexta)],
      [],
    ],
    ['hours of notice past midnight', 6, [data(quinta), data(sexta)], [sexta]],
    ['a day of notice', 24, [data(quinta), data(sexta), data(sabado)], [sexta, sabado]],
    [
      'a day and hours past midnight',
      30,
      [quinta, sexta, sabado, domingo].map((d) => data(d, { horarios: horas('01:00', '12:00') })),
      [`${sabado} 12:00`, `${domingo} 01:00 12:00`],
    ],
  ])('%s', (_, antecedencia, opcoes, esperado) => {
    const escolhidas = opcoesDataEntrega(agora, opcoes, massas(antecedencia), 'balcao', 'tele');
    const textos = escolhidas.map(({ valor, extras }) =>
      [valor, ...(extras?.horarios ?? []).map((h) => h.valor)].join(' '),
    );
    expect(textos).toEqual(esperado);
  });

  it('joins the hours of one date', () => {
    const manha = data(sexta, { inicio: '08:00', termino: '12:00', horarios: horas('08:00') });
    const tarde = data(sexta, { inicio: '11:00', horarios: horas('08:00', '14:00') });
    // Two entries for one day become one, with the earlier start, the later end and 08:00 listed
    // once. Without a category no notice applies.
    const [{ extras }] = opcoesDataEntrega(agora, [manha, tarde], null, null, null);
    expect(extras).toMatchObject({ inicio: '08:00', termino: '22:00' });
    expect(extras!.horarios!.map(({ valor }) => valor)).toEqual(['08:00', '14:00']);
  });

  it('offers the next dates, and those that are always offered', () => {
    const datas = ['1', '2', '3', '4'].map((valor) => ({
      valor,
      label: valor,
      extras: { inicio: '', termino: '', quantidadeOpcoes: valor === '4' ? 1 : null },
    }));
    // The first two count by position; '4' is beyond the limit but comes along for its
    // `quantidadeOpcoes`. Without a limit all four are offered.
    expect(proximasDatas(datas, 2).map(({ valor }) => valor)).toEqual(['1', '2', '4']);
    expect(proximasDatas(datas, null)).toHaveLength(4);
  });
});
