/*
 * Asks in two steps how a booking is to be repeated: a popover gives the frequency, then an alert
 * gives the number of times. The second question is put only after the first has been answered,
 * and the caller gets a request only when both answers can be used. Leaving either step ends in
 * null.
 */
import type { ModaisService } from '../../core/dialogs/modais.service';
import { FrequenciaAgendamento, LabelsFrequenciaAgendamento } from '../../core/enums/agendamento';
import { opcoesEnum } from '../../core/enums/opcoes-enum';
import { ModalReplicarPopoverComponent } from './modal-replicar-popover.component';

const FREQUENCIAS = opcoesEnum(FrequenciaAgendamento, { labels: LabelsFrequenciaAgendamento });

export interface RepeticaoPedida {
  frequencia: FrequenciaAgendamento;
  /** How many times, or as many as the agenda is open for. */
  quantidade: number | 'automatica';
}

/** Null for who changes his mind. */
export async function perguntarRepeticao(
  modais: ModaisService,
  evento: Event,
): Promise<RepeticaoPedida | null> {
  const escolhida = await modais.abrirPopover<FrequenciaAgendamento>(
    evento,
    ModalReplicarPopoverComponent,
    { opcoes: FREQUENCIAS },
  );
  // A popover closed in some other way may bring no result or another role, so both the role and
  // the data are checked before going on.
  if (escolhida?.role !== 'replicar' || !escolhida.data) return null;
  const quantidade = await perguntarQuantidade(modais);
  // A count of 0 is falsy and ends in null here, just like a cancelled alert.
  return quantidade ? { frequencia: escolhida.data, quantidade } : null;
}

async function perguntarQuantidade(
  modais: ModaisService,
): Promise<RepeticaoPedida['quantidade'] | null> {
  const alerta = await modais.alertCustom({
    cssClass: 'app-modal-replicar-alert',
    message: 'Quantas vezes devemos replicar este horário?',
    backdropDismiss: false,
    inputs: [{ name: 'quantidade', type: 'number', value: 1, min: 1 }],
    buttons: [
      { text: 'Cancelar', role: 'cancelar' },
      { text: 'Automáticamente', role: 'automaticamente' },
      { text: 'Replicar', role: 'quantidade' },
    ],
  });
  const { role, data } = await alerta.onDidDismiss<{ values?: { quantidade?: string } }>();
  if (role === 'automaticamente') return 'automatica';
  // The field arrives as text: "3" gives 3, "-3" also gives 3, and an empty field gives NaN and so
  // 0.
  return role === 'quantidade' ? Math.abs(parseInt(data?.values?.quantidade ?? '', 10) || 0) : null;
}
