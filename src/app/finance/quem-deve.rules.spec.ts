/*
 * Checks what follows when something already linked to a payment is changed: an entry, one of the
 * entries that carry a record's debt, or a visit. The first cases compare the fields that have to
 * change along with an entry or its records, and the sums received and open for a visit. The later
 * ones compare the sentences shown before a deletion or a change, where no sentence means that
 * everything follows by itself. Links between entries and records are given by `valores`, the
 * share of each record by its id.
 */
import type { Agendamento } from '../scheduling/agendamento.model';
import {
  avisoOutroCliente,
  avisosAoMudarVisita,
  perguntaExcluirLancamento,
} from './avisos-quem-deve.rules';
import type { Lancamento } from './lancamento.model';
import {
  acertarLancamento,
  camposSemLancamento,
  pagaMenos,
  partesDe,
  type RegistroLigado,
} from './quem-deve.rules';

const PENDENTE = { situacaoPagamento: 'Pendente' as const };
const PIX = { situacaoPagamento: 'Pix' as const };
/**
 * Open unless a case says otherwise, since `campos` comes after the default.
 */
const entrada = (id: string, campos: Partial<Lancamento>) =>
  ({ id, tipo: 'Entrada', ...PENDENTE, ...campos }) as Lancamento;
/**
 * Paid, by ana and worth 100, so each case names only what is different about it.
 */
const visita = (campos: Partial<Agendamento> = {}) =>
  ({ id: 'v', usuario: 'ana', valor: 100, situacaoPagamento: 'Pago', ...campos }) as Agendamento;

// An entry that was paid stays paid in full when its amount is corrected: 60 to 50 gives 50, even
// after 54 had settled it. Shares are scaled to the new amount: 50 and 50 become halves of 60.01,
// and the odd cent goes to the first, 30.01 and 30. Going back to pending clears both amounts.
// Another means of payment keeps the 60 that came but not the 40 pending, and 0 received through
// instalments gives way to null.
it.each<[string, Partial<Lancamento>, Partial<Lancamento>, Partial<Lancamento>]>([
  [
    'a corrected amount was paid',
    { valor: 60, valorPago: 60, valorPendente: 0 },
    { valor: 50 },
    { valorPago: 50 },
  ],
  [
    'also after a discount',
    { valor: 60, valorPago: 54, valorPendente: 0 },
    { valor: 50 },
    { valorPago: 50 },
  ],
  ['not what waits for its payment', { valor: 60 }, { valor: 50 }, {}],
  [
    'its shares make the amount, also wrong ones',
    { valor: 60, valores: { a: 50, b: 50 } },
    { valor: 60.01 },
    { valores: { a: 30.01, b: 30 } },
  ],
  ['other fields change nothing', { valor: 60, valores: { a: 35 } }, { descricao: 'x' }, {}],
  [
    'owed again, nothing of it is paid',
    { ...PIX, valorPago: 60, valorPendente: 40 },
    PENDENTE,
    { valorPago: null, valorPendente: null },
  ],
  [
    'paid otherwise, what came of it stays',
    { ...PIX, valorPago: 60, valorPendente: 40 },
    { situacaoPagamento: 'Dinheiro' },
    { valorPendente: null },
  ],
  [
    'instalments that are gone paid nothing',
    { ...PIX, valorPago: 0, valorPendente: 90 },
    { situacaoPagamento: 'Dinheiro' },
    { valorPago: null, valorPendente: null },
  ],
])('what follows within a changed entry: %s', (_, guardado, mudancas, acertos) => {
  // The result holds the change itself plus what follows from it, so a field too many fails as
  // well.
  expect(acertarLancamento(guardado, mudancas)).toEqual({ ...mudancas, ...acertos });
});

