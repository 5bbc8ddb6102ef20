/*
 * Edits the single document with the public site's general content: contacts, links, a list of
 * advantages and four section texts. The form mirrors the shape of that document, and two constant
 * tables name its links and areas for a template to go through. Reading uses a fixed key instead
 * of an id, and saving passes the content from the base class to the service.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { FormCampoTelefoneComponent } from '../../../forms/form-campo-telefone/form-campo-telefone.component';
import { FormCampoTextoComponent } from '../../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import type { ConteudoSite, ItemConteudoSite } from '../../site.model';
import { SiteService } from '../../site.service';
import { CampoItensComponent } from '../campo-itens/campo-itens.component';

/**
 * Makes a new required control on each call, as the many fields below may not share one instance.
 */
const texto = () => new FormControl<string | null>(null, Validators.required);
/**
 * Required refuses an empty array as well as null, so these lists need at least one entry.
 */
const itens = () => new FormControl<ItemConteudoSite[] | null>(null, Validators.required);

/** Contacts, links and the texts of the public site's sections. */
@Component({
  selector: 'app-configuracoes',
  imports: [
    CampoItensComponent,
    FormCampoTelefoneComponent,
    FormCampoTextoComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './site-configuracoes.component.html',
})
export class SiteConfiguracoesComponent extends TelaEdicao<ConteudoSite> {
  private readonly site = inject(SiteService);

  /**
   * The campo values are the keys of the links group in the form; a link added here needs a
   * control there too. The const assertion keeps them as literal types, so they can index the
   * controls.
   */
  protected readonly links = [
    { campo: 'facebook', rotulo: 'Facebook' },
    { campo: 'instagram', rotulo: 'Instagram' },
    { campo: 'web', rotulo: 'Link Web' },
    { campo: 'googleplay', rotulo: 'Google Play' },
    { campo: 'appstore', rotulo: 'App Store' },
  ] as const;
  /**
   * Here itens tells whether the area's group has a list control besides titulo and descricao:
   * true for funcionalidades and maisVantagens, false for the other two.
   */
  protected readonly areas = [
    { campo: 'funcionalidades', titulo: 'Área Funcionalidades', itens: true },
    { campo: 'categorias', titulo: 'Área Categorias', itens: false },
    { campo: 'parceiros', titulo: 'Área Parceiros', itens: false },
    { campo: 'maisVantagens', titulo: 'Área Mais Vantagens', itens: true },
  ] as const;

  /**
   * vantagens is a list of its own at the top level, apart from the one inside
   * areas.maisVantagens. No field is optional, so the form is valid only when every contact, link
   * and text is filled.
   */
  readonly formulario = new FormGroup({
    whatsapp: texto(),
    email: texto(),
    cidade: texto(),
    links: new FormGroup({
      facebook: texto(),
      instagram: texto(),
      web: texto(),
      googleplay: texto(),
      appstore: texto(),
    }),
    vantagens: itens(),
    areas: new FormGroup({
      funcionalidades: new FormGroup({ titulo: texto(), descricao: texto(), itens: itens() }),
      categorias: new FormGroup({ titulo: texto(), descricao: texto() }),
      parceiros: new FormGroup({ titulo: texto(), descricao: texto() }),
      maisVantagens: new FormGroup({ titulo: texto(), descricao: texto(), itens: itens() }),
    }),
  });

  /**
   * The service call is wrapped in a function, so ler decides when the reading starts.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    conteudo: this.ler('geral', () => this.site.obterConfiguracoes()),
  });

  protected salvar() {
    return this.salvarDocumento((conteudo) => this.site.salvarConfiguracoes(conteudo));
  }
}
