import type { Data, Documents } from '../types';
import * as read from './reading';

const service = read.record({ idServicoPai: read.id });
const placeOf = (stored: Data, id: string) => ({ id, parent: service(stored).idServicoPai });

/**
 * Adds to a list of services those that stand below them. What was set up for a service goes on for the specialisations
 * that it is given later, as from then on they are booked in its place.
 */
export function withSpecialisations(e: string, db: Documents): (services: string[]) => string[] {
  const below = new Map<string, string[]>();
  for (const { id, parent } of db.described(`/estabelecimentos/${e}/servicos`, placeOf)) {
    if (parent) below.set(parent, [...(below.get(parent) ?? []), id]);
  }
  return (services) => {
    const all = new Set(services);
    // A set also goes through what is added meanwhile, each once.
    for (const one of all) for (const id of below.get(one) ?? []) all.add(id);
    return [...all];
  };
}
