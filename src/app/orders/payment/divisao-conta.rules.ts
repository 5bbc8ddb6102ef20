import { dividirIgual, ratearJuntos, somarCentavos } from '../../core/format/money';

/** What is still owed of an item. All amounts here are whole cents. */
export interface ItemDevido {
  id: string;
  devido: number;
}

/** One person's part of the bill. */
export interface Parte {
  valor: number;
  /** By item; together they are `valor`. */
  itens: Readonly<Record<string, number>>;
}

/** A bill among several people. Every function gives a new one whose parts add up to what is owed. */
export interface Divisao {
  itens: readonly ItemDevido[];
  partes: readonly Parte[];
  /** By item: the place of the person who takes all of it. */
  fixados: Readonly<Record<string, number>>;
}

/** Everybody pays the same; the first person pays the odd cents. */
export const dividirConta = (itens: readonly ItemDevido[], pessoas: number): Divisao =>
  fixarItens({ itens, partes: Array.from({ length: pessoas }), fixados: {} } as Divisao, {});

/** Whole items go to one person each, the others are shared anew. */
export function fixarItens(
  { itens, partes }: Divisao,
  fixados: Readonly<Record<string, number>>,
): Divisao {
  // Not each item by itself: its odd cents would add up.
  const abertos = itens.map(({ id, devido }) => (id in fixados ? 0 : devido));
  const iguais = ratearJuntos(abertos, dividirIgual(somarCentavos(abertos), partes.length));
  const porItem = itens.map(({ id, devido }, i) => ({
    id,
    valores:
      id in fixados ? partes.map((_, pessoa) => (pessoa === fixados[id] ? devido : 0)) : iguais[i],
  }));
  return {
    itens,
    fixados,
    partes: partes.map((_, pessoa) =>
      comoParte(Object.fromEntries(porItem.map(({ id, valores }) => [id, valores[pessoa]]))),
    ),
  };
}

/** The least and the most that somebody can pay: whole items stay with those who take them. */
export function limites({ itens, fixados }: Divisao, pessoa: number): { min: number; max: number } {
  const soma = (conta: (id: string) => boolean) =>
    somarCentavos(itens.filter(({ id }) => conta(id)).map(({ devido }) => devido));
  const min = soma((id) => fixados[id] === pessoa);
  return { min, max: min + soma((id) => !(id in fixados)) };
}

/**
 * Somebody pays another amount. It stays, and those after him make up for the difference, or those before him when he is
 * the last; what they cannot give up, the others do.
 *
 * @param valores of all people, as typed
 * @param digitado whose amount was typed last
 */
export function redistribuir(
  divisao: Divisao,
  valores: readonly number[],
  digitado: number,
): Divisao {
  const { itens, partes } = divisao;
  const minimos = partes.map((_, pessoa) => limites(divisao, pessoa).min);
  const novos = valores.map((valor, pessoa) => Math.max(valor, minimos[pessoa]));
  const pessoas = partes.map((_, pessoa) => pessoa);
  const [antes, depois] = [pessoas.slice(0, digitado), pessoas.slice(digitado + 1)];

  const total = somarCentavos(itens.map(({ devido }) => devido));
  for (const grupo of [depois, antes, [digitado]]) {
    compensar(novos, minimos, grupo, total - somarCentavos(novos));
  }
  return { ...divisao, partes: repartirItens(divisao, novos) };
}

/** Equal changes for all of the group, as far as each can go; the first one takes the odd cents. */
function compensar(
  valores: number[],
  minimos: readonly number[],
  grupo: readonly number[],
  diferenca: number,
): void {
  let resto = diferenca;
  let abertos = grupo;
  while (resto && abertos.length) {
    const parte = Math.floor(resto / abertos.length);
    const primeira = resto - parte * (abertos.length - 1);
    for (const [i, pessoa] of abertos.entries()) {
      const antes = valores[pessoa];
      valores[pessoa] = Math.max(antes + (i ? parte : primeira), minimos[pessoa]);
      resto -= valores[pessoa] - antes;
    }
    abertos = abertos.filter((pessoa) => valores[pessoa] > minimos[pessoa]);
  }
}

/** Who pays what he paid keeps his items; the others share what is left of them, whole items first. */
function repartirItens({ itens, partes, fixados }: Divisao, valores: readonly number[]): Parte[] {
  const resto = new Map(itens.map(({ id, devido }) => [id, devido]));
  const tirar = (id: string, valor: number) => resto.set(id, resto.get(id)! - valor);
  const mantidas = partes.map((parte, pessoa) => {
    const igual = parte.valor === valores[pessoa];
    const itens = Object.entries(parte.itens).filter(([id]) => igual || fixados[id] === pessoa);
    for (const [id, valor] of itens) tirar(id, valor);
    return Object.fromEntries(itens);
  });
  return mantidas.map((mantida, pessoa) => {
    let falta = valores[pessoa] - somarCentavos(Object.values(mantida));
    const necessario = falta;
    const aberto = somarCentavos([...resto.values()]);
    const dele: Record<string, number> = {};
    for (const { id } of itens) {
      const sobra = resto.get(id)!;
      const proporcional = aberto ? Math.ceil((sobra * necessario) / aberto) : 0;
      const valor = Math.min(proporcional, falta, sobra);
      dele[id] = (mantida[id] ?? 0) + valor;
      falta -= valor;
      tirar(id, valor);
    }
    return comoParte(dele);
  });
}

/**
 * What those who have not paid yet had chosen, once one of them has: only while the items that are owed are those that
 * they pay, each to the cent.
 */
export function retomarPartes(
  { partes, fixados }: Divisao,
  pago: number,
  itens: readonly ItemDevido[],
): Divisao | null {
  const restantes = partes.filter((_, pessoa) => pessoa !== pago);
  const devidos = new Map(itens.map(({ id, devido }) => [id, devido]));
  const ids = new Set([
    ...devidos.keys(),
    ...restantes.flatMap((parte) => Object.keys(parte.itens)),
  ]);
  for (const id of ids) {
    const soma = somarCentavos(restantes.map((parte) => parte.itens[id] ?? 0));
    if (soma !== (devidos.get(id) ?? 0)) return null;
  }
  const mantidos = Object.entries(fixados).filter(
    ([id, pessoa]) => pessoa !== pago && devidos.has(id),
  );
  return {
    itens,
    partes: restantes.map((parte) =>
      comoParte(Object.fromEntries(itens.map(({ id }) => [id, parte.itens[id]]))),
    ),
    fixados: Object.fromEntries(
      mantidos.map(([id, pessoa]) => [id, pessoa > pago ? pessoa - 1 : pessoa]),
    ),
  };
}

const comoParte = (itens: Record<string, number>): Parte => ({
  itens,
  valor: somarCentavos(Object.values(itens)),
});
