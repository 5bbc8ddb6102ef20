/*
 * Checks that client options spread over several documents come back as one list, and that a plain
 * professional gets them without phone numbers.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { ClientesService } from './clientes.service';
import type { OpcaoCliente } from './cliente.model';

const OPCOES = '/estabelecimentos/e/opcoes';
/**
 * Each document holds its options as one JSON text, so they are seeded in that form.
 */
const opcoes = (...nomes: string[]) =>
  JSON.stringify(
    nomes.map((nome) => ({
      valor: nome,
      label: nome,
      extras: { strTelefone: '(11) 9', nomePets: 'Rex' },
    })),
  );

it('joins the client options of all documents, with phones only for who may see them', async () => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await semear(ambiente, {
    [`${OPCOES}/clientes`]: { particoes: 3, opcoes: opcoes('Ana') },
    [`${OPCOES}/clientes-1`]: { opcoes: opcoes('Bia', 'Caio') },
    [`${OPCOES}/clientes-2`]: { opcoes: opcoes('Davi') },
  });
  await entrar({ estabelecimentos: { e: { profissional: true } } });
  let lista: OpcaoCliente[] = [];
  TestBed.inject(ClientesService)
    .obterOpcoesCliente()
    .subscribe((atual) => (lista = atual));
  // Waits for all four names in the order of the documents, for longer than the one second that
  // `waitFor` grants by default.
  await vi.waitFor(
    () => expect(lista.map(({ valor }) => valor)).toEqual(['Ana', 'Bia', 'Caio', 'Davi']),
    5_000,
  );
  // `strTelefone` was seeded for Ana too, but `profissional` alone does not show it.
  expect(lista[0].extras).toEqual({ nomePets: 'Rex' });
});
