/*
 * Edits the ingredient rows of a record as form groups, one for each ingredient taken. Options not
 * used yet are offered as `candidatos`; picking one pushes a group onto the inherited `itens`, and
 * `criarLinha` fills it with the numbers of that ingredient. The inherited `linhas` is read back
 * to leave out what is taken, so rows and candidates follow each other. The options have to be
 * there when a row is created, since its numbers are worked out once and then belong to its
 * controls.
 */
import { ChangeDetectionStrategy, Component, computed, input, signal } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsLinhaDirective } from '../../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../../core/display/utils-lista/utils-lista.component';
import { FormBotoesOrdemCamposComponent } from '../../../forms/form-botoes-ordem-campos/form-botoes-ordem-campos.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoQuantidadeComponent } from '../../../forms/form-campo-quantidade/form-campo-quantidade.component';
import { FormFormularioDirective } from '../../../forms/form-formulario.directive';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { ModalLinhas } from '../../../forms/modal-linhas';
import type { LinhaIngrediente } from '../../../restaurant/cardapio.model';
import { linhaCompleta, type OpcaoIngrediente } from '../../../restaurant/cardapio.rules';

/** Which ingredients, how few and how many of each, and for how much. */
@Component({
  selector: 'app-modal-campo-edicao-ingredientes',
  imports: [
    FormBotoesOrdemCamposComponent,
    FormCampoNumericoComponent,
    FormCampoQuantidadeComponent,
    FormFormularioDirective,
    IMPORTS_EDICAO,
    IonIcon,
    IonItem,
    IonSearchbar,
    NavModalComponent,
    UtilsLinhaDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-campo-edicao-ingredientes.component.html',
  styles: `
    fieldset {
      margin: 0 0 var(--espaco);
      padding: 0 0 8px;
      border: 0;
      border-bottom: 1px solid var(--ion-border-color);
    }
    legend {
      padding: 0;
      margin-bottom: 8px;
      font-weight: 600;
    }
    .numeros {
      display: grid;
      grid-template-columns: 1fr 1fr 2fr;
      gap: 8px;
    }
    section {
      max-width: var(--largura);
      margin: 0 auto;
      padding: 0 var(--espaco) var(--espaco);
    }
    h2 {
      margin: 8px 0;
      font-size: 1.0625rem;
      font-weight: 600;
    }
    utils-lista {
      margin-top: 8px;
    }
  `,
})
export class ModalCampoEdicaoIngredientesComponent extends ModalLinhas<LinhaIngrediente> {
  readonly opcoes = input<readonly OpcaoIngrediente[]>([]);

  /**
   * `candidatos` does not read this text: it leaves out only what is taken, whatever is being
   * searched for.
   */
  protected readonly busca = signal('');
  protected readonly semIngrediente =
    'Nenhum ingrediente econtrado para o critério de busca informado!';
  /**
   * Serves both the names on show and the defaults of a new row, so neither has to search the
   * whole list.
   */
  private readonly porId = computed(
    () => new Map(this.opcoes().map((opcao) => [opcao.valor, opcao])),
  );
  /** Those that are not in the list yet. */
  protected readonly candidatos = computed(() => {
    // With options a, b and c and one row for b, a and c are left. This is what keeps an
    // ingredient from being offered twice.
    const usados = new Set(this.linhas().map((linha) => linha.value.id));
    return this.opcoes().filter(({ valor }) => !usados.has(valor));
  });

  constructor() {
    super();
    addIcons({ add });
  }

  protected nomeDe(id: string): string {
    // The empty text stands in for an ingredient that is not among the options.
    return this.porId().get(id)?.label ?? '';
  }

  protected adicionarItemOpcao({ valor }: OpcaoIngrediente): void {
    // Only the id is given: `criarLinha` takes the rest from the option, so a new row starts with
    // what the ingredient itself says.
    this.itens.push(this.criarLinha({ id: valor }));
  }

  protected limpar(): void {
    // Closes as a save without data, not as a cancel: the field that opened the dialog then sets
    // its value to null, whereas another role would leave the old rows in place.
    void this.fechar()({ role: 'salvar', data: null });
  }

  protected override criarLinha(linha: LinhaIngrediente = { id: '' }) {
    // A stored row may lack numbers, so it is completed from its option before the controls are
    // made. The default row with an empty id serves calls without an argument.
    const { id, min, max, valor } = linhaCompleta(linha, this.porId().get(linha.id));
    return new FormGroup({
      id: new FormControl(id),
      min: new FormControl(min),
      max: new FormControl(max),
      valor: new FormControl(valor, Validators.min(0)),
    });
  }
}
