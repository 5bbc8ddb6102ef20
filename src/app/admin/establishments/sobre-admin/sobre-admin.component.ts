/*
 * Edits the single page that an establishment has about itself, with a title, content and a switch
 * for showing it. The inherited helpers supply the establishment's id for reading and the
 * arguments for saving and deleting; this class only connects them to the service.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import type { Conteudo } from '../../../core/content/bloco-conteudo.model';
import type { SobreEstabelecimento } from '../../../core/establishment/estabelecimento.model';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { escolha } from '../../../forms/escolha';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ConteudoCampoConteudoComponent } from '../../../media/content/conteudo-campo-conteudo/conteudo-campo-conteudo.component';

/** The page on which an establishment tells its customers about itself. */
@Component({
  selector: 'app-sobre',
  imports: [ConteudoCampoConteudoComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './sobre-admin.component.html',
})
export class SobreAdminComponent extends TelaEdicao<SobreEstabelecimento> {
  private readonly estabelecimentos = inject(EstabelecimentosService);

  /**
   * An establishment with no page yet starts with a title and with ativo true, so only the content
   * is missing before the form is valid.
   */
  readonly formulario = new FormGroup({
    titulo: new FormControl<string | null>('Sobre', Validators.required),
    conteudo: new FormControl<Conteudo | null>(null, Validators.required),
    ativo: escolha<boolean>(true, Validators.required),
  });

  protected readonly dados$ = this.formUtils.combineLatestObj({
    sobre: this.lerDoEstabelecimento((id) => this.estabelecimentos.obterSobre(id)),
  });

  protected salvar() {
    // The page is saved under the current establishment's id, which must be set by then: the
    // assertion does not check it at run time.
    return this.salvarDocumento((sobre) =>
      this.estabelecimentos.salvarSobre(this.estabelecimento!, sobre),
    );
  }

  protected excluir() {
    // The deletion is handed over as a callback, so the base class decides when to run it and with
    // which id.
    return this.excluirRegistro('Você tem certeza que deseja excluir este registro?', (id) =>
      this.estabelecimentos.excluirSobre(id),
    );
  }
}
