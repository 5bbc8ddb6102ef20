import type { Cliente } from '../../clients/cliente.model';
import { TipoDoc } from '../../core/enums/estabelecimento';
import type { DocumentoNota } from '../../restaurant/nfce.model';

/** To whom an invoice for this client is made out; null without a CPF and a CNPJ. */
export function documentoCliente(
  cliente: Pick<Cliente, 'nome' | 'cpf' | 'cnpj'> | null | undefined,
): DocumentoNota | null {
  const { nome = null, cpf, cnpj } = cliente ?? {};
  if (cpf) return { tipo: TipoDoc.CPF, numero: cpf, nome };
  if (cnpj) return { tipo: TipoDoc.CNPJ, numero: cnpj, nome };
  return null;
}
