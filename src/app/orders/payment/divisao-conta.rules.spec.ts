/*
 * Checks the arithmetic of a split bill, in whole cents. Small tables fix how an amount is
 * divided, pinned, typed and resumed after a payment; then a seeded random run chains the same
 * functions over thousands of bills. It feeds each result into the next step and checks that no
 * item gains or loses a cent and no part leaves its limits.
 */
import { describe, expect, it } from 'vitest';
import { somarCentavos } from '../../core/format/money';
import {
  dividirConta,
  type Divisao,
  fixarItens,
  type ItemDevido,
  limites,
  redistribuir,
  retomarPartes,
} from './divisao-conta.rules';

const conta = (...devidos: number[]): ItemDevido[] =>
  devidos.map((devido, i) => ({ id: `i${i}`, devido }));
const valores = ({ partes }: Divisao) => partes.map(({ valor }) => valor);
const itens = ({ partes }: Divisao) => partes.map((parte) => Object.values(parte.itens));

describe('a bill', () => {
  // The odd cent goes to the first person and is counted over the whole bill: rounding 500 and 500
  // each on its own could give 334, 334 and 332.
  it.each([
    [conta(1000), 3, [334, 333, 333]],
    [conta(500, 500), 3, [334, 333, 333]],
    [conta(2500), 2, [1250, 1250]],
    [conta(1), 2, [1, 0]],
    [conta(), 2, [0, 0]],
  ])('%j among %i', (devidos, pessoas, esperado) => {
    expect(valores(dividirConta(devidos, pessoas))).toEqual(esperado);
  });

  it('gives a whole item to one person, who cannot pay less than it', () => {
    const fixada = fixarItens(dividirConta(conta(6000, 3000), 3), { i0: 1 });
    expect(valores(fixada)).toEqual([1000, 7000, 1000]);
    // Person 1 cannot go below the pinned 6000, and nobody else can pay more than the 3000 that is
    // not pinned.
    expect(limites(fixada, 1)).toEqual({ min: 6000, max: 9000 });
    expect(limites(fixada, 0)).toEqual({ min: 0, max: 3000 });
    // Of the open 3000, 500 are left and shared equally: 6000 + 250 and 250.
    expect(valores(redistribuir(fixada, [2500, 7000, 1000], 0))).toEqual([2500, 6250, 250]);
  });

  it.each([
    ['those after it', 3, [5000, 3000, 3000], 0, [5000, 2000, 2000]],
    ['those before it, when it is the last', 3, [3000, 3000, 1000], 2, [4000, 4000, 1000]],
    ['also those typed earlier', 3, [1000, 2000, 4000], 1, [1000, 2000, 6000]],
    ['the others, where those cannot', 3, [3000, 8000, 3000], 1, [1000, 8000, 0]],
    ['nobody beyond the whole bill', 3, [3000, 9900, 3000], 1, [0, 9000, 0]],
  ])('a typed amount is made up for by %s', (_, pessoas, digitados, ultimo, esperado) => {
    // Where 8000 is typed, the last falls to 0 and the first gives up the 2000 still too much. The
    // 9900 is cut to the 9000 of the bill.
    const nova = redistribuir(dividirConta(conta(9000), pessoas), digitados, ultimo);
    expect(valores(nova)).toEqual(esperado);
  });

  it('shares the items as the amounts are', () => {
    // The first pays 8000 of 10000, so four fifths of each item. The 5000 of the second is
    // overruled and becomes 2000.
    const nova = redistribuir(dividirConta(conta(6000, 4000), 2), [8000, 5000], 0);
    expect(itens(nova)).toEqual([
      [4800, 3200],
      [1200, 800],
    ]);
  });

  it('comes back for the others when one has paid, each on the own items, and only then', () => {
    // The first owes 1000 of i1 and the whole i2, so i2 is gone once that is paid.
    const tres = fixarItens(dividirConta(conta(6000, 3000, 900), 3), { i0: 2, i2: 0 });
    const depois = [
      { id: 'i0', devido: 6000 },
      { id: 'i1', devido: 2000 },
    ];
    expect(retomarPartes(tres, 0, tres.itens)).toBeNull();
    const dois = retomarPartes(tres, 0, depois)!;
    expect(itens(dois)).toEqual([
      [0, 1000],
      [6000, 1000],
    ]);
    // Person 2 has moved up to index 1, and the pin goes along; that of the paid i2 is dropped.
    expect(dois.fixados).toEqual({ i0: 1 });
    // Somebody adds another item of the same price, or pays a part of one elsewhere.
    expect(retomarPartes(tres, 0, [...depois, { id: 'novo', devido: 1 }])).toBeNull();
    expect(retomarPartes(tres, 0, [{ id: 'x', devido: 6000 }, depois[1]])).toBeNull();
  });
});

