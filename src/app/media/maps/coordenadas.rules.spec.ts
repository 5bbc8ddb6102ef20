/*
 * Checks which typed texts are read as a position and which are refused.
 */
import { lerCoordenadas } from './coordenadas.rules';

it.each([
  ['-29.3788, -50.8739', -29.3788, -50.8739],
  ['-29,3788,-50,8739', -29.3788, -50.8739],
  [' 2,5; -60 ', 2.5, -60],
  ['-29.3788 -50.8739', -29.3788, -50.8739],
  ['-29,3788'],
  ['29.3788 S, 50.8739 O'],
  ['-291, -50'],
  ['-29.3788, -50.8739, 12'],
  ['Gramado'],
  [''],
])('reads the position "%s"', (texto, latitude?: number, longitude?: number) => {
  // A row without numbers leaves latitude undefined and so expects null.
  const esperada = latitude === undefined ? null : { latitude, longitude };
  expect(lerCoordenadas(texto)).toEqual(esperada);
});
