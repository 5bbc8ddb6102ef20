/*
 * Checks how a typed address becomes the stored one, and when the validator asks for its text.
 * Complete parts write the text anew, incomplete ones are dropped in favour of the typed text, and
 * without a text or a point there is no address.
 */
import { montarEndereco } from './endereco.rules';
import { ValidadoresGeo } from './validadores-geo';

const PONTO = { latitude: 1, longitude: 2 };
/**
 * The number "0" is a text that is not empty, so it counts as given.
 */
const PARTES = { rua: 'Rua A', numero: '0', complemento: null, bairro: 'Centro', cidade: '' };
const VAZIO = { endereco: null, localizacao: null, pontoReferencia: null, completo: null };

it.each([
  ['a reference alone', { ...VAZIO, pontoReferencia: 'Praça' }, null],
  ['blanks', { ...VAZIO, endereco: ' ', pontoReferencia: '' }, null],
  ['a point alone', { ...VAZIO, localizacao: PONTO }, { ...VAZIO, localizacao: PONTO }],
  [
    'parts, which write the text',
    { ...VAZIO, endereco: 'antigo', completo: PARTES },
    { ...VAZIO, endereco: 'Rua A, 0, Centro', completo: PARTES },
  ],
  [
    'parts without a street',
    { ...VAZIO, endereco: 'Rua B, 1', completo: { ...PARTES, rua: '' } },
    { ...VAZIO, endereco: 'Rua B, 1' },
  ],
])('makes an address of %s', (_, digitado, esperado) => {
  expect(montarEndereco(digitado)).toEqual(esperado);
});

it('wants a text in an address that is given', () => {
  const erro = (value: unknown) => ValidadoresGeo.enderecoObrigatorio({ value });
  expect(erro(null)).toBeNull();
  expect(erro({ ...VAZIO, endereco: 'Rua A' })).toBeNull();
  // A point alone is enough for montarEndereco to keep an address, but not for this validator.
  for (const endereco of [null, '  ']) {
    expect(erro({ ...VAZIO, endereco, localizacao: PONTO })?.['customizado'].mensagem).toBe(
      'Informe o seu endereço completo: Rua, Número e Bairro!',
    );
  }
});
