/*
 * Runs formatarInformacao over a table of mask key, raw value and expected text, then checks that
 * an unknown key throws. The rows cover short and overlong input as well as complete values.
 */
import { formatarInformacao, type ChaveMascara } from './masks';

/**
 * Italy has no pattern here, so its phones must come back as they were given, country code
 * included.
 */
const PAISES = [
  { valor: '+55', label: '+55', extras: { mascara: '(99) 99999-9999' } },
  { valor: '+39', label: '+39', extras: {} },
];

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
  ['telefone', '+55 51 3333-4444', '(51) 3333-4444'],
  ['cep', '01310100999', '01310-100'],
  ['bucket', 'Minha Loja-2', 'inhaoja-2'],
  ['data', null, ''],
])('masks "%s" %s as "%s"', (chave, valor, texto) => {
  expect(formatarInformacao(chave, valor, PAISES)).toBe(texto);
});

// Every object inherits "toString", so a plain lookup in the table of masks would find a function;
// only own keys may count.
it('refuses a mask that it does not know', () => {
  expect(() => formatarInformacao('toString' as ChaveMascara, 'x', PAISES)).toThrow(
    'Formato inválido! formatarInformacao(toString, x})',
  );
});
