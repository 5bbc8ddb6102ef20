/*
 * Feeds the category options to the shared list component, which gets its texts and the base path
 * from here.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CategoriasService } from '../categorias.service';
import { ListaCadastrosComponent } from '../widgets/lista-cadastros.component';

@Component({
  selector: 'app-listagem',
  imports: [ListaCadastrosComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-lista-cadastros
      titulo="Categorias"
      divisor="Categorias cadastradas"
      vazio="Nenhuma categoria cadastrada até o momento!"
      caminho="/admin/categorias"
      [opcoes]="categorias()"
    />
  `,
})
export class CategoriasListagemComponent {
  /**
   * Undefined until the options first arrive; toSignal ends the subscription when the component is
   * destroyed.
   */
  protected readonly categorias = toSignal(inject(CategoriasService).obterTodasOpcoesCategorias());
}
