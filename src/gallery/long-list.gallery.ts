/*
 * Puts ten thousand clients through a list that filters by name and phone as the search text
 * changes. The rows come from the clientes signal and the text from the texto signal. One button
 * swaps the whole array for another delivery, in which all objects are new but one name differs;
 * the other button puts a new client in front.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { UtilsLinhaDirective } from '../app/core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../app/core/display/utils-lista/utils-lista.component';
import { nomeCliente } from './demo-clients';

interface Cliente {
  id: number;
  nome: string;
  telefone: string;
  /**
   * Empty when there is nothing to note. The template then leaves the paragraph out, so rows
   * differ in height.
   */
  observacoes: string;
}

/**
 * The number stays at eight digits after the 9 for all ids used here, and the replacement puts a
 * hyphen before the last four: id 3 gives 80000111 and so "(11) 98000-0111". A remainder of 0 is
 * falsy, so ids 0, 7, 14 and so on get the note.
 */
const criarCliente = (id: number): Cliente => ({
  id,
  nome: nomeCliente(id),
  telefone: `(11) 9${8_000_0000 + id * 37}`.replace(/(\d{4})$/, '-$1'),
  observacoes: id % 7 ? '' : 'Prefere a Bia. Alérgica a amônia, avisar antes de cada coloração.',
});

/** A delivery of the server holds ten thousand new objects, also when one client has changed. */
const entrega = (mudado: string): Cliente[] =>
  Array.from({ length: 10_000 }, (_, id) => criarCliente(id)).with(3, {
    ...criarCliente(3),
    nome: mudado,
  });

@Component({
  selector: 'app-long-list-gallery',
  imports: [IonButton, IonItem, IonLabel, IonSearchbar, UtilsLinhaDirective, UtilsListaComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-button fill="clear" (click)="mudarUm()">Mudar um</ion-button>
    <ion-button fill="clear" (click)="inserir()">Um novo no início</ion-button>
    <ion-searchbar
      aria-label="Buscar"
      placeholder="Buscar..."
      [debounce]="0"
      (ionInput)="texto.set($event.detail.value ?? '')"
    />
    <utils-lista [busca]="texto()" [camposBusca]="['nome', 'telefone']">
      <ion-item *utilsLinha="let cliente of clientes()" button>
        <ion-label>
          <h3>{{ cliente.nome }}</h3>
          <p>{{ cliente.telefone }}</p>
          @if (cliente.observacoes) {
            <p>{{ cliente.observacoes }}</p>
          }
        </ion-label>
      </ion-item>
    </utils-lista>
  `,
  styles: `
    ion-searchbar {
      margin-bottom: 8px;
    }
  `,
})
export class LongListGalleryComponent {
  /**
   * Both deliveries are built once and kept, because mudarUm tells them apart by reference. Their
   * contents differ at index 3 alone.
   */
  private readonly entregas = [entrega('Márcio Araújo'), entrega('Márcio Mudou')];

  protected readonly texto = signal('');
  protected readonly clientes = signal(this.entregas[0]);

  /**
   * Switches between the two deliveries. After inserir the current array is neither of them, so
   * the comparison fails and the first delivery comes back without the inserted rows.
   */
  protected mudarUm(): void {
    this.clientes.update((atual) => this.entregas[atual === this.entregas[0] ? 1 : 0]);
  }

  /**
   * The ids run from 0 to length - 1, so the length is a free id: 10000 for the first insertion,
   * then 10001. A new array is needed because a signal compares by reference and would not notice
   * an insertion in place.
   */
  protected inserir(): void {
    this.clientes.update((clientes) => [criarCliente(clientes.length), ...clientes]);
  }
}
