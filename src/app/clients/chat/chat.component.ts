/*
 * Joins the conversation's data to the screen. The client comes from the route, `DadosChat`
 * supplies the reader and the messages and marks them as read, and this component adds the
 * scrolling and the sending. A message that is sent is not put into the list here; it shows up
 * once the data stream brings it.
 */
import { AsyncPipe } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  effect,
  ElementRef,
  inject,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { firstValueFrom } from 'rxjs';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { ClientesService } from '../clientes.service';
import { ehDoEstabelecimento, novaMensagem, referenciaDaRota } from '../conversa.rules';
import type { Mensagem } from '../mensagem.model';
import { CabecalhoClienteComponent } from '../widgets/cabecalho-cliente.component';
import { DadosChat } from './dados-chat';
import { FormEnviarMensagemComponent } from './form-enviar-mensagem.component';
import { MensagemComponent } from './mensagem.component';
import { ReferenciaComponent } from './referencia.component';

/** The conversation between a client and the establishment, for both sides. */
@Component({
  selector: 'app-chat',
  imports: [
    AsyncPipe,
    CabecalhoClienteComponent,
    FormEnviarMensagemComponent,
    IonContent,
    IonFooter,
    IonToolbar,
    MensagemComponent,
    NavCabecalhoComponent,
    ReferenciaComponent,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './chat.component.html',
  styleUrl: './chat.component.css',
})
export class ChatComponent {
  private readonly clientes = inject(ClientesService);
  private readonly parametros = inject(ActivatedRoute).snapshot.params;
  protected readonly cliente = this.parametros['cliente'] as string;
  /**
   * Has to be created while the component is being built, because `DadosChat` calls `inject`, and
   * below `cliente`, which it is given.
   */
  private readonly chat = new DadosChat(this.cliente);

  /**
   * What the conversation was opened about, taken from the route once and attached to every
   * message sent from this screen.
   */
  protected readonly ref = referenciaDaRota(this.parametros['tipo'], this.parametros['id']);
  protected readonly dados$ = this.chat.dados$;

  private readonly conteudo = viewChild(IonContent);
  private readonly lista = viewChild<ElementRef<HTMLElement>>('lista');

  constructor() {
    // The marking happens inside the stream, so it needs a subscriber although no value is used.
    // It ends with the component.
    this.chat.leitura$.pipe(takeUntilDestroyed()).subscribe();
    // Down to the newest with each message, and once more when what it is about has arrived.
    effect((limpar) => {
      // The list may not be rendered yet on the first run. Reading it as a signal makes the effect
      // run again once it appears.
      const lista = this.lista()?.nativeElement;
      if (!lista) return;
      // An observer reports once as soon as it starts, which brings the first scroll, and then
      // whenever the list changes its size. The 300 is the length of the scroll in milliseconds.
      const observador = new ResizeObserver(() =>
        this.conteudo()
          ?.scrollToBottom(300)
          .catch(() => undefined),
      );
      observador.observe(lista);
      // Runs before the effect repeats and when the component goes, so an old list is not watched
      // any longer.
      limpar(() => observador.disconnect());
    });
  }

  protected propria(mensagem: Mensagem, estabelecimento: boolean | undefined): boolean {
    // Compares sides, not people: for the staff, a message by any colleague counts as their own,
    // while one by the client does not.
    return ehDoEstabelecimento(mensagem, this.cliente) === estabelecimento;
  }

  protected async enviarMensagem(texto: string): Promise<void> {
    // Waits for the first known reader, so a message sent while the rights are still loading is
    // not turned away too early. Null means neither the client nor the staff, and nothing is
    // written.
    const leitor = await firstValueFrom(this.chat.leitor$);
    if (!leitor) {
      console.warn('Não foi possivel enviar a mensagem!');
      return;
    }
    await this.clientes.adicionarMensagemCliente(
      this.cliente,
      novaMensagem(texto, leitor.usuario, this.cliente, this.ref),
    );
  }
}
