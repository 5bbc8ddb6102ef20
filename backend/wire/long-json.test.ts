/*
 * Checks that a list written item by item parses back to the same records and that the reported
 * bytes match the joined text.
 */
import { expect, it } from 'vitest';
import { WrittenList, longJson } from './long-json';

it.each([0, 1, 2, 7])('a list of %i long records reads as it was written', async (count) => {
  // Three such records pass the 65,536 letters of one piece, so 7 of them span several; é takes
  // two bytes, so bytes and letters differ.
  const records = Array.from({ length: count }, (_, id) => ({ id, text: 'é'.repeat(30_000) }));
  const clientes = new WrittenList();
  for (const record of records) clientes.add(record);
  const { pieces, bytes } = await longJson({ total: 1, clientes });
  expect(JSON.parse(pieces.join(''))).toEqual({ total: 1, clientes: records });
  expect(Buffer.byteLength(pieces.join(''))).toBe(bytes);
});
