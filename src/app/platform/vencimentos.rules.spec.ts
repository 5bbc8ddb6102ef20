/*
 * Checks when the notices about invoices and boletos appear, what they say and when they can be
 * hidden. The cases are tables around one fixed day, so the results do not depend on the clock.
 */
import type { ConsultaFaturas } from './faturas.model';
import { avisoBoleto, avisoFaturas } from './vencimentos.rules';

/**
 * Days are compared as text, which works because "yyyy-MM-dd" sorts by date: "2027-01-09" is
 * before this day and "2027-01-20" after it.
 */
const hoje = '2027-01-10';
/**
 * Ignores the pattern and puts the day in brackets, so a title shows which day was passed.
 */
const formatar = (dia: string) => `<${dia}>`;

type Faturas = [vencimento: string | null, vencidas: number, abertas: number, ocultadoEm: string];
// Hiding counts for the same day only: hidden on the 9th, the notice is back on the 10th. The last
// row expects an empty title and not null, as a due date without open invoices still gives a
// notice.
it.each<[...Faturas, titulo: string | null]>([
  [null, 0, 0, '', null],
  ['2027-01-20', 0, 2, '', 'Você possui 2 Fatura(s) EM ABERTO!'],
  ['2027-01-20', 0, 2, '2027-01-09', 'Você possui 2 Fatura(s) EM ABERTO!'],
  ['2027-01-20', 0, 2, hoje, null],
  // What is due cannot be hidden.
  [hoje, 0, 1, hoje, 'Você possui 1 Fatura(s) EM ABERTO!'],
  ['2027-01-09', 1, 3, hoje, 'Você possui 1 Fatura(s) VENCIDA(S)!'],
  ['2027-01-20', 0, 0, '', ''],
])('invoices due %s, %i overdue of %i, hidden "%s"', (...caso) => {
  const [vencimento, vencidas, abertas, ocultadoEm, titulo] = caso;
  const emAberto = { vencimento, vencidas, abertas };
  const consulta = { emAberto, ocultar: vencidas === 0 } as ConsultaFaturas;
  const aviso = avisoFaturas(consulta, { hoje, ocultadoEm }, formatar);
  expect(aviso?.titulo ?? null).toBe(titulo);
  // The button is there only where it does something.
  const ocultado = avisoFaturas(consulta, { hoje, ocultadoEm: hoje }, formatar);
  // Hides the notice today and compares: a notice that says it can be hidden must then be gone,
  // one that says it cannot must remain. A case without a notice counts as true, for it stays
  // null.
  expect(aviso?.podeOcultar ?? true).toBe(ocultado === null);
});

// The third row shows that a hidden day is ignored where hiding is not allowed. The last shows
// that an overdue boleto appears even with billing messages off, unlike the fourth, which is not
// due yet.
it.each([
  ['2027-01-20', true, '', true, 'Seu boleto vence no dia <2027-01-20>!'],
  ['2027-01-20', true, hoje, true, null],
  ['2027-01-20', true, hoje, false, 'Seu boleto vence no dia <2027-01-20>!'],
  ['2027-01-20', false, '', true, null],
  ['2027-01-20', false, '', false, 'Seu boleto vence no dia <2027-01-20>!'],
  [hoje, true, '', true, 'Seu boleto vence HOJE!'],
  ['2027-01-09', false, '', true, 'Seu boleto VENCEU!'],
])('boleto due %s, billed %s, hidden "%s", may hide %s', (...caso) => {
  const [vencimento, exibirMensagemCobranca, ocultadoEm, podeOcultar, titulo] = caso;
  const boleto = { vencimento, exibirMensagemCobranca, valor: 10 };
  const momento = { hoje, ocultadoEm };
  const aviso = avisoBoleto(boleto, momento, podeOcultar, formatar, String);
  expect(aviso?.titulo ?? null).toBe(titulo);
});

// A null value formats to an empty string, which drops the whole price clause and not just the
// number.
it.each([
  [10, 'Luz\nVocê pode realizar o pagamento via Pix, valor R$ 10!'],
  [null, 'Luz\nVocê pode realizar o pagamento via Pix!'],
])('an overdue boleto of %s says how to pay it', (valor, descricao) => {
  const boleto = { vencimento: '2027-01-09', descricao: 'Luz', valor };
  const reais = (um: number | null | undefined) => (um ? String(um) : '');
  const momento = { hoje, ocultadoEm: null };
  expect(avisoBoleto(boleto, momento, true, formatar, reais)).toMatchObject({ descricao });
});