it('without an open entry a record is owed as a whole, or its share by nobody', () => {
  // The entry has a share of 30 in a visit and in a sale; these shares, not its amount, decide
  // what becomes of either.
  const parcela = entrada('p', { valor: 30, valores: { v: 30, venda: 30 } });
  const outra = entrada('q', { valor: 30, valores: { v: 30, venda: 30 } });
  const sem = (ligado: object) => camposSemLancamento(parcela, ligado as RegistroLigado);
  const horario = { tipo: 'agendamento', registro: visita() };
  // Another entry still stands for the visit, so the visit keeps its situation and only this share
  // falls away.
  expect(sem({ ...horario, outros: [outra] })).toBeNull();
  // With none left, nothing would charge the visit any more, so it is owed as a whole again.
  expect(sem({ ...horario, outros: [] })).toEqual({ ...PENDENTE, pgto: undefined });

  // A sale of 90 with 60 waiting in two entries of 30. The argument is what it received itself.
  const venda = (valorPago: number) => ({
    tipo: 'lancamento',
    registro: entrada('venda', { ...PIX, valor: 90, valorPago, valorPendente: 60 }),
  });
  // One of the two goes, and 60 - 30 = 30 stays pending on the sale.
  expect(sem({ ...venda(0), outros: [outra] })).toEqual({ valorPendente: 30 });
  // The sale itself received 30, so it stays paid even without further entries.
  expect(sem({ ...venda(30), outros: [] })).toEqual({ valorPendente: 30 });
  // Nothing received and nobody left to owe it: the sale is open again in full, and its pending
  // part is cleared.
  expect(sem({ ...venda(0), outros: [] })).toMatchObject({ ...PENDENTE, valorPendente: null });
  // Paid with a discount, the entry settles all that it stood for.
  const { registro } = venda(30);
  // The share falls from 30 to 20, so the sale has 10 less pending: 60 becomes 50.
  expect(pagaMenos(registro, parcela, { valores: { venda: 20 } })).toEqual({ valorPendente: 50 });
  // A larger share takes nothing from the sale, so there is nothing to write.
  expect(pagaMenos(registro, parcela, { valores: { venda: 35 } })).toBeNull();
});

// The visit got 40 directly, and 60 of it went into an entry of 90 that was itself put into
// instalments. 30 of those 90 came and 60 are open, so of its 60 a third, 20, was received and 40
// is still to come. The result is in cents: 6000 and 4000.
it('what came for a visit and what is to come, through instalments of instalments too', () => {
  const lancamentos = [
    entrada('pago', { ...PIX, valor: 60, valores: { v: 40, w: 20 } }),
    entrada('resto', {
      ...PIX,
      valor: 90,
      valorPago: 0,
      valorPendente: 90,
      valores: { v: 60, w: 30 },
    }),
    entrada('1', { ...PIX, valor: 30, valores: { resto: 30 } }),
    entrada('2', { valor: 60, valores: { resto: 60 } }),
  ];
  expect(partesDe('v', lancamentos)).toEqual({ recebido: 6000, aberto: 4000 });
});

/**
 * The same text for any date, so the sentences do not depend on a time zone.
 */
const data = () => '02/01/2027 10:00';

it('who deletes an entry reads what becomes of the records that hang together with it', () => {
  const parcela = entrada('p', { valor: 30, valores: { v: 30 } });
  const horario = { tipo: 'agendamento', registro: visita() } as const;
  // One paid visit hangs on the entry; `outros` are the other entries that stand for it.
  const perguntar = (um: Lancamento, outros: Lancamento[], pagadores: Lancamento[] = []) =>
    perguntaExcluirLancamento(um, { pagadores, pagos: [{ ...horario, outros }] }, data);
  // No other entry remains, so the visit comes back with its full 100 and not with the share of
  // 30. Amounts have a no-break space after the currency sign, which the expected text must
  // repeat.
  expect(perguntar(parcela, [])).toContain(
    'O horário de 02/01/2027 10:00 volta a ser cobrado por inteiro: R$\u00a0100,00.',
  );
  // Something else still stands for the visit, so just the 30 of this entry are no longer charged.
  expect(perguntar(parcela, [parcela])).toContain(
    'R$\u00a030,00 do horário de 02/01/2027 10:00 deixam de ser cobrados.',
  );

  // Of the 100, 34 came with the package itself and 66 through other entries. Deleting it takes
  // only the 34 out of the till.
  const pacote = entrada('k', {
    ...PIX,
    tipo: 'Pacote',
    valor: 100,
    valorPago: 34,
    valorPendente: 66,
    agendamentos: ['v', 'w'],
  });
  // Goes on existing without the package, so the question lists it, by the first line of its
  // description without the full stop.
  const segunda = entrada('2', { ...PIX, valor: 33, descricao: '2ª parcela.\nPacote' });
  expect(perguntaExcluirLancamento(pacote, { pagadores: [segunda], pagos: [] }, data)).toContain(
    '2 horários deixam de ser pagos por este pacote.\n\nR$\u00a034,00 saem do caixa.\nEstes lançamentos, que pagam o restante dele, continuam:\n2ª parcela: R$\u00a033,00',
  );
});

