/*
 * Checks how comServico puts a choice into a list: where it lands, and what becomes of an equal
 * service already there. Each row is written as text and parsed by one helper.
 */
import type { ServicoEscolhido } from '../../horario.model';
import { comServico } from './servicos-escolhidos.rules';

/**
 * 'corte/a' becomes valor and label 'corte' with agenda 'a', so a row reads as service/agenda.
 */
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
  const lista = comServico(
    atuais.split(' ').map(escolha),
    escolha(novo),
    editado ? escolha(editado) : null,
  );
  expect(lista).toEqual(esperados.split(' ').map(escolha));
});
