/*
 * Shows a printed ticket and the printer page side by side with sample data, with no device behind
 * them. One order is composed into one ticket when the component is created, and both previews
 * draw that same document, at 58 and 80 mm. Below them the page component runs in an injector made
 * here, so its plugin calls reach the in-memory object of criarPlugin instead of hardware.
 */
import { NgComponentOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  createEnvironmentInjector,
  EnvironmentInjector,
  inject,
} from '@angular/core';
import { provideStates } from '@ngxs/store';
import { TipoImpressao } from '../app/core/enums/restaurante';
import { FormatarDados } from '../app/core/format/formatar-dados';
import { Impressora } from '../app/media/printer/impressora.service';
import { ImpressoraState } from '../app/media/printer/impressora.state';
import { ImpressoraComponent } from '../app/media/printer/impressora/impressora.component';
import {
  type DispositivoImpressora,
  PLUGIN_IMPRESSORA,
  type PluginImpressora,
} from '../app/media/printer/plugin-impressora';
import type { Pedido } from '../app/restaurant/pedido.model';
import { comporTickets } from '../app/restaurant/ticket.rules';
import { TicketPreviewComponent } from './ticket-preview.component';

const ingrediente = (nome: string, quantidade: number) => ({
  id: nome,
  nome,
  quantidade,
  valor: 0,
});

/**
 * The total is written by hand and must follow the items: 64.5 for the pizza, 2 x 10 = 20 for the
 * juice and 8 for the delivery make 92.5.
 */
const PEDIDO: Pedido = {
  id: 'p',
  numero: 184,
  cliente: 'ana',
  formaRetirada: 'Tele Entrega',
  teleEntrega: {
    endereco: {
      endereco: 'Rua das Palmeiras, 1250, apartamento 42, Jardim São José',
      pontoReferencia: 'Em frente à praça',
    },
    formaPagamento: 'Dinheiro',
  },
  observacoes: 'Tocar o interfone',
  valor: 92.5,
  fidelizacao: { pontos: -5 },
  itens: {
    1: {
      id: '1',
      nomeCategoria: 'Pizzas',
      nome: 'Pizza grande',
      variacao: 'Massa fina',
      valor: 64.5,
      sabores: [
        { id: 'c', nome: 'Calabresa', ingredientes: [ingrediente('Cebola', 0)] },
        { id: 'q', nome: 'Quatro queijos', ingredientes: [ingrediente('Gorgonzola', 3)] },
      ],
    },
    2: {
      id: '2',
      nomeCategoria: 'Bebidas',
      nome: 'Suco de maracujá',
      quantidade: 2,
      valor: 10,
      total: 20,
      observacoes: 'Sem açúcar',
    },
    3: { id: '3', categoria: 'tele-entrega', nome: 'Jardim São José', valor: 8 },
  },
};

/** Two paired printers, of which the second is switched off. */
function criarPlugin(): PluginImpressora {
  // The order matters: conectar accepts the printer at index 0 and refuses any other id.
  const pareados = [
    { id: '66:12:9A:00:41:0C', nome: 'Balcão' },
    { id: '66:12:9A:00:77:E2', nome: 'Cozinha' },
  ];
  // Kept in the closure, so each plugin that the factory makes starts with no connection.
  let conectados: DispositivoImpressora[] = [];
  // Used for the calls that change nothing here: they resolve at once, so imprimir succeeds even
  // with no printer connected.
  const feito = async () => undefined;
  return {
    listarPareados: async () => ({ dispositivos: pareados }),
    listarConectados: async () => ({ dispositivos: conectados }),
    conectar: async ({ id }) => {
      // Inside an async function this becomes a rejected promise. It comes before the assignment,
      // so a failed attempt on the second printer leaves an existing connection to the first in
      // place.
      if (id !== pareados[0].id) throw new Error('switched off');
      conectados = [pareados[0]];
    },
    // Assigns a new array instead of emptying the old one, so a list that listarConectados gave
    // out earlier keeps its content.
    desconectar: async () => {
      conectados = [];
    },
    conectarAutomaticamente: feito,
    definirLargura: feito,
    imprimir: feito,
  };
}

@Component({
  selector: 'app-printer-gallery',
  imports: [NgComponentOutlet, TicketPreviewComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="tickets">
      @for (papel of [58, 80]; track papel) {
        <figure>
          <figcaption>{{ papel }} mm</figcaption>
          <app-ticket-preview [documento]="ticket" [papel]="papel" />
        </figure>
      }
    </div>
    <div class="pagina">
      <ng-container [ngComponentOutlet]="pagina" [ngComponentOutletInjector]="injector" />
    </div>
  `,
  styles: `
    .tickets {
      display: flex;
      flex-wrap: wrap;
      gap: 24px;
      align-items: flex-start;
    }
    figure {
      margin: 0;
    }
    .pagina {
      position: relative;
      display: flex;
      flex-direction: column;
      height: 640px;
      margin-top: 24px;
      border: 1px solid var(--ion-border-color);
    }
    .pagina ::ng-deep app-impressora {
      display: flex;
      flex: 1;
      flex-direction: column;
    }
  `,
})
export class PrinterGalleryComponent {
  protected readonly pagina = ImpressoraComponent;
  /**
   * A child of the current environment injector: the service, the plugin and the state are found
   * here, everything else in the parent, which must already hold the NGXS store that provideStates
   * adds to. The field initialiser is an injection context, which both inject calls in this class
   * need.
   */
  protected readonly injector = createEnvironmentInjector(
    [
      Impressora,
      { provide: PLUGIN_IMPRESSORA, useFactory: criarPlugin },
      provideStates([ImpressoraState]),
    ],
    inject(EnvironmentInjector),
  );
  /**
   * The rules give a list of tickets, of which the first is previewed. The clock is a fixed moment
   * (month 0 is January), so the ticket reads the same on each visit.
   */
  protected readonly ticket = comporTickets(
    {
      trabalho: { id: 't', data: null!, pedido: 'p', tipo: TipoImpressao.Completa },
      pedido: PEDIDO,
      config: {
        imprimeTelefone: true,
        cabecalho: 'Rua do Comércio, 10|Centro',
        rodape: 'Obrigado pela preferência!',
      },
      agora: new Date(2027, 0, 14, 20, 15),
      estabelecimento: 'Cantina da Serra',
      cliente: { nome: 'Ana Conceição', telefone: '+5554999990001' },
      combos: {},
    },
    inject(FormatarDados),
  )[0];
}
