import type { Endereco, EnderecoCompleto } from '../../core/location/endereco.model';

/** Whether an address typed part by part has the parts that it needs. */
export const temPartesObrigatorias = (
  partes: Partial<EnderecoCompleto> | null | undefined,
): partes is EnderecoCompleto => !!(partes?.rua && partes.numero && partes.bairro);

/** The parts in one line, as on an envelope. */
export const juntarPartes = (partes: EnderecoCompleto): string =>
  [partes.rua, partes.numero, partes.complemento, partes.bairro, partes.cidade]
    .filter(Boolean)
    .join(', ');

/** The address as it is stored: null without a text or a point, and no empty texts. */
export function montarEndereco(digitado: Endereco): Endereco | null {
  const completo = temPartesObrigatorias(digitado.completo) ? digitado.completo : null;
  const endereco = completo ? juntarPartes(completo) : digitado.endereco?.trim() || null;
  const { localizacao } = digitado;
  if (!endereco && !localizacao) return null;
  return {
    localizacao,
    endereco,
    pontoReferencia: digitado.pontoReferencia?.trim() || null,
    completo,
  };
}
