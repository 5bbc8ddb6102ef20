/*
 * Checks which addresses linkAceito lets open the app from outside.
 */
import { linkAceito } from './deep-links.rules';

// The patterns cover the whole address, so one more part, a closing slash or an encoded letter is
// enough to be turned down.
it.each([
  ['/barbearia-navalha', true],
  ['/e/k3Jd92', true],
  ['/cadastro', true],
  ['/termos-uso', true],
  ['/e/k3Jd92/a', true],
  ['/e/k3Jd92/a/agende-agora', true],
  ['/e/k3Jd92/a/meus-horarios', true],
  ['/e/k3Jd92/r/cardapio', true],
  // Pages that need their way into them.
  ['/e/k3Jd92/a/agenda', false],
  ['/e/k3Jd92/a/agende-agora/x', false],
  ['/e/k3Jd92/r', false],
  ['/e/k3Jd92/r/gestao', false],
  ['/cadastro/sair', false],
  ['/admin/e', false],
  ['/barbearia/', false],
  ['/caf%C3%A9', false],
  ['//exemplo.com', false],
])('%s is accepted from outside: %s', (caminho, aceito) => {
  expect(linkAceito(caminho)).toBe(aceito);
});
