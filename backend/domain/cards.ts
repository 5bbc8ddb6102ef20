/*
 * Saves a card below the caller's profile. The card is checked and masked before the store is
 * searched or written, so what is compared, stored and answered is the same masked record.
 */
import { isDeepStrictEqual } from 'node:util';
import { bandeiraDoCartao } from '../../src/app/finance/cartoes.rules';
import { Validadores } from '../../src/app/forms/validadores';
import type { Route } from '../wire/rest';
import type { Data } from '../types';
import { ErroNegocio } from './call';
import { callerProfile } from './rights';

/** Cards that a person keeps for paying. The whole number stays with whoever sent it. */
export const routes: Route[] = [
  {
    method: 'POST',
    path: '/cadastro/cartao',
    async answer(call) {
      const { db } = call;
      const cards = `/usuarios/${callerProfile(call)}/cartoes`;
      const card = maskedCard(call.body['cartao']);
      // Sent again after a lost answer, it is the same card.
      const known = db.entries(cards).find(([id, one]) => isDeepStrictEqual(one, { id, ...card }));
      // With the old id the commit sets the same path to the same value; a new id would add a
      // second record.
      const id = known?.[0] ?? db.newId();
      await db.commit([{ set: `${cards}/${id}`, value: { id, ...card } }]);
      return { id, ...card };
    },
  },
];

const expiryError = Validadores.validadeCartao({ obterHorarioAtual: () => new Date() });

function maskedCard(given: unknown): Data {
  const { numero, titular, validade } = (given ?? {}) as Data;
  const texts = [numero, titular, validade];
  // The text check stands first, so a number, an object or a blank ends the chain before a
  // validator sees it.
  const valid =
    texts.every((value) => typeof value === 'string' && value.trim()) &&
    !Validadores.cartao({ value: numero }) &&
    !Validadores.titularCartao({ value: titular }) &&
    !expiryError({ value: validade });
  if (!valid) throw new ErroNegocio('Os dados do cartão estão incompletos ou incorretos!');
  // Trimmed first, so that "4111 1111 1111 1111 " still ends in 1111.
  return {
    numero: `**** **** **** ${String(numero).trim().slice(-4)}`,
    titular,
    validade,
    bandeira: bandeiraDoCartao(String(numero)),
  };
}
