import { ChangeDetectionStrategy, Component, computed, signal } from '@angular/core';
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
  observacoes: string;
}

const criarCliente = (id: number): Cliente => ({
  id,
  nome: nomeCliente(id),
  telefone: `(11) 9${8_000_0000 + id * 37}`.replace(/(\d{4})$/, '-$1'),
  observacoes: id % 7 ? '' : 'Prefere a Bia. Alérgica a amônia, avisar antes de cada coloração.',
});

@Component({
  selector: 'app-rows-gallery',
  imports: [IonButton, IonItem, IonLabel, IonSearchbar, UtilsLinhaDirective, UtilsListaComponent],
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
      <ion-item *utilsLinha="let cliente of poucos; grupo: inicial" button>
        <ion-label>{{ cliente.nome }}</ion-label>
      </ion-item>
    </utils-lista>

    <h2>Dez mil</h2>
    <ion-button id="mudar" (click)="mudarUm()">Mudar um</ion-button>
    <ion-button id="inserir" (click)="inserir()">Um novo no início</ion-button>
    <ion-searchbar
      aria-label="Buscar"
      placeholder="Buscar..."
      [debounce]="0"
      (ionInput)="texto.set($event.detail.value ?? '')"
    />
    <utils-lista id="muitos" [busca]="texto()" [camposBusca]="['nome', 'telefone']">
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
})
export class RowsGalleryComponent {
  protected readonly nada: string[] | null = null;
  protected readonly texto = signal('');
  protected readonly clientes = signal(Array.from({ length: 10_000 }, (_, i) => criarCliente(i)));
  protected readonly poucos = [...this.clientes().slice(0, 9)].sort((a, b) =>
    a.nome.localeCompare(b.nome),
  );
  protected readonly inicial = ({ nome }: Cliente) => nome[0];
  private readonly proximo = computed(() => this.clientes().length);

  /** As a delivery of the server: all records are new objects, one is different. */
  protected mudarUm(): void {
    this.clientes.update((clientes) =>
      clientes.map((cliente, i) => ({ ...cliente, nome: i === 3 ? 'Zélia Mudou' : cliente.nome })),
    );
  }

  protected inserir(): void {
    this.clientes.update((clientes) => [criarCliente(this.proximo()), ...clientes]);
  }
}
