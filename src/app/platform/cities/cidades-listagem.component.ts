/*
 * Feeds the city options to the shared list component, which gets its texts and the base path from
 * here.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CidadesService } from '../cidades.service';
import { ListaCadastrosComponent } from '../widgets/lista-cadastros.component';

@Component({
  selector: 'app-listagem',
  imports: [ListaCadastrosComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-lista-cadastros
      titulo="Cidades"
      divisor="Cidades cadastradas"
      vazio="Nenhuma cidade cadastrada até o momento!"
      caminho="/admin/cidades"
      [opcoes]="cidades()"
    />
  `,
})
export class CidadesListagemComponent {
  /**
   * Called without ids, so no city is filtered out; undefined until the options first arrive.
   */
  protected readonly cidades = toSignal(inject(CidadesService).obterTodasOpcoesCidades());
}
