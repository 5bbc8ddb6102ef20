import { ChangeDetectionStrategy, Component, computed, input, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { addIcons } from 'ionicons';
import { send } from 'ionicons/icons';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';

const MINIMO = 2;

/**
 * Where a chat message is typed. The chat around it does the sending. People write several in a row: so this is no form
 * like the others, which take nothing for a while after each press.
 */
@Component({
  selector: 'app-form-enviar-mensagem',
  imports: [BotaoIconeDirective, IonButton, IonTextarea],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-textarea
      aria-label="Mensagem"
      autoGrow
      [placeholder]="placeholder()"
      [rows]="1"
      [value]="mensagem()"
      (ionInput)="mensagem.set($event.detail.value ?? '')"
    />
    <ion-button
      icone="send"
      nome="Enviar"
      fill="solid"
      color="secondary"
      [disabled]="!podeEnviar()"
      (click)="salvarMensagem()"
    />
  `,
  styles: `
    :host {
      display: flex;
      align-items: end;
      gap: 8px;
    }
    ion-textarea {
      flex: 1;
      min-width: 0;
      max-height: 40vh;
      overflow-y: auto;
    }
    ion-button {
      flex: none;
      width: 48px;
      height: 48px;
      margin: 0;
      --border-radius: 50%;
      --padding-start: 0;
      --padding-end: 0;
      font-size: 0.78rem;
    }
  `,
})
export class FormEnviarMensagemComponent {
  readonly placeholder = input('');
  readonly salvar = output<string>();

  protected readonly mensagem = signal('');
  protected readonly podeEnviar = computed(() => this.mensagem().trim().length >= MINIMO);

  constructor() {
    addIcons({ send });
  }

  salvarMensagem(): void {
    if (!this.podeEnviar()) return;
    this.salvar.emit(this.mensagem());
    this.mensagem.set('');
  }
}
