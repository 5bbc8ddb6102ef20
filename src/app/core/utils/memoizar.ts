/** One step for each argument; the result stands where the arguments end. */
class No {
  private readonly proximos = new Map<unknown, No>();
  private resultado?: WeakRef<object>;

  constructor(
    private readonly anterior?: No,
    private readonly chave?: unknown,
  ) {}

  proximo(chave: unknown): No {
    const no = this.proximos.get(chave) ?? new No(this, chave);
    this.proximos.set(chave, no);
    return no;
  }

  obter(calcular: () => unknown): unknown {
    const guardado = this.resultado?.deref();
    if (guardado) return guardado;
    const valor = calcular();
    if (typeof valor === 'object' && valor) {
      this.resultado = new WeakRef(valor);
      esquecidos.register(valor, this);
    }
    return valor;
  }

  podar(): void {
    if (this.proximos.size || this.resultado?.deref()) return;
    this.anterior?.proximos.delete(this.chave);
    this.anterior?.podar();
  }
}

const esquecidos = new FinalizationRegistry<No>((no) => no.podar());

const INICIO_LISTA = Symbol();
const FIM_LISTA = Symbol();

/** What tells an argument apart: a list is told by its items, a query's condition by what it says. */
function chavesDe(arg: unknown): unknown[] {
  if (Array.isArray(arg)) return [INICIO_LISTA, ...arg.flatMap(chavesDe), FIM_LISTA];
  return [(typeof arg === 'function' && (arg as { chave?: string }).chave) || arg];
}

/**
 * Makes a method give the same result for the same arguments, without running again: callers of a query share one
 * stream. Texts, numbers, lists of them and conditions of queries are compared by value, records only by being the very
 * same one.
 *
 * A result is forgotten once nobody holds it.
 */
export function Memoizar(): MethodDecorator {
  return (_classe, _nome, descritor: PropertyDescriptor) => {
    const metodo = descritor.value as (...args: unknown[]) => unknown;
    const resultados = new WeakMap<object, No>();

    descritor.value = function (this: object, ...args: unknown[]): unknown {
      const raiz = resultados.get(this) ?? new No();
      resultados.set(this, raiz);
      return args
        .flatMap(chavesDe)
        .reduce<No>((no, chave) => no.proximo(chave), raiz)
        .obter(() => metodo.apply(this, args));
    };
  };
}
