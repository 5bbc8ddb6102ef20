/*
 * Turns a booking into labelled rows of text in a fixed order, leaving out optional rows that have
 * no value.
 */
import { formatarValor } from '../../../core/format/numbers';
import { isNull, isOp } from '../../../core/utils/opcoes';
import { valorSemCashback } from '../../valores-agendamento.rules';
import type { SolicitacaoAgendamento } from '../solicitacao-agendamento.model';

export interface LinhaConfirmacao {
  rotulo: string;
  /**
   * Null can only come from termino, whose row stays even when it is empty.
   */
  valor: string | null;
}

/** What the customer confirms, without what this booking does not have. */
export function linhasConfirmacao(agendamento: SolicitacaoAgendamento): LinhaConfirmacao[] {
  const { pet, extras, pacote, servicos, agendas, etapas, termino } = agendamento;
  // Only the first agenda is shown, and none when there are etapas.
  const [agenda] = agendas ?? [];
  const mostrarPreco = agendamento.mostrarValor && !isNull(agendamento.valor);
  const preco = mostrarPreco ? valorSemCashback(agendamento) : null;
  // Drops empty texts as well as null. A price of 0 survives because it arrives here already
  // formatted, as R$ 0,00.
  const opcionais = (linhas: [string, string | null | undefined][]) =>
    linhas.flatMap(([rotulo, valor]) => (valor ? [{ rotulo, valor }] : []));
  return [
    ...opcionais([
      ['Pet', pet?.label],
      ['Para', extras?.nomePessoa],
      ['Pacote', pacote?.label],
    ]),
    {
      rotulo: 'Serviço(s)',
      valor: (servicos ?? []).map(({ labelCompleto, label }) => labelCompleto || label).join(', '),
    },
    ...opcionais([['Agenda', !etapas && isOp(agenda) ? agenda.label : null]]),
    { rotulo: 'Previsão término', valor: termino },
    ...opcionais([['Valor', isNull(preco) ? null : `R$ ${formatarValor(preco, 'valor')}`]]),
  ];
}