// A row without a text expects silence. An open entry takes up a lower price; otherwise the gap is
// named: 60 received for a visit now worth 50 is 10 too much, and 130 against 100 leaves 30 that
// nobody is charged for. A new client takes along an entry made for this visit alone, but not one
// shared with another visit, nor when the visit is left without a client. Null in place of the
// entries means that they are not known, which calls for a general warning.
it.each<[string, Partial<Agendamento>, Partial<Agendamento>, Lancamento[] | null, string?]>([
  ['owed', PENDENTE, { valor: 80 }, []],
  ['paid by itself', PIX, { valor: 80 }, [], 'o novo valor também contará como pago'],
  ['nobody can tell', PIX, { valor: 80 }, null, 'Já existe pagamento'],
  [
    'the rest takes it up',
    PIX,
    { valor: 80 },
    [
      entrada('a', { ...PIX, valor: 60, valores: { v: 60 } }),
      entrada('b', { valor: 40, valores: { v: 40 } }),
    ],
  ],
  [
    'more came',
    PIX,
    { valor: 50 },
    [entrada('a', { ...PIX, valor: 60, valores: { v: 60 } })],
    'R$\u00a010,00 a mais',
  ],
  [
    'nobody owes the rest',
    PIX,
    { valor: 130 },
    [entrada('a', { ...PIX, valor: 100, valores: { v: 100 } })],
    'a diferença de R$\u00a030,00 não será cobrada',
  ],
  [
    'it comes back',
    { ...PIX, restanteZerado: true, valor: 60 },
    { valor: 130 },
    [entrada('a', { ...PIX, valor: 60, valores: { v: 60 } })],
  ],
  [
    'it had no price when a rest was left',
    { ...PIX, valor: 0 },
    { valor: 130 },
    [entrada('a', { valor: 100, valores: { v: 0, w: 100 } })],
  ],
  [
    'another client takes it along',
    PIX,
    { usuario: 'rui' },
    [entrada('a', { ...PIX, valor: 100, valores: { v: 100 } })],
  ],
  [
    'paid with another visit',
    PIX,
    { usuario: 'rui' },
    [entrada('a', { ...PIX, valor: 150, valores: { v: 100, w: 50 } })],
    'cliente anterior: R$\u00a0100,00 já recebidos',
  ],
  [
    'nobody with a file',
    PIX,
    { usuario: null },
    [entrada('a', { valor: 100, valores: { v: 100 } })],
    'cliente anterior: R$\u00a0100,00 em aberto',
  ],
  [
    'a package pays instead',
    PIX,
    { pacote: 'k' },
    [],
    'R$\u00a0100,00 já recebidos por ele saem do caixa',
  ],
  [
    'it leaves the package, and was paid before',
    { ...PIX, pacote: 'k' },
    { pacote: null },
    [],
    'R$\u00a0100,00 já recebidos por ele voltam ao caixa',
  ],
  ['only the package paid', { pacote: 'k' }, { pacote: null, ...PENDENTE }, []],
  [
    'its instalments end',
    { situacaoPagamento: 'Pago' },
    { pacote: 'k' },
    [entrada('a', { valor: 100, valores: { v: 100 } })],
  ],
])(
  'who changes a visit reads what does not follow: %s',
  (_, antes, mudancas, lancamentos, aviso) => {
    const avisos = avisosAoMudarVisita(visita(antes), mudancas, lancamentos);
    // Exactly one sentence or none: a second warning about the same change would fail too.
    expect(avisos).toEqual(aviso ? [expect.stringContaining(aviso)] : []);
  },
);

it('who gives a visit to another client reads what its proof stands for', () => {
  // The file is there, but nobody has validated it yet.
  const esperando = { arquivo: { id: 'a' }, validacao: null };
  const antes = { id: 'v', usuario: 'rui', valor: 50 };
  const aviso = (comprovante: object | null, mudancas: object) =>
    avisoOutroCliente({ ...antes, pgto: { comprovante } } as never, mudancas);
  expect(aviso(esperando, { usuario: 'ana' })).toContain('não foi validado');
  // The proof matters only when the client changes, not when the price does.
  expect(aviso(esperando, { valor: 60 })).toBeNull();
  expect(aviso(null, { usuario: 'ana' })).toBeNull();

  // A validated proof stands for money received. The change of client then brings the one sentence
  // about the 50, not the one about a missing validation.
  const validado = { ...esperando, validacao: { data: new Date() } };
  const pago = { ...antes, situacaoPagamento: 'Pix', pgto: { comprovante: validado } } as never;
  expect(avisosAoMudarVisita(pago, { usuario: 'ana' }, [])).toEqual([
    expect.stringContaining('50,00 já recebidos'),
  ]);
});
