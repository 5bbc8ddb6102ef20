import type { FrequenciaAgendamento } from '../core/enums/agendamento';
import {
  AnexosRegistros,
  atualizarUrlRegistros,
  docPossuiCamposImagem,
  obterImagensRegistro,
} from './imagens-registros.rules';
import { obterProximaData, opcoesDataEntrega, type ExtrasData } from './utils-horarios.rules';

it.each<[string, string, number, string]>([
  ['2026-03-04', 'Semanal', 2, '2026-03-18'],
  ['2026-03-04', 'Quinzenal', 3, '2026-04-15'],
  // A Tuesday the 31st: the last Tuesday of April, not one in May.
  ['2026-03-31', 'Mensal', 1, '2026-04-28'],
  ['2026-07-01', 'Mensal', 1, '2026-08-05'],
  ['2026-03-04', 'Anual', 1, ''],
])('%s, %s × %i is %s', (data, frequencia, quantidade, proxima) => {
  expect(obterProximaData(data, frequencia as FrequenciaAgendamento, quantidade)).toBe(proxima);
});

describe('dates for an order', () => {
  const data = (valor: string, extras: Partial<ExtrasData> = {}) => ({
    valor,
    label: valor,
    extras: { inicio: '10:00', termino: '22:00', ...extras },
  });
  const horas = (...valores: string[]) => valores.map((valor) => ({ valor, label: valor }));
  const [quinta, sexta, sabado, domingo] = ['10', '11', '12', '13'].map((d) => `2026-12-${d}`);
  const agora = new Date(2026, 11, 10, 20, 0);
  const massas = (horasAntecedencia: number) => ({
    valor: 'massas',
    label: '',
    extras: { horasAntecedencia },
  });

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
    const [{ extras }] = opcoesDataEntrega(agora, [manha, tarde], null, null, null);
    expect(extras).toMatchObject({ inicio: '08:00', termino: '22:00' });
    expect(extras!.horarios!.map(({ valor }) => valor)).toEqual(['08:00', '14:00']);
  });
});

it('knows the field that gets the address of a stored file', () => {
  const url = 'https://arquivos/1';
  const casos: [string, string, object, object | null][] = [
    ['Agenda', '/estabelecimentos/e/agenda/a', { foto: { id: '1' } }, { 'foto.url': url }],
    ['Estabelecimento', '/estabelecimentos/e', { logomarca: { id: '2' } }, null],
    [
      'CardapioItem',
      '/estabelecimentos/e/restaurante/cardapio/itens/i',
      { foto: { id: '2' }, imagens: { a: { id: '1' } } },
      { 'imagens.a.url': url },
    ],
    [
      'Sobre',
      '/estabelecimentos/e/sobre/principal',
      { conteudo: { b: { tipo: 'imagem', imagem: { id: '1' } }, c: { tipo: 'texto' } } },
      { 'conteudo.b.imagem.url': url },
    ],
    [
      'Agendamentos',
      '/estabelecimentos/e/agendamentos/a',
      { pgto: { comprovante: { arquivo: { id: '9' } } } },
      { 'pgto.comprovante.arquivo.url': url },
    ],
    ['Agendamentos', '/estabelecimentos/e/agendamentos/a', { pgto: null }, null],
  ];
  for (const [tipo, doc, registro, campos] of casos) {
    expect(docPossuiCamposImagem(doc)).toBe(tipo);
    expect(atualizarUrlRegistros({ doc, id: '1', url }, { ...registro })).toEqual(campos);
  }
  expect(docPossuiCamposImagem('/estabelecimentos/e/outros/a')).toBeNull();
  const recibo = '/estabelecimentos/e/config/reciboPagamentoClientes';
  expect(obterImagensRegistro(recibo, { icone: { id: '1' } })).toEqual([]);
  const regra = '/notificacoes/info/configuracoes/r';
  expect(AnexosRegistros.obterAnexosRegistro(regra, { anexo: { id: '1' } })).toHaveLength(1);
});
