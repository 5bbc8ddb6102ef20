import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { FormFormularioDirective } from '../form-formulario.directive';

/**
 * The page of an edit screen: header, the fields in their card, the buttons at the bottom. A heading (`h2`) begins a
 * section, `form-colunas` puts short fields side by side where there is room.
 *
 *     <form-tela titulo="Mesa" [formGroup]="formulario" [carregando]="carregando()" (formSubmit)="salvar()">
 *       <form-linha rotulo="Nome">
 *         <ion-input formControlName="nome" formCampoFormulario />
 *       </form-linha>
 *       @if (guardado()) {
 *         <ion-button rodape fill="clear" color="danger" (utilsClick)="excluir()">Excluir</ion-button>
 *       }
 *     </form-tela>
 */
@Component({
  selector: 'form-tela',
  imports: [IonButton, IonCard, IonContent, IonFooter, IonSpinner, NavCabecalhoComponent],
  hostDirectives: [
    { directive: FormFormularioDirective, inputs: ['formGroup'], outputs: ['formSubmit'] },
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './form-tela.component.html',
  styleUrl: './form-tela.component.css',
})
export class FormTelaComponent {
  readonly titulo = input.required<string>();
  /** While the record is on its way its fields are neither seen nor reached. */
  readonly carregando = input(false, { transform: booleanAttribute });
  readonly acao = input('Salvar');
  /** While what the button began is under way: everything can be read, nothing changed or begun again. */
  readonly ocupado = input(false, { transform: booleanAttribute });
  /** Where somebody may look but not save. */
  readonly somenteLeitura = input(false, { transform: booleanAttribute });

  protected readonly formulario = inject(FormFormularioDirective);
}
