/*
 * Derives from one booking what its actions need: the address of the conversation, the present
 * situation and the record for the payment button. These are computed signals over the input and
 * the shared row data, so they follow a change in either. The methods open modals for the booking,
 * and one of them may go on to another screen.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { chatbubblesOutline, clipboardOutline, createOutline } from 'ionicons/icons';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { OpcoesSituacoesAgendamento } from '../../../core/enums/agendamento';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { NavegarPara } from '../../../core/navigation/navegacao.actions';
import type { Agendamento } from '../../../scheduling/agendamento.model';
import { DadosLinhasService } from '../../dados-linhas.service';
import { abrirAgendamento, abrirProntuario } from '../../modals';
import { SituacaoAgendamentoService } from '../../situacao-agendamento.service';
import { pagamentoAgendamento } from '../../situacao-pagamento.rules';
import { BotaoPagamentoComponent } from '../botao-pagamento.component';

addIcons({ chatbubblesOutline, clipboardOutline, createOutline });

/** What the staff can do with one booking. */
@Component({
  selector: 'app-acoes-agendamento',
  imports: [BotaoIconeDirective, BotaoPagamentoComponent, NavLinkDirective, UtilsClickDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './acoes-agendamento.component.html',
  styleUrl: '../../../core/display/acoes.css',
  styles: ':host { display: flex; min-width: 0; }',
})
export class AcoesAgendamentoComponent {
  private readonly modais = inject(ModaisService);
  private readonly store = inject(Store);
  protected readonly situacoes = inject(SituacaoAgendamentoService);

  readonly agendamento = input.required<Agendamento>();

  /**
   * Undefined until the stream first emits, so readers must allow for missing data.
   */
  protected readonly dados = toSignal(inject(DadosLinhasService).dados$);
  /** Only who has the app reads messages. */
  protected readonly conversa = computed(() => {
    // Booking `b1` of client `c1` at `salao` gives `/e/salao/mensagens/c1/agendamento/b1`. The
    // result is null while the data loads, and for a client who is not found there.
    const { id, estabelecimento, usuario } = this.agendamento();
    return this.dados()?.clientes?.get(usuario ?? '')?.extras?.cadastrado
      ? `/e/${estabelecimento}/mensagens/${usuario}/agendamento/${id}`
      : null;
  });
  protected readonly situacao = computed(() =>
    OpcoesSituacoesAgendamento.find(({ valor }) => valor === this.agendamento().situacao),
  );
  /**
   * Gives the booking the shape that the payment button shares with entries; a missing situation
   * becomes `Pendente` on the way.
   */
  protected readonly pagavel = computed(() => pagamentoAgendamento(this.agendamento()));

  protected prontuario(): void {
    void abrirProntuario(this.modais, this.agendamento().id);
  }

  protected async agendar(): Promise<void> {
    // Read before the modal opens, so the address below still belongs to the pressed booking if
    // the input changes meanwhile.
    const { id, estabelecimento } = this.agendamento();
    const { role } = await abrirAgendamento(this.modais, this.agendamento());
    // Any other way of closing the modal leaves the person on the same screen.
    if (role !== 'replicar') return;
    const caminho = `/e/${estabelecimento}/a/agenda/replicar/${id}`;
    this.store.dispatch(new NavegarPara({ caminho }));
  }
}
