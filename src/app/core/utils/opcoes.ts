import { copiar, ehRegistro } from './copiar';
import type { Opcao } from './opcao.model';

export function isNull(valor: unknown): valor is '' | null | undefined {
  return valor === '' || valor === null || valor === undefined;
}

export function isOp(valor: unknown): valor is Opcao {
  return ehRegistro(valor) && Object.hasOwn(valor, 'label') && Object.hasOwn(valor, 'valor');
}

/** The plain value to store for what a choice control holds: an option, a list of them, or a value already plain. */
export function converterOptionValor(valor: unknown): unknown {
  if (Array.isArray(valor)) {
    return valor.length ? valor.map((item) => (isOp(item) ? item.valor : item)) : null;
  }
  if (isOp(valor)) {
    return valor.valor;
  }
  return isNull(valor) ? null : valor;
}

/**
 * A copy of the record with plain values at the given paths ("pgto.formaPagamento"). A path that does not exist is
 * created, holding null. The caller names the type of the stored record.
 */
export function converterOptionsParaValor<R = Record<string, unknown>>(
  registro: object | null | undefined,
  caminhos: string[],
): R {
  const copia = copiar(registro ?? {}) as Record<string, unknown>;
  for (const caminho of caminhos) {
    const campos = caminho.split('.');
    const ultimo = campos.pop()!;
    let alvo = copia;
    for (const campo of campos) {
      if (typeof alvo[campo] !== 'object' || alvo[campo] === null) {
        alvo[campo] = {};
      }
      alvo = alvo[campo] as Record<string, unknown>;
    }
    alvo[ultimo] = converterOptionValor(alvo[ultimo]);
  }
  return copia as R;
}

/** The options and all their descendants in one list; siblings stand together, before their children. */
export function obterTodasOpcoes<V, E extends object>(
  opcoes: Opcao<V, E>[] | null | undefined,
): Opcao<V, E>[] {
  return [...(opcoes ?? []), ...(opcoes ?? []).flatMap(({ filhos }) => obterTodasOpcoes(filhos))];
}

/** The extras to show below an option's label, one a line. */
export function obterLabelExtra(opcao: Opcao | null | undefined, nomes: string[]): string {
  return nomes
    .map((nome) => opcao?.extras?.[nome])
    .filter(Boolean)
    .join('\n');
}
