import { somarReais } from '../../../core/format/money';
import { formatarValor } from '../../../core/format/numbers';
import { isNull, isOp } from '../../../core/utils/opcoes';
import type { SolicitacaoAgendamento } from '../solicitacao-agendamento.model';

export interface LinhaConfirmacao {
  rotulo: string;
  valor: string | null;
}

/** What the customer confirms, without what this booking does not have. */
export function linhasConfirmacao(agendamento: SolicitacaoAgendamento): LinhaConfirmacao[] {
  const { pet, extras, pacote, servicos, agendas, etapas, termino } = agendamento;
  const [agenda] = agendas ?? [];
  const preco = precoFinal(agendamento);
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

/** Cashback that is used stands among the points, as a negative amount. */
function precoFinal({ mostrarValor, valor, fidelizacao }: SolicitacaoAgendamento): number | null {
  if (!mostrarValor || isNull(valor)) return null;
  return somarReais([valor, Math.min(fidelizacao?.pontos ?? 0, 0)]);
}
