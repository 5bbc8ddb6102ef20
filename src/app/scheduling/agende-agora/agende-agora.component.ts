/*
 * Turns the filled-in booking form into a confirmed request and leads the customer to the
 * appointments. The form and its offers come from `DadosAgendeAgora`; this class handles the
 * press: confirm, send, then navigate or explain the failure. The hard case is a lost connection,
 * after which the booking may exist all the same. The screen then keeps waiting for that booking,
 * and `jaAgendado` stops further requests as soon as it turns up.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Store } from '@ngxs/store';
import { firstValueFrom, type Subscription } from 'rxjs';
import { ErroRequisicao } from '../../core/data/request';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { AceitacaoTermosService } from '../aceitacao-termos.service';
import { MeusHorariosService } from '../meus-horarios.service';
import { carregarConfirmacao, confirmarAgendamento } from '../modals';
import { AgendamentoExistente } from '../pedidos-abertos';
import { CampoInformativosAgendamentoComponent } from '../widgets/campo-informativos-agendamento/campo-informativos-agendamento.component';
import { TermosServicosComponent } from '../widgets/termos-servicos.component';
import { DadosAgendeAgora } from './dados-agende-agora';
import { SecaoParaQuemComponent } from './secao-para-quem.component';
import { SecaoFidelizacaoComponent } from './secao-fidelizacao.component';
import { SecaoHorarioComponent } from './secao-horario.component';
import { SecaoServicosComponent } from './secao-servicos.component';
import type { SolicitacaoAgendamento } from './solicitacao-agendamento.model';
import { prepararSolicitacao } from './solicitacao.rules';

/** A customer books: services, day and time on one page. */
@Component({
  selector: 'app-agende-agora',
  imports: [
    IMPORTS_FORMULARIO,
    AsyncPipe,
    CampoInformativosAgendamentoComponent,
    IonButton,
    IonContent,
    IonFooter,
    NavCabecalhoComponent,
    NavLinkDirective,
    SecaoParaQuemComponent,
    SecaoFidelizacaoComponent,
    SecaoHorarioComponent,
    SecaoServicosComponent,
    TermosServicosComponent,
  ],
  providers: [DadosAgendeAgora],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './agende-agora.component.html',
  styleUrl: './agende-agora.component.css',
})
export class AgendeAgoraComponent {
  private readonly store = inject(Store);
  private readonly modais = inject(ModaisService);
  private readonly aceitacao = inject(AceitacaoTermosService);
  private readonly meusHorarios = inject(MeusHorariosService);
  private readonly comLoading = comLoading();
  /**
   * Provided by the component itself, so each opened screen starts with its own form and loses it
   * on leaving.
   */
  private readonly dados = inject(DadosAgendeAgora);

  protected readonly formulario = this.dados.formulario;
  protected readonly usarCashback = this.dados.usarCashback;
  protected readonly dados$ = this.dados.dados$;
  protected readonly busca = this.dados.busca;

  /**
   * Kept as a field because `takeUntilDestroyed` is called long after construction, where it
   * cannot inject the reference itself.
   */
  private readonly destroyRef = inject(DestroyRef);
  /**
   * The wait for a booking whose answer was lost; at most one is kept, as the next attempt ends
   * it.
   */
  private semResposta?: Subscription;
  /** A request whose answer was lost turned out to be booked: the screen is being left for it. */
  private jaAgendado = false;

  constructor() {
    // Ahead of use: who loses the connection while choosing must still learn that nothing was booked.
    carregarConfirmacao().catch(() => undefined);
  }

  /**
   * Checks for an earlier booking twice, before and after the dialog, because it can turn up while
   * the customer is still reading.
   */
  protected async agendar(): Promise<void> {
    // A second press during a running request is ignored, so one confirmation cannot send two
    // requests.
    if (this.comLoading.ocupado()) return;
    const solicitacao = prepararSolicitacao(
      this.formulario.getRawValue() as SolicitacaoAgendamento,
    );
    const estabelecimento = solicitacao.estabelecimento!;
    // No dialog here: the booking exists, and a further press can only mean that the customer
    // wants to get on.
    if (this.jaAgendado) return this.abrirMeusHorarios(estabelecimento);
    if (!(await confirmarAgendamento(this.modais, solicitacao))) return;
    // The subscription that set the flag has already started the navigation, so nothing is left to
    // do.
    if (this.jaAgendado) return;

    // Ended only now: until the dialog was confirmed, the earlier booking still had to be able to
    // stop this one. From here on it must not lead the screen away in the middle of a new request.
    this.semResposta?.unsubscribe();
    const { termosServicos, ...pedido } = solicitacao;
    // The checkbox value never goes out as it is. If the terms were accepted, the result of
    // `registrar()` takes its place; otherwise this is `false`, and spreading it adds no field.
    const aceitacao = termosServicos === true && { termosServicos: this.aceitacao.registrar() };
    // True only if the request went through. A failure goes to `explicarFalha` and leaves the
    // screen where it is, unless the booking turns out to exist.
    const agendado = await this.comLoading(
      'Realizando agendamento...',
      async () => {
        await this.meusHorarios.realizarAgendamento({ ...pedido, ...aceitacao, estabelecimento });
        return true;
      },
      { aoFalhar: (erro) => this.explicarFalha(erro, estabelecimento) },
    );
    if (agendado) await this.abrirMeusHorarios(estabelecimento);
  }

  /**
   * Sorts failures by what they say about the booking: it exists already, it is unknown, or it was
   * refused. The error is shown in each case.
   */
  private async explicarFalha(erro: unknown, estabelecimento: string): Promise<void> {
    // An earlier request was booked after all. The screen goes to that appointment first, so the
    // message appears over the booking that it speaks of.
    if (erro instanceof AgendamentoExistente) {
      const caminho = `/e/${estabelecimento}/a/meus-horarios/${erro.agendamento.id}`;
      await firstValueFrom(this.store.dispatch(new NavegarPara({ caminho })));
    }
    if (erro instanceof ErroRequisicao) {
      // It may have been booked all the same.
      this.semResposta = this.meusHorarios
        .aguardarAgendamento(estabelecimento)
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe(() => {
          // Set before navigating, which takes a moment: a press in between must already find the
          // flag.
          this.jaAgendado = true;
          void this.abrirMeusHorarios(estabelecimento);
        });
    } else {
      // The server did answer, so what the form shows may be out of date, such as a price that
      // went from 50 to 60. The signal goes to the form data before the error is shown.
      this.dados.recusado$.next();
    }
    this.modais.mostrarErro(erro);
  }

  private async abrirMeusHorarios(estabelecimento: string): Promise<void> {
    const caminho = `/e/${estabelecimento}/a/meus-horarios`;
    await firstValueFrom(this.store.dispatch(new NavegarPara({ caminho, nivel: -1 })));
  }
}
