/*
 * 1.005 * 100 is slightly below 100.5 in binary, so it rounds to 100 and gives 1.
 */
import { round } from './utils-numeros';

it('rounds a half up, in binary', () => {
  expect([round(2.5, 0), round(-2.5, 0), round(1.005)]).toEqual([3, -2, 1]);
});
