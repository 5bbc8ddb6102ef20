/*
 * Shows the terms of use with the date of their last change. The configuration service delivers
 * them as a stream, which a signal hands to the template. The header stands from the start; date,
 * text and closing line appear together once a value has come.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { ConteudoVisualizarComponent } from '../../media/content/conteudo-visualizar/conteudo-visualizar.component';
import { ConfiguracoesService } from '../../platform/configuracoes.service';

/** The platform's terms of use, for everybody. */
@Component({
  selector: 'app-privacidade',
  imports: [
    ConteudoVisualizarComponent,
    IonCard,
    IonContent,
    NavCabecalhoComponent,
    UtilsFormatarDataPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho titulo="TARVO" />
    <ion-content>
      @if (termos(); as termos) {
        <div class="coluna">
          <p class="data">
            <strong>Ultima atualização:</strong>
            {{ termos.dataAtualizacao | utilsFormatarData: 'dd / MMMM / yy HH:mm' }}
          </p>
          <ion-card>
            <conteudo-visualizar [html]="termos.texto" />
          </ion-card>
          <p class="data">Movrel Aplicativos & Soluções agradece a sua confiança.</p>
        </div>
      }
    </ion-content>
  `,
  styleUrl: '../account/account.css',
  styles: `
    .data {
      margin: 0;
      color: var(--ion-color-medium);
      font-size: 0.875rem;
    }
  `,
})
export class PrivacidadeComponent {
  /**
   * Subscribes when the component is created and unsubscribes when it is destroyed. Without an
   * initial value the signal is undefined until the first emission, which is why the template
   * wraps everything below the header in a condition.
   */
  protected readonly termos = toSignal(inject(ConfiguracoesService).obterConfigTermosUso());
}
