/*
 * Runs the plain functions for numbers, masks, phones, letter case, times and export cells, mostly
 * as tables of input and expected result. They are called directly, without the Angular service,
 * so masks get their countries from `PAISES`. The cases for times and export cells also stand in
 * the specs of `durations` and `csv`, so a changed rule there has to be changed in both places.
 */
import { formatarRetornoCsv } from './csv';
import { calcularDuracao, quebrarHorarios, somarDuracao } from './durations';
import { formatarInformacao, type ChaveMascara } from './masks';
import { formatarValor, formatarValorSys } from './numbers';
import { celularToSys, paisTelefone } from './phones';
import { capitalizar, capitalizarPalavras } from './texts';

/**
 * +39 has no pattern on purpose: the mask table expects such a phone to come back as it was given.
 */
const PAISES = [
  { valor: '+55', label: '+55', extras: { mascara: '(99) 99999-9999' } },
  { valor: '+39', label: '+39', extras: {} },
];

// A number counts as its value, but a text counts as typed digits that fill the decimals from the
// right: '1234' gives 12,34. What rounds to zero loses its minus.
it.each([
  [1234.5, 'valor', '1.234,50'],
  [-0.5, 'valor', '-0,50'],
  [-0.001, 'valor', '0,00'],
  [0, 'valor', '0,00'],
  [1.5, 'peso', '1,500'],
  [1234567, 'inteiro', '1.234.567'],
  [12345, 'inteiro-sf', '12345'],
  ['1', 'valor', '0,01'],
  ['1234', 'valor', '12,34'],
  ['-3', 'valor', '-0,03'],
  [null, 'valor', ''],
  ['', 'valor', ''],
  [NaN, 'valor', ''],
])('formatarValor(%s, "%s") gives "%s"', (valor, tipo, texto) => {
  expect(formatarValor(valor, tipo)).toBe(texto);
});

// Empty input gives null but unreadable text gives NaN, so a caller has to tell the two apart.
// `toBe` treats NaN as equal to itself.
it.each([
  ['1.234,50', 1234.5],
  ['-0,50', -0.5],
  [7.25, 7.25],
  ['', null],
  [null, null],
  ['abc', NaN],
])('formatarValorSys(%s) gives %s', (texto, valor) => {
  expect(formatarValorSys(texto)).toBe(valor);
});

// Masks work on characters, not on values: 1234.5 has the digits 12345 and shows as 123,45, where
// `formatarValor` gives 1.234,50. A separator appears only once a character follows it, so '123'
// stays bare as a cpf.
it.each<[ChaveMascara, unknown, string]>([
  ['placa', 'abc1d23', 'ABC-1D23'],
  ['placa', 'ab1', 'AB'],
  ['pedido', '12345678', '123456-78'],
  ['comanda', '7', '07'],
  ['valor', 1234.5, '123,45'],
  ['percentual', '125', '12,5'],
  ['dinheiro', '123450', 'R$ 1.234,50'],
  ['cpf', '1234', '123.4'],
  ['cpf', '123', '123'],
  ['cnpjcpf', '12345678901', '123.456.789/01'],
  ['cnpjcpf', '12345678000199', '12.345.678/0001-99'],
  ['cnpjcpf', '12abc34501de35', '12.ABC.345/01DE-35'],
  ['celular', '+5511987654321', '(11) 98765-4321'],
  ['celular', '11987654321', '(11) 98765-4321'],
  ['celular', '+393331234567', '+393331234567'],
  ['cardHolder', 'José da Silva-2', 'JOS DA SILVA2'],
  ['telefone', '011987654321', '(11) 98765-4321'],
  ['telefone', '1133334444', '(11) 3333-4444'],
  ['cep', '01310100999', '01310-100'],
  ['bucket', 'Minha Loja-2', 'inhaoja-2'],
  ['data', null, ''],
])('masks "%s" %s as "%s"', (chave, valor, texto) => {
  expect(formatarInformacao(chave, valor, PAISES)).toBe(texto);
});

it('refuses a mask that it does not know', () => {
  // Plain objects inherit `toString`, so a bare lookup by key would find something; the cast gets
  // the key past the type check.
  expect(() => formatarInformacao('toString' as ChaveMascara, 'x', PAISES)).toThrow(
    'Formato inválido! formatarInformacao(toString, x})',
  );
});

// Without a prefix the phone counts as +55. Ten digits gain a 9 after the first two in
// '1188765432', while '1133334444' gives null.
it.each([
  ['(11) 98765-4321', '+5511987654321'],
  ['1188765432', '+5511988765432'],
  ['+5511987654321', '+5511987654321'],
  ['1133334444', null],
  ['+1 555 123', null],
  ['+39 3331234567', '+393331234567'],
  ['+39 333', null],
  ['+598 99 123 456', '+59899123456'],
  ['+598', null],
  ['', null],
])('stores the phone "%s" as %s', (telefone, esperado) => {
  expect(celularToSys(telefone)).toBe(esperado);
});

it('knows the country of a phone', () => {
  expect([paisTelefone('+59899'), paisTelefone('+1'), paisTelefone('11')]).toEqual([
    '+598',
    null,
    null,
  ]);
});

it('capitalizes sentences and words', () => {
  expect(capitalizar(' éRICA souza ')).toBe('Érica souza');
  expect(capitalizarPalavras('SEGUNDA-FEIRA, 05 DE MARÇO')).toBe('Segunda-Feira, 05 de Março');
  expect(capitalizarPalavras(undefined)).toBeUndefined();
});

it('adds and subtracts times on a clock of 24 hours', () => {
  expect(somarDuracao('23:30', '01:00')).toBe('00:30');
  expect(somarDuracao(new Date(2024, 0, 1, 9, 15), '00:50')).toBe('10:05');
  // 60 minus 1320 is -1260; adding a day of 1440 leaves 180 minutes.
  expect(calcularDuracao('22:00', '01:00')).toBe('03:00');
});

// Including the end moves the limit by one minute: 540 is below 541, so 09:00 is listed. Equal
// start and end give nothing either way.
it.each([
  ['08:00', '09:00', '00:30', false, ['08:00', '08:30']],
  ['08:00', '09:00', '00:30', true, ['08:00', '08:30', '09:00']],
  ['08:00', '09:00', '00:45', false, ['08:00', '08:45']],
  ['22:00', '23:59', '01:00', false, ['22:00', '23:00']],
  ['23:00', '24:00', '00:30', true, ['23:00', '23:30']],
  ['08:00', '09:00', '00:00', false, ['08:00']],
  ['09:00', '09:00', '00:30', true, []],
])('splits %s to %s every %s (end included: %s)', (inicio, fim, passo, incluir, horarios) => {
  expect(quebrarHorarios(inicio, fim, passo, incluir)).toEqual(horarios);
});

// The type of the raw value decides, not the formatted text: -3 keeps its minus without an
// apostrophe, while a text is checked after its formatter has run.
it.each([
  [1234567.89, (p: { value: number }) => formatarValor(p.value, 'valor'), '1234567,89'],
  [-3, () => 'R$ -3,00', '-3,00'],
  [1234.5, undefined, 1234.5],
  ['=HYPERLINK("http://x")', undefined, '\'=HYPERLINK("http://x")'],
  ['x', () => '@SUM(A1)', "'@SUM(A1)"],
  ['a-b', undefined, 'a-b'],
])('exports the cell %s', (value, valueFormatter, esperado) => {
  const column = { getColDef: () => ({ valueFormatter }) };
  expect(formatarRetornoCsv({ value, column })).toBe(esperado);
});
