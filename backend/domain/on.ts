import type { Trigger } from '../types';

/**
 * A trigger, called once a commit with all that changed in the collections:
 *
 *     on('/estabelecimentos/{e}/clientes', ({ e }, changes, db) => [...])
 */
export const on = (collections: string | string[], derive: Trigger['derive']): Trigger => ({
  collections: [collections].flat(),
  derive,
});
