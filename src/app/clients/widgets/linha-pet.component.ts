import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import type { Pet } from '../pet.model';

/** A pet in a list; what else belongs to the row stands below its name. */
@Component({
  selector: 'app-linha-pet',
  imports: [ImagemComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-imagem class="avatar cover" iconePadrao="assets/pets.svg" [imagem]="pet().foto" />
    <div>
      <strong>{{ pet().nome }}</strong>
      @if (comRaca() && pet().raca; as raca) {
        ({{ raca }})
      }
      <div><ng-content /></div>
    </div>
  `,
  styleUrl: './linhas.css',
})
export class LinhaPetComponent {
  readonly pet = input.required<Pet>();
  /** The breed beside the name. */
  readonly comRaca = input(false, { transform: booleanAttribute });
}
