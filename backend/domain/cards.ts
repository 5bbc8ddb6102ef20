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
      const profile = callerProfile(call);
      const card = { id: call.db.newId(), ...maskedCard(call.body['cartao']) };
      await call.db.commit([{ set: `/usuarios/${profile}/cartoes/${card.id}`, value: card }]);
      return card;
    },
  },
];

const expiryError = Validadores.validadeCartao({ obterHorarioAtual: () => new Date() });

function maskedCard(given: unknown): Data {
  const { numero, titular, validade } = (given ?? {}) as Data;
  const texts = [numero, titular, validade];
  const valid =
    texts.every((value) => typeof value === 'string' && value.trim()) &&
    !Validadores.cartao({ value: numero }) &&
    !Validadores.titularCartao({ value: titular }) &&
    !expiryError({ value: validade });
  if (!valid) throw new ErroNegocio('Os dados do cartão estão incompletos ou incorretos!');
  return {
    numero: `**** **** **** ${String(numero).trim().slice(-4)}`,
    titular,
    validade,
    bandeira: bandeiraDoCartao(String(numero)),
  };
}
