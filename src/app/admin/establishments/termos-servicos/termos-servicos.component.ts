/*
 * Edits the terms of service of the current establishment, given either as text or as a link. Both
 * fields exist in the form all the time; the chosen tipo decides which of them must be filled in,
 * and that rule is applied from within dados$ whenever tipo emits.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { tap } from 'rxjs';
import type { BlocoConteudo } from '../../../core/content/bloco-conteudo.model';
import { OpcoesTipoTermosServicos, TipoTermosServicos } from '../../../core/enums/estabelecimento';
import type { TermosServicos } from '../../../core/establishment/estabelecimento.model';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { mudanca } from '../../../core/utils/mudanca';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { exigir } from '../../../forms/regras-campos';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ConteudoCampoHtmlComponent } from '../../../media/content/conteudo-campo-html/conteudo-campo-html.component';

/** What customers accept before they book or order: a text, or the address of one. */
@Component({
  selector: 'app-termos-servicos',
  imports: [ConteudoCampoHtmlComponent, FormCampoMarcarComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './termos-servicos.component.html',
})
export class TermosServicosComponent extends TelaEdicao<TermosServicos> {
  private readonly estabelecimentos = inject(EstabelecimentosService);

  protected readonly tipos = OpcoesTipoTermosServicos;
  protected readonly Tipo = TipoTermosServicos;

  /**
   * Neither link nor texto is required here, because a fixed validator on both would make a form
   * with only one of them invalid.
   */
  readonly formulario = new FormGroup({
    tipo: escolha<TipoTermosServicos>(TipoTermosServicos.Texto, Validators.required),
    link: new FormControl<string | null>(null),
    texto: new FormControl<BlocoConteudo | string | null>(null),
  });

  /**
   * The tipo stream is here for its side effect as well as its value: without a subscription to it
   * the required field would not follow the choice.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    termos: this.lerDoEstabelecimento((id) => this.estabelecimentos.obterTermosServicos(id)),
    tipo: mudanca<TipoTermosServicos | null>(this.formulario.controls.tipo, true, true).pipe(
      tap((tipo) => {
        const { texto, link } = this.formulario.controls;
        // The two calls use opposite conditions, so exactly one field is required at a time. With
        // Texto it is texto and link is released; with any other value it is the reverse.
        exigir(texto, tipo === TipoTermosServicos.Texto);
        // An empty tipo also lands here and makes link the required one, since null differs from
        // Texto.
        exigir(link, tipo !== TipoTermosServicos.Texto);
      }),
    ),
  });

  /**
   * Saved as one document under the establishment's id, which has to be set by the time this runs.
   */
  protected salvar() {
    return this.salvarDocumento((termos) =>
      this.estabelecimentos.salvarTermosServicos(this.estabelecimento!, termos),
    );
  }
}
