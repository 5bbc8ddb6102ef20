/*
 * Resolves a caller's kind and id to the path and data of a stored finance record, and throws
 * ErroNegocio when the kind is unknown or nothing is stored there.
 */
import type { TipoRegistro } from '../../../src/app/finance/registro-financeiro.model';
import { COLECOES_REGISTROS } from '../../../src/app/finance/registro-financeiro.rules';
import type { Data, Documents } from '../../types';
import { documentId, ErroNegocio } from '../call';
import { collectionOf } from './records';

/** The booking, entry or order that a caller names. */
export function storedRecord(e: string, tipo: unknown, given: unknown, db: Documents) {
  const kind = tipo as TipoRegistro;
  const id = documentId(given);
  // Object.hasOwn keeps inherited names such as toString from passing as a kind.
  const known = typeof tipo === 'string' && Object.hasOwn(COLECOES_REGISTROS, tipo);
  const path = known ? `${collectionOf(e, kind)}/${id}` : null;
  const stored = path && db.get<Data>(path);
  if (!stored) throw new ErroNegocio('Este registro não existe mais!');
  return { kind, id, path, stored };
}
