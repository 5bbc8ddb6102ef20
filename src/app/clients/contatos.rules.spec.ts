/*
 * Checks which contacts are offered as new clients and how a long list is cut into pages.
 */
import { celularToSys } from '../core/format/phones';
import { contatosNovos, opcoesPaginacao, paginaContatos } from './contatos.rules';

it('offers each mobile number once, unless a client has it', () => {
  const contatos = [
    { nome: 'Ana', numero: '+55 11 98888-7777' },
    { nome: 'Ana Trabalho', numero: '(11) 8888-7777' },
    { nome: 'Bia', numero: '11 97777-6666' },
    { nome: 'Padaria', numero: '(11) 3222-1111' },
    { nome: 'Taxi', numero: '190' },
  ];
  // Bia is left out because her number is in the clients' set, and Ana's comes back in the stored
  // form, not as typed.
  expect(contatosNovos(contatos, new Set(['+5511977776666']), celularToSys)).toEqual([
    { nome: 'Ana', numero: '+5511988887777' },
  ]);
  expect(contatosNovos(null, new Set(), celularToSys)).toEqual([]);
});

it('lists them in pages of fifty', () => {
  const contatos = Array.from({ length: 120 }, (_, i) => i);
  const paginas = opcoesPaginacao(contatos.length);
  expect(paginas.map(({ label }) => label)).toEqual(['Pág. 1', 'Pág. 2', 'Pág. 3']);
  // The third page starts at 2 × 50 = 100, which leaves contacts 100 to 119.
  expect(paginaContatos(contatos, paginas[2].valor)).toHaveLength(20);
  expect(opcoesPaginacao(0)).toEqual([]);
});
