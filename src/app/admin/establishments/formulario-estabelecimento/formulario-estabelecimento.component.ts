/*
 * Edits one establishment, or creates one when the route has no estabelecimento parameter. The
 * saved record, the option lists and the user's permission are gathered into dados$, whose streams
 * also act on the form as they emit: one blocks fields for whoever is not a general administrator,
 * another ties the bucket's name to the functionality that needs it. Field order matters, since
 * the form reads i18n for its default time zone and dados$ reads both novo and the form's controls
 * while the class is being built. Saving goes through the inherited salvarRegistro.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { map, tap } from 'rxjs';
import { Funcionalidades, OpcoesFuncionalidades } from '../../../core/enums/estabelecimento';
import type { Estabelecimento } from '../../../core/establishment/estabelecimento.model';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import type { Imagem } from '../../../core/files/imagem.model';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import type { Endereco } from '../../../core/location/endereco.model';
import { I18N } from '../../../core/tokens';
import { mudanca } from '../../../core/utils/mudanca';
import type { Opcao } from '../../../core/utils/opcao.model';
import { escolha, opcoes } from '../../../forms/escolha';
import { FormCampoCriarOpcoesComponent } from '../../../forms/form-campo-criar-opcoes/form-campo-criar-opcoes.component';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoTextoComponent } from '../../../forms/form-campo-texto/form-campo-texto.component';
import { FormCampoTreeviewComponent } from '../../../forms/form-campo-treeview/form-campo-treeview.component';
import { FormMascaraDirective } from '../../../forms/form-mascara.directive';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { exigir } from '../../../forms/regras-campos';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ArqCampoImagemComponent } from '../../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import { GeoCampoEnderecoComponent } from '../../../media/maps/geo-campo-endereco/geo-campo-endereco.component';
import { CategoriasService } from '../../../platform/categorias.service';
import { CidadesService } from '../../../platform/cidades.service';

/** Who an establishment is, and what the platform has switched on for it. */
@Component({
  selector: 'app-formulario',
  imports: [
    ArqCampoImagemComponent,
    FormCampoCriarOpcoesComponent,
    FormCampoMarcarComponent,
    FormCampoTextoComponent,
    FormCampoTreeviewComponent,
    FormMascaraDirective,
    GeoCampoEnderecoComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './formulario-estabelecimento.component.html',
  styles: `
    .funcionalidade {
      display: block;
      font-size: 0.875rem;
      line-height: 1.25;
      white-space: normal;
    }
  `,
})
export class FormularioEstabelecimentoComponent extends TelaEdicao<Estabelecimento> {
  private readonly estabelecimentos = inject(EstabelecimentosService);
  /**
   * Must stay above opcoesFusoHorario and formulario, because both read it in their initialisers
   * and would find undefined otherwise.
   */
  private readonly i18n = inject(I18N);
  /** A new one starts empty, whatever establishment is current. */
  private readonly novo = !inject(ActivatedRoute).snapshot.paramMap.has('estabelecimento');

  protected readonly opcoesFusoHorario = this.i18n.obterOpcoesTimeZones();
  protected readonly opcoesFuncionalidades = OpcoesFuncionalidades;

  /**
   * The time zone starts with the browser's, so a new establishment already has a valid one. The
   * three images, the categories and the cities start empty and are required, which keeps a new
   * form invalid until they are filled in. bucketAmazonS3 has no validator here because whether it
   * is required depends on funcionalidades and is settled in dados$.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    palavrasChaves: new FormControl<string | null>(''),
    descricao: new FormControl<string | null>(''),
    endereco: new FormControl<string | null>(''),
    localizacao: new FormControl<Endereco | null>(null),
    fusoHorario: escolha<string>(this.i18n.TIMEZONE_BROWSER, Validators.required),
    icone: new FormControl<Imagem | null>(null, Validators.required),
    logomarca: new FormControl<Imagem | null>(null, Validators.required),
    papelParede: new FormControl<Imagem | null>(null, Validators.required),
    categorias: escolha<string[]>(null, Validators.required),
    cidades: escolha<string[]>(null, Validators.required),
    funcionalidades: escolha<Funcionalidades[]>(),
    informativos: escolha<string[]>(),
    filiais: opcoes<Opcao<string>[]>(),
    bucketAmazonS3: new FormControl<string | null>(null),
  });

  /**
   * A new establishment passes null instead of the current id, both for the record and for the
   * informativos, so nothing of the current one is asked for. The informativos are narrowed to
   * those whose extras carry campoCliente. With no functionality chosen the three flags in ligadas
   * are false; with only pedidosImpressaoBluetooth chosen semImpressao is true, and adding
   * pedidosImpressao turns it false again. The taps take effect only while these streams are
   * subscribed to.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    estabelecimento: this.ler(this.novo ? null : this.estabelecimento, (id) =>
      this.estabelecimentos.obterEstabelecimento(id),
    ),
    administradorGeral: inject(PermissoesService)
      .possuiPermissaoAdministradorGeral()
      .pipe(
        tap((sim) => {
          // A general administrator keeps every field as it is. This branch unblocks nothing, it
          // only skips the blocking below.
          if (sim) return;
          // What the platform decides for an establishment: the names must match keys of
          // formulario, so renaming a control means renaming it here too.
          this.bloquear('fusoHorario', 'categorias', 'cidades', 'funcionalidades', 'informativos');
        }),
      ),
    ligadas: mudanca<string[] | null>(this.formulario.controls.funcionalidades, true, true).pipe(
      map((ligadas) => ({
        amazonS3: !!ligadas?.includes(Funcionalidades.amazonS3),
        filiais: !!ligadas?.includes(Funcionalidades.filiais),
        // Only that one has tickets queued, and shows their settings.
        semImpressao:
          !!ligadas?.includes(Funcionalidades.pedidosImpressaoBluetooth) &&
          !ligadas.includes(Funcionalidades.pedidosImpressao),
      })),
      tap(({ amazonS3 }) => exigir(this.formulario.controls.bucketAmazonS3, amazonS3)),
    ),
    informativos: this.estabelecimentos
      .obterOpcoesInformativosServicos(this.novo ? null : this.estabelecimento)
      .pipe(map((informativos) => informativos.filter(({ extras }) => extras?.['campoCliente']))),
    categorias: inject(CategoriasService).obterTodasOpcoesCategorias(),
    cidades: inject(CidadesService).obterTodasOpcoesCidades(),
  });

  /**
   * The base class hands over the record to write, so this method only says where it goes; the
   * same call serves new and existing establishments.
   */
  protected salvar() {
    return this.salvarRegistro((registro) => this.estabelecimentos.salvarEstabelecimento(registro));
  }
}
