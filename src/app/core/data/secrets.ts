import { ehRegistro } from '../utils/copiar';

const CAMPO_SECRETO = /^((id|access)?token|cvv|securityCode|cardNumber|captcha)/i;

/**
 * A copy for the log, without what nobody may read there. Timestamps and the marks that the database replaces are
 * taken over as they are.
 */
export function semSegredos<T>(valor: T): T {
  if (Array.isArray(valor)) {
    return valor.map(semSegredos) as T;
  }
  if (!ehRegistro(valor)) {
    return valor;
  }
  return Object.fromEntries(
    Object.entries(valor)
      .filter(([campo]) => !CAMPO_SECRETO.test(campo))
      .map(([campo, conteudo]) => [
        campo,
        campo === 'cartao' && ehRegistro(conteudo)
          ? semSegredos({ ...conteudo, numero: undefined })
          : semSegredos(conteudo),
      ]),
  ) as T;
}

/** The parameters of a server function, as the log may hold them. */
export function parametrosSemSegredos(funcao: string, params: unknown): unknown {
  const copia = semSegredos(params);
  return funcao === 'validarCodigoSmsVerificacao' && ehRegistro(copia)
    ? { ...copia, codigo: undefined }
    : copia;
}

/** Addresses of the REST API carry the identity token as a segment. */
export const semToken = (texto: string): string =>
  texto.replace(/eyJ[\w-]+\.[\w-]+(\.[\w-]*)?/g, '(token)');
