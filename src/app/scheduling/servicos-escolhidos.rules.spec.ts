/*
 * Checks how the list of chosen services changes and how one choice is described to the client.
 * The first table writes a service as valor/agenda, so that moves and replacements read as short
 * texts.
 */
import type { ServicoEscolhido } from './horario.model';
import { comServico, detalhesEscolha } from './servicos-escolhidos.rules';

const escolha = (texto: string): ServicoEscolhido => {
  const [valor, agenda] = texto.split('/');
  return { valor, label: valor, extras: { agenda } };
};

it.each([
  ['adds at the end', 'corte/a', 'barba/a', null, 'corte/a barba/a'],
  [
    'moves a service chosen again to the end',
    'corte/a barba/a',
    'corte/b',
    null,
    'barba/a corte/b',
  ],
  ['keeps the place of an edited one', 'corte/a barba/a', 'corte/b', 'corte/a', 'corte/b barba/a'],
  ['drops the later of two equal ones', 'corte/a barba/a', 'barba/b', 'corte/a', 'barba/b'],
])('%s', (_, atuais, novo, editado, esperados) => {
  // Services are compared by valor alone: corte/a and corte/b are the same service with different
  // agendas.
  const lista = comServico(
    atuais.split(' ').map(escolha),
    escolha(novo),
    editado ? escolha(editado) : null,
  );
  expect(lista).toEqual(esperados.split(' ').map(escolha));
});

it.each([
  [{ nomeAgenda: 'Ana', duracao: '01:30' }, 'Ana · 1 h 30 min'],
  [{ nomeAgenda: 'Ana', duracao: '01:00', duracaoCliente: '00:50' }, 'Ana · 50 min'],
  [{ nomeAgenda: 'Ana', duracao: '02:00' }, 'Ana · 2 h'],
  [{ nomeAgenda: 'Ana' }, 'Ana'],
])('describes %j', (extras, texto) => {
  // The text holds non-breaking spaces, which would not equal the plain ones typed in the table.
  expect(
    detalhesEscolha({ valor: 'corte', label: 'Corte', extras }).replaceAll('\u00a0', ' '),
  ).toBe(texto);
});