/** The same numbers in each run. */
function sorteio(semente: number) {
  let estado = semente;
  return (ate: number) => {
    // The mask keeps the state from 0 to below 0x80000000, so the quotient stays below 1 and the
    // result below ate.
    estado = (Math.imul(estado, 1103515245) + 12345) & 0x7fffffff;
    return Math.floor((estado / 0x80000000) * ate);
  };
}

it('never loses a cent nor charges less than nothing, whatever is pinned, typed and paid', () => {
  const sortear = sorteio(7);
  const conferir = (divisao: Divisao, passo: string) => {
    for (const { id, devido } of divisao.itens) {
      const soma = somarCentavos(divisao.partes.map((parte) => parte.itens[id]));
      if (soma !== devido) throw new Error(`${passo}: ${id} ${soma} of ${devido}`);
    }
    for (const [pessoa, parte] of divisao.partes.entries()) {
      const { min, max } = limites(divisao, pessoa);
      const soma = somarCentavos(Object.values(parte.itens));
      const certo = soma === parte.valor && parte.valor >= min && parte.valor <= max;
      if (!certo || Object.values(parte.itens).some((valor) => valor < 0)) {
        throw new Error(`${passo}: ${JSON.stringify(divisao)}`);
      }
    }
  };

  for (let rodada = 0; rodada < 5_000; rodada++) {
    const devidos = Array.from({ length: 1 + sortear(6) }, () => sortear(4) && sortear(20_000));
    let divisao = dividirConta(conta(...devidos), 1 + sortear(5));
    conferir(divisao, 'split');
    // Each pass ends with a payment that removes one person, so the loop ends.
    while (divisao.partes.length) {
      const pessoas = divisao.partes.length;
      for (let mudanca = 0; mudanca < 4; mudanca++) {
        const pessoa = sortear(pessoas);
        if (pessoas > 1 && sortear(3)) {
          const digitados = valores(divisao).map((valor, i) => {
            const { min, max } = limites(divisao, i);
            // The + 1 lets the upper limit itself be drawn. Now and then another amount is changed
            // too, as if typed shortly before.
            return i === pessoa || !sortear(4) ? min + sortear(max - min + 1) : valor;
          });
          const nova = redistribuir(divisao, digitados, pessoa);
          conferir(nova, 'typed');
          expect(nova.partes[pessoa].valor).toBe(digitados[pessoa]);
          divisao = nova;
        } else {
          const fixados = { ...divisao.fixados };
          // Payments can leave no items while people remain; then nothing is pinned.
          const { id } = divisao.itens[sortear(divisao.itens.length)] ?? {};
          if (id && id in fixados) delete fixados[id];
          else if (id) fixados[id] = pessoa;
          divisao = fixarItens(divisao, fixados);
          conferir(divisao, 'pinned');
        }
      }
      // One pays; the live orders tell what is still owed.
      const pago = sortear(pessoas);
      const restam = divisao.itens
        .map(({ id, devido }) => ({ id, devido: devido - divisao.partes[pago].itens[id] }))
        .filter(({ devido }) => devido > 0);
      const retomada: Divisao | null = retomarPartes(divisao, pago, restam);
      // Even a payer whose part was 0 must leave a split that can be resumed.
      expect(retomada).not.toBeNull();
      conferir(retomada!, 'paid');
      expect(valores(retomada!)).toEqual(valores(divisao).filter((_, i) => i !== pago));
      divisao = retomada!;
    }
  }
});
