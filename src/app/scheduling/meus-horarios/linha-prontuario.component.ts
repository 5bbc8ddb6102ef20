/*
 * Renders one record of a visit: the booking it belongs to, its text with links, and its images.
 * The images pass through a pipe that turns them into an array for the loop, which tracks them by
 * position.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { Prontuario } from '../../clients/prontuario.model';
import { UtilsObjToArrayPipe } from '../../core/display/utils-obj-to-array.pipe';
import { ExibirTextoLinksComponent } from '../../media/content/exibir-texto-links/exibir-texto-links.component';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { InfoAgendamentosComponent } from '../widgets/info-agendamentos.component';

/** What was written down at a booking, below the booking itself. */
@Component({
  selector: 'app-linha-prontuario',
  imports: [
    ExibirTextoLinksComponent,
    ImagemComponent,
    InfoAgendamentosComponent,
    UtilsObjToArrayPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-info-agendamentos label="" [agendamentos]="[prontuario().id]" [mostrarValor]="false" />
    <app-exibir-texto-links [texto]="prontuario().descricao" />
    <div class="imagens">
      @for (imagem of prontuario().imagens | utilsObjToArray; track $index) {
        <app-imagem class="thumb" imagemComZoom [imagem]="imagem" />
      }
    </div>
  `,
  styleUrl: './linhas.css',
})
export class LinhaProntuarioComponent {
  /**
   * Its id is also handed on as the id of the booking, so a record has to be stored under the same
   * id as its visit.
   */
  readonly prontuario = input.required<Prontuario>();
}
