/** One step for each argument; the result stands where the arguments end. */
class No {
  private readonly proximos = new Map<unknown, No>();
  resultado?: { valor: unknown };

  proximo(arg: unknown): No {
    const no = this.proximos.get(arg) ?? new No();
    this.proximos.set(arg, no);
    return no;
  }
}

/**
 * Makes a method give the same result for the same arguments, without running again: callers of a query share one
 * stream. Texts and numbers are compared by value, objects and lists only by being the very same one.
 *
 * The results live as long as the instance.
 */
export function Memoizar(): MethodDecorator {
  return (_classe, _nome, descritor: PropertyDescriptor) => {
    const metodo = descritor.value as (...args: unknown[]) => unknown;
    const resultados = new WeakMap<object, No>();

    descritor.value = function (this: object, ...args: unknown[]): unknown {
      const raiz = resultados.get(this) ?? new No();
      resultados.set(this, raiz);
      const no = args.reduce<No>((atual, arg) => atual.proximo(arg), raiz);
      no.resultado ??= { valor: metodo.apply(this, args) };
      return no.resultado.valor;
    };
  };
}
