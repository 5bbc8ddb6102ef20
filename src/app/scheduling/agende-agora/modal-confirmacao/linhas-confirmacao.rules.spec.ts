/*
 * Checks which rows the confirmation shows, by laying small changes over one basic booking and
 * comparing the rows as text.
 */
import { expect, it } from 'vitest';
import type { SolicitacaoAgendamento } from '../solicitacao-agendamento.model';
import { linhasConfirmacao } from './linhas-confirmacao.rules';

/**
 * The label doubles as the value, since the rows are built from labels.
 */
const opcao = (label: string, labelCompleto?: string) => ({ valor: label, label, labelCompleto });
/**
 * One agenda, a visible price of 50 and no extras; a case states only what differs.
 */
const base = {
  servicos: [opcao('Corte'), opcao('Máquina', 'Corte na máquina')],
  termino: '10:30',
  agendas: [opcao('Ana')],
  etapas: null,
  mostrarValor: true,
  valor: 50,
  extras: {},
};

// Negative points are cashback spent: 50 with -20 gives R$ 30,00, and with -50 a row of R$ 0,00
// remains. Points earned leave the price alone. The agenda row goes when there are etapas, or when
// the agenda is a bare id.
it.each<[string, object, string[]]>([
  [
    'one agenda',
    {},
    [
      'Serviço(s): Corte, Corte na máquina',
      ...['Agenda: Ana', 'Previsão término: 10:30', 'Valor: R$ 50,00'],
    ],
  ],
  ['cashback', { fidelizacao: { pontos: -20 }, etapas: [{}] }, ['Valor: R$ 30,00']],
  ['all of it cashback', { fidelizacao: { pontos: -50 }, etapas: [{}] }, ['Valor: R$ 0,00']],
  ['points earned', { fidelizacao: { pontos: 5 }, agendas: ['id'] }, ['Valor: R$ 50,00']],
  [
    'everything else',
    {
      mostrarValor: false,
      agendas: null,
      pacote: opcao('Dez sessões'),
      pet: opcao('Rex'),
      extras: { nomePessoa: 'Bia' },
    },
    ['Pet: Rex', 'Para: Bia', 'Pacote: Dez sessões'],
  ],
])('shows a booking with %s', (caso, mudancas, esperadas) => {
  const agendamento = { ...base, ...mudancas } as unknown as SolicitacaoAgendamento;
  const linhas = linhasConfirmacao(agendamento).map(({ rotulo, valor }) => `${rotulo}: ${valor}`);
  // These two rows appear in each booking, so they are compared in the first case and filtered out
  // of the others.
  const sempre = /^(Serviço|Previsão)/;
  expect(caso === 'one agenda' ? linhas : linhas.filter((linha) => !sempre.test(linha))).toEqual(
    esperadas,
  );
});
