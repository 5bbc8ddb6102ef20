/*
 * Checks the pure functions that decide what goes into a clinical record when several people or
 * bookings are involved. The two merging rules compare what the form holds, what it began with
 * (`lido`) and what is stored now (`guardado`); a difference between the last two counts as
 * somebody else's work. Records and times are passed in as plain values, so no backend or clock is
 * needed.
 */
import { expect, it } from 'vitest';
import {
  apagariaTexto,
  comModelo,
  comOutrasFotos,
  comOutroTexto,
  foiRealizado,
  perguntaGrupo,
  prontuariosDoGrupo,
} from './prontuario.rules';

it('puts the text of a template below what is written', () => {
  expect(comModelo(null, 'Queixa:')).toBe('Queixa:');
  expect(comModelo(comModelo('Dor no ombro', 'Queixa:'), 'Conduta:')).toBe(
    'Dor no ombro\nQueixa:\nConduta:',
  );
});

it('keeps the pictures that two people add to one record', () => {
  const [a, b] = ['a', 'b'].map((id) => ({ id, doc: 'd', caminho: id }));
  const nova = { mimeType: 'image/jpeg', base64: 'x' };
  // Stored pictures are an object by key. Here `lido` becomes { 0: a } and `guardado` { 0: a, 1: b
  // }, so b was added since the form was opened.
  const [lido, guardado] = [[a], [a, b]].map((imagens) => ({
    id: 'p',
    imagens: Object.fromEntries(imagens.entries()),
  }));
  expect(comOutrasFotos([a, nova], lido, guardado)).toEqual([a, nova, b]);
  // Without a record to begin with, both a and b count as added by others.
  expect(comOutrasFotos(null, null, guardado)).toEqual([a, b]);
  expect(comOutrasFotos([a, nova], lido, null)).toEqual([a, nova]);
  // The new one is stored already as "b", its answer got lost.
  expect(comOutrasFotos([a, nova], lido, guardado, ['b'])).toEqual([a, nova]);
});

it('keeps the text that somebody else has written where only pictures were added', () => {
  const [lido, guardado] = ['Dor', 'Dor no ombro'].map((descricao) => ({ id: 'p', descricao }));
  expect(comOutroTexto('Dor', lido, guardado)).toBe('Dor no ombro');
  expect(comOutroTexto(null, null, guardado)).toBe('Dor no ombro');
  // An emptied text differs from the "Dor" it began with, so it is the form's own change and wins.
  expect(comOutroTexto('', lido, guardado)).toBe('');
  expect(comOutroTexto('Dor', lido, null)).toBe('Dor');
});

it('writes the same for each client of a group', () => {
  const prontuario = { id: 'a', cliente: 'ana', descricao: 'Aula 3', usuario: 'marina' };
  // The copy takes its client from the other booking's `usuario`, while the record's own
  // `usuario`, "marina", stays.
  expect(prontuariosDoGrupo(prontuario, [{ id: 'b', usuario: 'julia' }])).toEqual([
    prontuario,
    { ...prontuario, id: 'b', cliente: 'julia' },
  ]);
});

it('asks before other records of the group are lost', () => {
  const [novo, comRegistro] = [{}, { prontuarioAtendimento: true }];
  const prontuario = { id: 'a', descricao: 'Aula 3' };
  expect(perguntaGrupo(prontuario, [])).toBeNull();
  expect(perguntaGrupo(prontuario, [novo])).toBeNull();
  expect(perguntaGrupo(prontuario, [novo, comRegistro])).toContain('serão substituídos');
  // Neither text nor pictures makes the record empty; the count is the one other booking plus its
  // own, so 2.
  expect(perguntaGrupo({ id: 'a' }, [novo])).toContain('excluir os prontuários dos 2 horários');
});

// The start itself counts as begun: 10:00 is done at 10:00, 10:01 is not.
it.each([
  ['Confirmado', '10:00', true],
  ['Confirmado', '10:01', false],
  ['Confirmado', null, false],
  ['Cancelado', '09:00', false],
] as const)('%s at %s, looked at 10:00: done is %s', (situacao, inicio, realizado) => {
  const as = (hora: string) => new Date(`2027-01-04T${hora}:00Z`);
  expect(foiRealizado(situacao, inicio && as(inicio), as('10:00'))).toBe(realizado);
});

it.each([
  ['nothing was stored', null, null, false],
  ['nobody else wrote', 'Antes', 'Antes', false],
  ['somebody else wrote', 'Alergia', null, true],
  ['somebody else corrected it', 'Alergia a iodo', 'Alergia', true],
  ['the own save was answered late', 'Meu texto', null, false],
])('asks before it erases a text when %s', (_, guardado, lido, esperado) => {
  expect(apagariaTexto(guardado, lido, 'Meu texto')).toBe(esperado);
});
