import { ehRegistro } from './copiar';

const SEGREDOS = /^(id|access)?token|^cvv$|^securityCode$|^cardNumber$|^captcha$/i;

/** A copy for logs, at any depth without tokens and card data. Timestamps and markers of the database stay whole. */
export function semSegredos<T>(valor: T): T {
  if (Array.isArray(valor)) {
    return valor.map(semSegredos) as T;
  }
  if (ehRegistro(valor)) {
    return Object.fromEntries(
      Object.entries(valor)
        .filter(([campo]) => !SEGREDOS.test(campo))
        .map(([campo, conteudo]) => [campo, semSegredos(conteudo)]),
    ) as T;
  }
  return valor;
}
