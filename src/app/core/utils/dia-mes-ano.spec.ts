/*
 * Takes birthdays from the stored form to the form's three fields and back, with and without a
 * year, then checks that incomplete input gives null.
 */
import { juntarDiaMesAno, separarDiaMesAno } from './dia-mes-ano';

it.each([
  [
    { diaMesAniversario: '05/11', anoNascimento: '1980' },
    { dia: '05', mes: '11', ano: '1980' },
  ],
  [
    { diaMesAniversario: '05/11', anoNascimento: null },
    { dia: '05', mes: '11', ano: null },
  ],
])('a birthday goes to the form and back: %o', (registro, campos) => {
  expect(juntarDiaMesAno(registro)).toEqual(campos);
  expect(separarDiaMesAno(campos)).toEqual(registro);
});

// "05/" splits into "05" and an empty month, which counts as missing. On the way back, the year
// survives without a day.
it('half a day is no day', () => {
  expect(juntarDiaMesAno({ diaMesAniversario: '05/' })).toBeNull();
  expect(juntarDiaMesAno(null)).toBeNull();
  expect(separarDiaMesAno({ dia: '05', ano: '1980' })).toEqual({
    diaMesAniversario: null,
    anoNascimento: '1980',
  });
});
