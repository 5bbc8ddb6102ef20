import type { ConfigImpressao } from '../../../src/app/restaurant/impressao-pedido.model';
import type { Documents } from '../../types';
import { Content, type Route } from '../../wire/rest';
import { ErroNegocio } from '../call';

/** What a print agent reads. It has no sign-in, so nothing else leaves with it. */
const FIELDS: (keyof ConfigImpressao)[] = [
  'padraoImpressao',
  'impressoraPrincipal',
  'imprimeTelefone',
  'imprimeCategoria',
  'cabecalho',
  'rodape',
  'impressora',
  'tamanhoFonte',
  'strLinha',
  'situacaoPedidosImpressao',
  'impressoras',
];

/** The file that sets up the agent on an establishment's machine, for one area or for all. */
export const routes: Route[] = [
  '/pedidos/config/impressao/:e/',
  '/pedidos/config/impressao/:e/:area',
].map((path) => ({
  method: 'GET',
  path,
  open: true,
  answer: ({ path: { e, area }, db }) =>
    new Content(
      'application/json',
      JSON.stringify(printConfig(e, area, db), null, 2),
      'config.json',
    ),
}));

function printConfig(e: string, area: string | undefined, db: Documents) {
  const restaurant = `/estabelecimentos/${e}/restaurante`;
  const stored = db.get(`${restaurant}/configImpressao`);
  if (!stored || (area && !db.get(`${restaurant}/areas/todas/${area}`))) {
    throw new ErroNegocio('Nenhuma configuração de impressão foi encontrada!');
  }
  const config = Object.fromEntries(FIELDS.map((field) => [field, stored[field] ?? null]));
  return { ...config, estabelecimento: e, ...(area && { area }) };
}
