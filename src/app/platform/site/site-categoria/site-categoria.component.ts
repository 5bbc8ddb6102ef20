/*
 * Edits one category page of the public site: its id, name, image, colour, order and four text
 * areas. The base class supplies reading, saving and deleting, and this class gives it the form
 * and the service calls. The id typed in the form decides whether a save creates a page or changes
 * the stored one. Field order matters here, since dados$ reads the colour control while the
 * instance is being built and so must come after formulario.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { AMBIENTE } from '../../../core/tokens';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoTextoComponent } from '../../../forms/form-campo-texto/form-campo-texto.component';
import { FormMascaraDirective } from '../../../forms/form-mascara.directive';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { Validadores } from '../../../forms/validadores';
import { ArqCampoImagemComponent } from '../../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import type { CategoriaSite, ItemConteudoSite } from '../../site.model';
import { SiteService } from '../../site.service';
import { AmostraCorComponent } from '../../widgets/amostra-cor.component';
import { CampoItensComponent } from '../campo-itens/campo-itens.component';

/**
 * With nonNullable a reset returns the control to its initial value, here an empty string, instead
 * of null.
 */
const exigido = { nonNullable: true, validators: Validators.required };
/**
 * A function and not a shared control, because a control belongs to one parent group and holds its
 * own value.
 */
const texto = () => new FormControl<string | null>(null, Validators.required);
const imagem = () => new FormControl<CategoriaSite['imagem']>(null, Validators.required);

/** The page of one kind of business on the public site. Another id makes another page. */
@Component({
  selector: 'app-categorias',
  imports: [
    AmostraCorComponent,
    ArqCampoImagemComponent,
    CampoItensComponent,
    FormCampoNumericoComponent,
    FormCampoTextoComponent,
    FormMascaraDirective,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './site-categoria.component.html',
})
export class SiteCategoriaComponent extends TelaEdicao<CategoriaSite> {
  private readonly site = inject(SiteService);

  /**
   * An example address for a page; a missing domain gives just "/fisioterapias".
   */
  protected readonly exemplo = `${inject(AMBIENTE).dominio ?? ''}/fisioterapias`;
  /**
   * Each campo is a key of the areas group below, and the flags tell which controls that group
   * has: cabecalho has no descricao, funcionalidades no imagem. A flag set to true without its
   * control would point at a field that does not exist, so change both together.
   */
  protected readonly areas = [
    { campo: 'cabecalho', titulo: 'Banner Cabecalho', imagem: true, descricao: false },
    { campo: 'app', titulo: 'Área App', imagem: true, descricao: true },
    { campo: 'parceiro', titulo: 'Área Parceiro', imagem: true, descricao: true },
    { campo: 'funcionalidades', titulo: 'Área Funcionalidades', imagem: false, descricao: true },
  ] as const;

  /**
   * Everything is required except ordem, which may stay null. The list in funcionalidades must
   * also have an entry, because Validators.required refuses an empty array as it does null.
   */
  readonly formulario = new FormGroup({
    id: new FormControl('', exigido),
    nome: new FormControl('', exigido),
    imagem: imagem(),
    cor: new FormControl('', {
      nonNullable: true,
      validators: [Validators.required, Validadores.cor],
    }),
    areas: new FormGroup({
      cabecalho: new FormGroup({ imagem: imagem(), titulo: texto() }),
      app: new FormGroup({ imagem: imagem(), titulo: texto(), descricao: texto() }),
      parceiro: new FormGroup({ imagem: imagem(), titulo: texto(), descricao: texto() }),
      funcionalidades: new FormGroup({
        titulo: texto(),
        descricao: texto(),
        itens: new FormControl<ItemConteudoSite[] | null>(null, Validators.required),
      }),
    }),
    ordem: new FormControl<number | null>(null),
  });

  /**
   * valueChanges reports changes made after subscription, not the colour that the control already
   * holds.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    categoria: this.lerRegistro('id', (id) => this.site.obterCategoria(id)),
    cor: this.formulario.controls.cor.valueChanges,
  });

  /**
   * With "a" stored and "b" as the current id, nova is true and the whole page is sent, since a
   * document under a new id has nothing to merge the changes into. With "a" in both, only the
   * changes go. When nothing is stored the comparison is with undefined, so a first save counts as
   * new. The id is spread last, so it is present even when it is not among the changes.
   */
  protected salvar() {
    return this.salvarRegistro((alteracoes, pagina) => {
      const { id } = this.registro();
      const nova = id !== this.guardado()?.id;
      return this.site.salvarCategoria({ ...(nova ? pagina : alteracoes), id }, nova);
    });
  }

  /**
   * The deletion is passed as a callback and receives its id from excluirRegistro, so it does not
   * read the form.
   */
  protected excluir() {
    return this.excluirRegistro(
      'Você tem certeza que deseja excluir esta categoria? ',
      (id) => this.site.excluirCategoria(id),
      'Excluindo...',
      'Excluir Categoria',
    );
  }
}
