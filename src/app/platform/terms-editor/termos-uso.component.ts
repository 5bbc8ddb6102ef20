/*
 * Edits the platform's terms of use: the text and the date of its last update. The form appears
 * when dados$ has delivered the stored terms, and a save goes through the base class to the
 * configuration service. The date is a field of its own, which matters because it decides who is
 * asked to accept again.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import type { BlocoConteudo } from '../../core/content/bloco-conteudo.model';
import { I18N } from '../../core/tokens';
import { FormCampoDataHoraComponent } from '../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { ConteudoCampoHtmlComponent } from '../../media/content/conteudo-campo-html/conteudo-campo-html.component';
import { ConfiguracoesService } from '../configuracoes.service';
import type { TermosUso } from '../termos-uso.model';

/** "Termos de Uso", which everybody accepts: `solicitar-aceitacao-termos-uso.job.ts` asks, after a later date once more. */
@Component({
  selector: 'app-termos-uso',
  imports: [ConteudoCampoHtmlComponent, FormCampoDataHoraComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Termos e Condições de Uso"
      [formGroup]="formulario"
      [carregando]="carregando()"
      (formSubmit)="salvar()"
    >
      @if (dados$ | async) {
        <form-linha rotulo="Data Atualização" dica="Data última atualização dos termos de uso.">
          <form-campo-data-hora formControlName="dataAtualizacao" formCampoFormulario />
        </form-linha>
        <form-linha rotulo="Texto">
          <conteudo-campo-html
            formControlName="texto"
            formCampoFormulario
            placeholder="Informe um Texto"
          />
        </form-linha>
      }
    </form-tela>
  `,
})
export class TermosUsoComponent extends TelaEdicao<TermosUso> {
  private readonly configuracoes = inject(ConfiguracoesService);

  /**
   * The date starts at the current time, so terms without a stored date already have a valid one.
   * Its type admits a Date beside the stored kind. The text may be content blocks or a plain
   * string, since older terms are HTML, and null fails the required check.
   */
  readonly formulario = new FormGroup({
    dataAtualizacao: new FormControl<TermosUso['dataAtualizacao'] | Date>(
      inject(I18N).obterHorarioAtual(),
      Validators.required,
    ),
    texto: new FormControl<BlocoConteudo | string | null>(null, Validators.required),
  });

  /**
   * There is one such document, so a fixed key takes the place of an id.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    termos: this.ler('termosUso', () => this.configuracoes.obterConfigTermosUso()),
  });

  /**
   * The service gets exactly what salvarDocumento hands to the callback.
   */
  protected salvar() {
    return this.salvarDocumento((termos) => this.configuracoes.salvarConfigTermosUso(termos));
  }
}
