/*
 * Shows the dashboard of one establishment from the single object that `DadosPainel` emits. Below
 * the header nothing appears until the first value; then come the sections, or a message when
 * there is no establishment. Appointments need the administrator and the feature, orders need the
 * feature and a permission of their own but not the administrator, and the other two sections need
 * the administrator alone. An establishment without `admin` data is marked inactive, like one
 * whose `ativo` is false.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  addOutline,
  copyOutline,
  createOutline,
  eyeOffOutline,
  eyeOutline,
  gitBranchOutline,
  pencil,
} from 'ionicons/icons';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { VencimentoBoletoComponent } from '../../platform/widgets/vencimento-boleto.component';
import { DadosPainel } from './dados-painel';
import { SecaoAgendamentosComponent } from './secao-agendamentos/secao-agendamentos.component';
import { SecaoConfiguracoesComponent } from './secao-configuracoes/secao-configuracoes.component';
import { SecaoPedidosComponent } from './secao-pedidos/secao-pedidos.component';
import { SecaoPermissoesComponent } from './secao-permissoes/secao-permissoes.component';

/** Everything that is set up for one establishment, with the ways to change it. */
@Component({
  selector: 'app-detalhe',
  imports: [
    AsyncPipe,
    IonButton,
    IonContent,
    IonIcon,
    NavCabecalhoComponent,
    SecaoAgendamentosComponent,
    SecaoConfiguracoesComponent,
    SecaoPedidosComponent,
    SecaoPermissoesComponent,
    UtilsClickDirective,
    VencimentoBoletoComponent,
  ],
  providers: [DadosPainel],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho titulo="Estabelecimento" />
    <ion-content>
      @if (dados$ | async; as dados) {
        @if (dados.estabelecimento; as estabelecimento) {
          <div class="coluna">
            <app-vencimento-boleto [podeOcultar]="false" />
            <h2>
              {{ estabelecimento.nome }}{{ estabelecimento.admin?.ativo ? '' : ' (inativo)' }}
            </h2>
            <ion-button
              expand="block"
              fill="outline"
              (utilsClick)="copiarLinkCompartilhamento(estabelecimento.id)"
            >
              Copiar Link p/ Compartilhamento
              <ion-icon slot="end" name="copy-outline" aria-hidden="true" />
            </ion-button>
            @if (dados.administrador && dados.agendamentos) {
              <app-secao-agendamentos [dados]="dados" />
            }
            @if (dados.restaurantes && dados.restaurantesPodeEditarConfiguracoes) {
              <app-secao-pedidos [dados]="dados" />
            }
            @if (dados.administrador) {
              <app-secao-permissoes [dados]="dados" />
              <app-secao-configuracoes [dados]="dados" />
            }
          </div>
        } @else if (dados.naoEncontrado) {
          <p role="status">Estabelecimento não encontrado!</p>
        }
      }
    </ion-content>
  `,
  styles: `
    p {
      padding: 0 var(--espaco);
      text-align: center;
    }
    h2 {
      margin: 8px 0 0;
      font-size: 1.25rem;
      font-weight: 600;
      text-align: center;
    }
  `,
})
export class DetalheEstabelecimentoComponent {
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly modais = inject(ModaisService);

  /**
   * Comes from this component's own `providers`, so each opened page has its own instance. The
   * template subscribes once and passes the value down; another `async` in it would be another
   * subscription.
   */
  protected readonly dados$ = inject(DadosPainel).dados$;

  /**
   * Icons are registered for the whole app and looked up by name, `copyOutline` as `copy-outline`.
   * This template names only that one. Others serve components shown inside it: `add-outline` is
   * used by `ListaRegistrosComponent` and `create-outline` by `AtalhoComponent`. Before removing
   * one, search the sections too.
   */
  constructor() {
    addIcons({
      addOutline,
      copyOutline,
      createOutline,
      eyeOffOutline,
      eyeOutline,
      gitBranchOutline,
      pencil,
    });
  }

  protected async copiarLinkCompartilhamento(id: string): Promise<void> {
    // Awaited first because both the copied text and the message contain the link. When it fails,
    // nothing is copied and the error goes on to the caller.
    const link = await this.estabelecimentos.obterLinkLojasEstabelecimento(id);
    await this.modais.copiarTexto(link, `Link copiado!\n\n${link}`);
  }
}
