/*
 * Derives one document of selectable options for each of three kinds of place. The trigger hands
 * over only the establishment and the kind, and the whole `todas` collection is then read again,
 * so the result does not depend on which record changed.
 */
import { formatarValor } from '../../../src/app/core/format/numbers';
import { compararPor } from '../../../src/app/core/utils/comparar';
import type { Documents, Write } from '../../types';
import { on } from '../on';
import * as read from '../reading';

/** Where an order can be brought or fetched. */
export const triggers = ['mesas', 'locaisRetirada', 'teleEntregas'].map((kind) =>
  on(`/estabelecimentos/{e}/restaurante/${kind}/todas`, ({ e }, _, db) => [places(e, kind, db)]),
);

const place = read.record({
  nome: read.text,
  ordem: read.number(),
  ativa: read.flag,
  ativo: read.flag,
  valor: read.number(),
  gratis: read.anything,
  publica: read.flag,
});

function places(e: string, kind: string, db: Documents): Write {
  const path = `/estabelecimentos/${e}/restaurante/${kind}`;
  // `ativo` counts only where `ativa` is null or undefined: `ativa` false with `ativo` true drops
  // the place. A `valor` of 0 leaves `strValor` empty, not a zero price.
  const opcoes = read
    .all(db, `${path}/todas`, place)
    .filter(({ ativa, ativo }) => ativa ?? ativo)
    .sort(compararPor('ordem', 'nome'))
    .map(({ id, nome, valor, gratis, publica }) => ({
      valor: id,
      label: nome,
      ...(kind === 'teleEntregas' && {
        extras: {
          valor,
          strValor: valor ? `R$ ${formatarValor(valor, 'valor')}` : '',
          gratis,
          publica,
        },
      }),
    }));
  // The list is stored as JSON text, so readers must parse `opcoes`; with no active place it is
  // `[]`.
  return { set: path, value: { opcoes: JSON.stringify(opcoes) } };
}
