/*
 * Shows a tab as a card and starts what the staff can do with it: add a booking or an order, see
 * the details, or take the payment. Both ways of adding fill a dialog with the client and the id
 * of the tab and with the day that the rule for late evenings gives. While such a dialog is open,
 * the stored tab is watched, and a warning appears if it gets closed or deleted.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, cashOutline, eyeOutline } from 'ionicons/icons';
import { filter, firstValueFrom, take, takeUntil } from 'rxjs';
import { abrirAgendamento } from '../../agenda/modals';
import { InfoClienteComponent } from '../../clients/widgets/info-cliente.component';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { SituacoesAgendamento } from '../../core/enums/agendamento';
import { SituacoesComanda } from '../../core/enums/comanda';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { HojeService } from '../../core/time/hoje.service';
import { I18N } from '../../core/tokens';
import { abrirFinanceiro } from '../../finance/modals';
import { abrirPedido } from '../../orders/modals';
import { InfoAgendamentoComponent } from '../../scheduling/widgets/info-agendamento.component';
import { InfoAgendasComponent } from '../../scheduling/widgets/info-agendas.component';
import { InfoServicosComponent } from '../../scheduling/widgets/info-servicos.component';
import type { Comanda } from '../comanda.model';
import { diaDoConsumo } from '../comandas.rules';
import { GestaoComandasService } from '../gestao-comandas.service';
import { abrirDetalheComanda } from '../modals';
import { PedidoComandaComponent } from './pedido-comanda.component';

/** A tab with what is on it, and what the staff does with it. */
@Component({
  selector: 'app-cartao-comanda',
  imports: [
    InfoAgendamentoComponent,
    InfoAgendasComponent,
    InfoClienteComponent,
    InfoServicosComponent,
    IonButton,
    IonCard,
    IonIcon,
    PedidoComandaComponent,
    UtilsClickDirective,
    UtilsFormatarValorPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './cartao-comanda.component.html',
  styleUrl: './cartao-comanda.component.css',
})
export class CartaoComandaComponent {
  readonly comanda = input.required<Comanda>();
  readonly mostrarSituacao = input(false);
  /** Its number may be another tab's today. */
  readonly deOntem = input(false);
  /** What the establishment offers. */
  readonly agendamentos = input(false);
  readonly restaurantes = input(false);

  private readonly comandas = inject(GestaoComandasService);
  private readonly dias = inject(HojeService);
  private readonly formatar = inject(FormatarDados);
  private readonly i18n = inject(I18N);
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);

  protected readonly quitada = SituacoesComanda.Quitada;

  constructor() {
    addIcons({ add, cashOutline, eyeOutline });
  }

  /** The booking stays confirmed, whatever its time: the client waits until the tab is closed or paid. */
  protected async adicionarAgendamento(): Promise<void> {
    // Asked at the moment of the click and answered by the first value, so a later change of the
    // permission does not reopen or stop anything.
    const pode = await firstValueFrom(
      this.profissionais.possuiPermissao(PermissoesProfissional.agendaPodeAgendarHorarios),
    );
    if (!pode) {
      return this.modais.alerta(
        'Você não possui permissão para realizar esta operação!',
        'Permissão',
      );
    }
    // Read after the wait for the permission, so the booking gets the tab as the card holds it by
    // then.
    const { id, cliente, clienteNaoCadastrado } = this.comanda();
    // Start and end are the same moment and the duration is zero: at 00:05 the booking runs from
    // 00:05 to 00:05.
    const agora = this.hora();
    // The person for whom the tab is goes along as `extras`. Without a name the spread below adds
    // nothing, and the booking has no `extras` at all.
    const nomePessoa = clienteNaoCadastrado?.dependente;
    const estabelecimento = await firstValueFrom(this.permissoes.estabelecimento$);
    const dialogo = abrirAgendamento(this.modais, {
      estabelecimento: estabelecimento!,
      usuario: cliente,
      cliente: clienteNaoCadastrado,
      comanda: id,
      data: this.diaDoConsumo(),
      inicio: agora,
      termino: agora,
      duracao: '00:00',
      situacao: SituacoesAgendamento.Confirmado,
      ...(nomePessoa && { extras: { nomePessoa } }),
    });
    // Must come before the `await`: the watch lasts only as long as the dialog, so afterwards it
    // would have nothing left to watch.
    this.avisarSeFechar(dialogo);
    await dialogo;
  }

  protected adicionarPedido(): void {
    const { id: comanda, cliente, clienteNaoCadastrado } = this.comanda();
    const dialogo = abrirPedido(this.modais, {
      cliente,
      clienteNaoCadastrado,
      comanda,
      data: this.diaDoConsumo(),
    });
    // The promise of the dialog is not awaited here; it serves only to end the watch.
    this.avisarSeFechar(dialogo);
  }

  protected exibir(): void {
    void abrirDetalheComanda(this.modais, this.comanda());
  }

  protected receber(): void {
    void abrirFinanceiro(this.modais, { comanda: this.comanda().id });
  }

  /** Who stands at the till no longer sees what is added to a tab that a colleague has closed or deleted meanwhile. */
  private avisarSeFechar(dialogo: Promise<unknown>): void {
    const { id, situacao } = this.comanda();
    const { Fechada } = SituacoesComanda;
    // A tab that was already closed when the dialog opened would match the filter with its first
    // value and warn of something that nobody has just done.
    if (situacao === Fechada) return;
    this.comandas
      .obterComanda(id)
      .pipe(
        filter((atual) => !atual || atual.situacao === Fechada),
        take(1),
        takeUntil(dialogo),
      )
      .subscribe((atual) => {
        // Completes the sentence below: "fechar" if the tab is still there, "excluir" if it is
        // not.
        const feito = atual ? 'fechar' : 'excluir';
        void this.modais.alerta(
          `Outra pessoa acabou de ${feito} esta comanda! O que você salvar não aparecerá entre as abertas.`,
        );
      });
  }

  private diaDoConsumo(): string {
    // Day and time are taken anew at each call, because a card may stay on the screen past
    // midnight. An open tab of 2027-01-10 gives 2027-01-11 at 00:05, but its own day again at
    // 09:00.
    const [hoje, ontem] = [this.dias.hoje(), this.dias.ontem()];
    // This calls the imported rule, not the method of the same name, which is reached only through
    // `this`.
    return diaDoConsumo(this.comanda(), { hoje, ontem, hora: this.hora() });
  }

  private hora(): string {
    // The rule compares this as text with "06:00", which works only with two digits for the hour:
    // "9:00" would come after "10:00".
    return this.formatar.formatarData(this.i18n.obterHorarioAtual(), 'HH:mm');
  }
}
