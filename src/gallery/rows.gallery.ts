/*
 * Shows one list component in its loading, empty and failed states, and then with rows grouped by
 * initial.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { UtilsLinhaDirective } from '../app/core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../app/core/display/utils-lista/utils-lista.component';

@Component({
  selector: 'app-rows-gallery',
  imports: [IonButton, IonItem, IonLabel, UtilsLinhaDirective, UtilsListaComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <h2>Carregando, vazia, falhou</h2>
    <utils-lista
      ><p *utilsLinha="let item of nada">{{ item }}</p></utils-lista
    >
    <br />
    <utils-lista vazio="Nenhum cliente cadastrado!">
      <p *utilsLinha="let item of []">{{ item }}</p>
      <ion-button vazio>Adicionar o primeiro</ion-button>
    </utils-lista>
    <br />
    <utils-lista falhou
      ><p *utilsLinha="let item of nada">{{ item }}</p></utils-lista
    >

    <h2>Por inicial</h2>
    <utils-lista>
      <ion-item *utilsLinha="let cliente of clientes; grupo: inicial" button>
        <ion-label>{{ cliente.nome }}</ion-label>
      </ion-item>
    </utils-lista>
  `,
})
export class RowsGalleryComponent {
  /**
   * Null means that no rows have arrived, unlike the empty array of the second list; the failed
   * list has null too and differs by its falhou attribute.
   */
  protected readonly nada: string[] | null = null;
  /**
   * Names with the same initial stand together: A, A, B, C, C make three groups. The index serves
   * as id.
   */
  protected readonly clientes = ['Ana', 'Aline', 'Bia', 'Caetano', 'Célia'].map((nome, id) => ({
    id,
    nome,
  }));
  /**
   * An arrow function, because the template hands it over as a value for the list to call.
   */
  protected readonly inicial = ({ nome }: { nome: string }) => nome[0];
}
