/*
 * Lists the conversations with clients and opens a chat with any client picked in a search field.
 * The field works as a trigger and not as stored input: a choice starts the navigation and is
 * wiped at once. The listed conversations and the establishment reach the template together
 * through dados$.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { FormUtils } from '../../core/utils/form-utils';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoAutocompleteComponent } from '../../forms/form-campo-autocomplete/form-campo-autocomplete.component';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { ClientesService } from '../clientes.service';

/** The clients who have a conversation with the establishment; any client with the app can be written to. */
@Component({
  selector: 'app-listagem',
  imports: [
    AsyncPipe,
    FormCampoAutocompleteComponent,
    ImagemComponent,
    IonContent,
    IonItem,
    IonToolbar,
    NavCabecalhoComponent,
    NavLinkDirective,
    ReactiveFormsModule,
    UtilsFormatarDataPipe,
    UtilsLinhaDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './listagem-conversas.component.html',
  styleUrl: './listagem-conversas.component.css',
})
export class ListagemConversasComponent {
  private readonly clientes = inject(ClientesService);
  private readonly store = inject(Store);

  /**
   * Holds the picked client for no longer than it takes to open the chat; null is its resting
   * state.
   */
  protected readonly cCliente = new FormControl<Opcao<string> | null>(null);
  /**
   * somenteCadastrados narrows the search, as a chat needs a client who has the app.
   */
  protected readonly buscarCliente = this.clientes.buscaClientes({ somenteCadastrados: true });

  protected readonly dados$ = inject(FormUtils).combineLatestObj({
    conversas: this.clientes.obterConversasClientes(),
    e: this.clientes.estabelecimento$,
  });

  /**
   * The subscription is made in the constructor because takeUntilDestroyed without an argument
   * needs the injection context. It ends the subscription together with the component.
   */
  constructor() {
    // valueChanges does not give the initial null, but clearing the field by hand does give one;
    // the check on cliente keeps that from opening a chat.
    this.cCliente.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((cliente) => cliente && void this.abrirChat(cliente.valor));
  }

  private async abrirChat(cliente: string): Promise<void> {
    // Takes the establishment's current id, or waits for the first one, and does not stay
    // subscribed.
    const e = await firstValueFrom(this.clientes.estabelecimento$);
    // With establishment "e1" and client "c1" the path is /e/e1/mensagens/c1.
    this.store.dispatch(new NavegarPara({ caminho: `/e/${e}/mensagens/${cliente}` }));
    // Emptied so that the field is free for another choice when the user comes back, the same
    // client included. emitEvent: false keeps the reset from running through the subscription
    // above.
    this.cCliente.reset(null, { emitEvent: false });
  }
}
