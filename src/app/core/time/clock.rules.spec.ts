import { diferencaHorario } from './clock.rules';

it.each([
  // The server took its time in the middle of the way: the true difference comes out.
  ['device a minute behind, 100 ms each way', 0, 200, 60_100, 60_100, 60_000],
  ['device a minute ahead, 100 ms each way', 60_000, 60_200, 100, -59_900, -60_000],
  ['a server that tells no difference', 0, 200, 10_200, 0, 10_200],
  ['clocks that agree, answered at once', 5_000, 5_000, 5_000, 0, 0],
])('measures the clock: %s', (_caso, enviado, recebido, time, diff, esperado) => {
  expect(diferencaHorario({ enviado, recebido, time, diff })).toBe(esperado);
});
