/*
 * Checks how an address is matched against the app's route table: the chain of routes from the
 * outermost to the screen's own, or null without a match.
 */
import { ROTAS_APP } from '../app.routes';
import { rotasDe } from './primeira-tela';

it.each([
  ['/', ['', '']],
  ['/e/k3Jd92/r/cardapio', ['e/:estabelecimento', 'r', '', 'cardapio']],
  ['/barbearia-navalha/a/agende-agora', [':estabelecimento', 'a', 'agende-agora']],
  // Its table has not been loaded yet.
  ['/cadastro/login', null],
  ['/e/k3Jd92/r/inexistente', null],
])('%s opens %j', (endereco, rotas) => {
  const achadas = rotasDe(ROTAS_APP, endereco.split('/').filter(Boolean));
  expect(achadas?.map(({ path }) => path) ?? null).toEqual(rotas);
});
