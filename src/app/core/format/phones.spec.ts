/*
 * Checks which phones can be stored, and in what form.
 */
import { celularToSys, paisTelefone } from './phones';

// Ten digits with an 8 or 9 after the area code gain a 9; "1133334444" is no mobile and gives
// null.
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
