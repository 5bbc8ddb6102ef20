/*
 * Edits a single category in a form and saves or deactivates it through
 * CategoriasLancamentosService. The inherited lerRegistro, salvarRegistro and excluirRegistro are
 * each given the service call to make for this kind of record. What the template shows comes from
 * dados$, which joins the category with the types on offer.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { map } from 'rxjs';
import { OpcoesTipoLancamento, TipoLancamento } from '../../core/enums/financeiro';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { escolha } from '../../forms/escolha';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { CategoriasLancamentosService } from '../categorias-lancamentos.service';
import type { CategoriaLancamento } from '../lancamento.model';

/** What an entry of the cash book is for; the entry form takes over its amount. */
@Component({
  selector: 'app-categorias',
  imports: [FormCampoMarcarComponent, FormCampoNumericoComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './categorias-lancamentos.component.html',
})
export class CategoriasLancamentosComponent extends TelaEdicao<CategoriaLancamento> {
  private readonly categorias = inject(CategoriasLancamentosService);

  /**
   * Name and type are required, while the amount may stay empty. A new category starts as active,
   * without which it would be missing from the service's lists.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl<string | null>(null, Validators.required),
    tipo: escolha<TipoLancamento>(null, Validators.required),
    valor: new FormControl<number | null>(null),
    ativa: new FormControl(true),
  });

  /**
   * The package type is offered only while the establishment has the feature for client packages;
   * the list is filtered again when that changes. The inject call works here because field
   * initializers run while the component is being created.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    categoria: this.lerRegistro('categoria', (id) => this.categorias.obterCategoria(id)),
    tipos: inject(PermissoesService)
      .funcionalidadeHabilitada(Funcionalidades.financeiroPacotesCliente)
      .pipe(
        map((pacotes) =>
          OpcoesTipoLancamento.filter(({ valor }) => pacotes || valor !== TipoLancamento.Pacote),
        ),
      ),
  });

  protected salvar() {
    return this.salvarRegistro((categoria) => this.categorias.salvarCategoria(categoria));
  }

  protected inativar() {
    // Goes through the inherited deletion with its question, but the call handed over only sets
    // ativa to false, so the record remains.
    return this.excluirRegistro(
      'Você tem certeza que deseja inativar esta Categoria?',
      (id) => this.categorias.inativarCategoria(id),
      'Salvando...',
    );
  }
}
