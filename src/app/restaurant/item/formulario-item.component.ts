/*
 * Shows an item and the fields to choose from it, on top of the state that a MontagemItem holds.
 * It does not provide that object itself, so a component above it must, and both then read and
 * change the same form. Submitting begins outside: the host calls `submeter`, the form directive
 * takes over, and `enviar` tells the host to go on.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { FormCampoQuantidadeComponent } from '../../forms/form-campo-quantidade/form-campo-quantidade.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { ExibirTextoLinksComponent } from '../../media/content/exibir-texto-links/exibir-texto-links.component';
import { ArqSliderComponent } from '../../media/files/arq-slider/arq-slider.component';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { CampoIngredientesComponent } from '../widgets/campo-ingredientes.component';
import { CampoVariacoesComponent } from '../widgets/campo-variacoes.component';
import { CampoCombosComponent } from './campo-combos.component';
import { CampoSaboresComponent } from './campo-sabores.component';
import { MontagemItem } from './montagem-item';

/** What an item of the menu is, and what can be chosen of it. */
@Component({
  selector: 'app-formulario-item',
  imports: [
    IMPORTS_FORMULARIO,
    ArqSliderComponent,
    CampoCombosComponent,
    CampoIngredientesComponent,
    CampoSaboresComponent,
    CampoVariacoesComponent,
    ExibirTextoLinksComponent,
    FormCampoQuantidadeComponent,
    ImagemComponent,
    IonCard,
    IonTextarea,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './formulario-item.component.html',
  styleUrl: './formulario-item.component.css',
})
export class FormularioItemComponent {
  /** For the staff, who may note anything, and sell what is counted as sold out. */
  readonly equipe = input(false, { transform: booleanAttribute });
  /** Nothing can be chosen. */
  readonly somenteExibir = input(false, { transform: booleanAttribute });
  readonly enviar = output<void>();

  protected readonly montagem = inject(MontagemItem);
  /**
   * Undefined until the view has been drawn, hence the optional call in `submeter`, which does
   * nothing before that.
   */
  private readonly form = viewChild(FormFormularioDirective);

  protected readonly foto = computed(() => {
    // The item's own picture goes before that of its category. Before the menu has arrived both
    // are missing, and there is no picture.
    const avatar = this.montagem.no()?.avatar ?? this.montagem.categoria()?.avatar;
    // A picture may be a plain string or an object; the string is wrapped, so that the template
    // has one shape to deal with.
    return typeof avatar === 'string' ? { url: avatar } : avatar;
  });

  /** Emits `enviar`, or leads to what is missing. */
  submeter(): void {
    this.form()?.triggerSubmit();
  }
}
