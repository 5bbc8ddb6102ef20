/*
 * Shows the terms of an establishment and the checkbox that accepts them, or nothing at all when
 * there are none. Terms of the type Link get a button that opens their address through the store;
 * those of another type are rendered in place as HTML. The checkbox is the same for both and
 * writes to the form group, so opening the link is not a condition for ticking it.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { Store } from '@ngxs/store';
import { TipoTermosServicos } from '../../core/enums/estabelecimento';
import { AbrirEnderecoUrl } from '../../core/navigation/navegacao.actions';
import { FormCampoFormularioDirective } from '../../forms/form-campo-formulario.directive';
import { ConteudoVisualizarComponent } from '../../media/content/conteudo-visualizar/conteudo-visualizar.component';
import type { VisaoAgendeAgora } from './dados-agende-agora';
import type { FormularioAgendamento } from './solicitacao-agendamento.model';

/** The establishment's own terms, to be accepted with every booking. */
@Component({
  selector: 'app-secao-termos',
  imports: [
    ConteudoVisualizarComponent,
    FormCampoFormularioDirective,
    IonButton,
    IonCheckbox,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  styleUrl: './secoes.css',
  template: `
    @if (dados().termos; as termos) {
      <div [formGroup]="formulario()">
        @if (termos.tipo === Tipo.Link) {
          <ion-button expand="block" fill="outline" (click)="abrirLink(termos.link)">
            Visualizar Termos Uso / Serviços
          </ion-button>
        } @else {
          <conteudo-visualizar [html]="termos.texto" />
        }
        <ion-checkbox
          formControlName="termosServicos"
          formCampoFormulario
          labelPlacement="end"
          justify="start"
        >
          Eu li e concordo com os termos e condições acima
        </ion-checkbox>
      </div>
    }
  `,
})
export class SecaoTermosComponent {
  /**
   * While dados().termos is there, the group must hold a control named termosServicos, as the
   * template binds it by name and Angular throws when it is missing. Without terms the group is
   * not touched.
   */
  readonly formulario = input.required<FormularioAgendamento>();
  readonly dados = input.required<VisaoAgendeAgora>();

  /**
   * Puts the enum within reach of the template, which compares termos.tipo with it.
   */
  protected readonly Tipo = TipoTermosServicos;
  private readonly store = inject(Store);

  /**
   * Takes the link as it comes in the terms, where it may be missing. Null, undefined and an empty
   * string dispatch nothing, so the button then has no effect.
   */
  protected abrirLink(url: string | null | undefined): void {
    if (url) this.store.dispatch(new AbrirEnderecoUrl({ url }));
  }
}
