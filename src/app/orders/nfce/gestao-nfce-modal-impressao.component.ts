/*
 * Shows the ready-made HTML of an invoice in a sandboxed frame and prints that frame alone,
 * without the app around it. The markup runs from the input through a computed value into the
 * frame, and the print button reaches the same frame through a view query.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { printOutline } from 'ionicons/icons';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import type { NotaFiscalConsumidor } from '../../restaurant/nfce.model';

/** A tax invoice as it is printed. */
@Component({
  selector: 'app-gestao-nfce-modal-impressao',
  imports: [BotaoIconeDirective, IonButton, NavModalComponent, UtilsClickDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="NFC-e" fixo (sair)="fechar()()">
      <!-- Without "allow-scripts" nothing in the document runs. -->
      <iframe
        #quadro
        title="NFC-e"
        sandbox="allow-same-origin allow-modals"
        [srcdoc]="documento()"
      ></iframe>
      <ion-button icone="print-outline" nome="Imprimir" fill="solid" (utilsClick)="imprimir()" />
    </nav-modal>
  `,
  styles: `
    iframe {
      width: 100%;
      height: 100%;
      background: #fff;
      border: 0;
    }
    ion-button {
      position: absolute;
      inset: 8px 16px auto auto;
    }
  `,
})
export class GestaoNfceModalImpressaoComponent {
  /**
   * Static, so it can be read from the class before an instance exists.
   */
  static readonly classeModal = 'app-gestao-nfce-modal-impressao alto';

  readonly nfce = input.required<NotaFiscalConsumidor>();
  readonly fechar = input.required<FecharModal<never>>();

  private readonly sanitizer = inject(DomSanitizer);
  /**
   * A required query throws when read before the view exists; here it is read only on a press of
   * the button.
   */
  private readonly quadro = viewChild.required<ElementRef<HTMLIFrameElement>>('quadro');

  /**
   * Angular's own HTML sanitizer would strip styles and so alter the printed layout; this passes
   * the markup on unchanged. That scripts stay idle rests on the sandbox of the frame alone.
   */
  protected readonly documento = computed(() =>
    this.sanitizer.bypassSecurityTrustHtml(this.nfce().info?.htmlDanfe ?? ''),
  );

  constructor() {
    addIcons({ printOutline });
  }

  protected imprimir(): void {
    // Calling print on the frame from outside needs "allow-same-origin", and its print dialog
    // needs "allow-modals". Without a window nothing happens.
    const janela = this.quadro().nativeElement.contentWindow;
    janela?.focus();
    janela?.print();
  }
}
