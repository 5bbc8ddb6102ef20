/*
 * Renders one assessment from a single input: when it was made, by whom, the diagnosis, the main
 * complaint and the images. The professional comes as an Observable read through the async pipe,
 * so the other fields show without waiting and the name is left out until a value arrives.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { AvaliacaoComProfissional } from '../../clients/avaliacao.model';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsObjToArrayPipe } from '../../core/display/utils-obj-to-array.pipe';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';

/** An assessment of the customer. */
@Component({
  selector: 'app-linha-avaliacao',
  imports: [AsyncPipe, ImagemComponent, UtilsFormatarDataPipe, UtilsObjToArrayPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div>{{ avaliacao().dataAvaliacao | utilsFormatarData: 'dd/MM/yyyy HH:mm' }}</div>
    @if (avaliacao().profissional$ | async; as profissional) {
      <strong>{{ profissional.nome }}</strong>
    }
    <strong class="texto">{{ avaliacao().diagnostico }}</strong>
    <div class="texto">{{ avaliacao().queixaPrincipal }}</div>
    <div class="imagens">
      @for (imagem of avaliacao().imagens | utilsObjToArray; track $index) {
        <app-imagem class="thumb" imagemComZoom [imagem]="imagem" />
      }
    </div>
  `,
  styleUrl: './linhas.css',
})
export class LinhaAvaliacaoComponent {
  /**
   * A signal input under OnPush: pass a new object to update the row, since a change inside the
   * same object goes unnoticed.
   */
  readonly avaliacao = input.required<AvaliacaoComProfissional>();
}
