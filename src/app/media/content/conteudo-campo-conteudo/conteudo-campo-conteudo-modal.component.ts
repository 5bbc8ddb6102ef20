/*
 * Edits the blocks of a page as a form array, with one group for each block that holds its kind
 * and one required content control. The blocks are read from the input once at the start, and
 * saving hands them to the closing function without a fresh index, their order in the array being
 * what counts. A picture block may hold several images for a while: a delayed pass over the form
 * splits it into one block per image, and saving runs that pass at once.
 */
import {
  ChangeDetectionStrategy,
  Component,
  input,
  type OnInit,
  ViewEncapsulation,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormArray, FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { addIcons } from 'ionicons';
import { add, imageOutline, logoHtml5 } from 'ionicons/icons';
import { debounceTime, map } from 'rxjs';
import { type BlocoConteudo, TipoConteudo } from '../../../core/content/bloco-conteudo.model';
import { CapitalizarPipe } from '../../../core/display/capitalizar.pipe';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import type { FecharModal } from '../../../core/dialogs/modais.service';
import { FormBotoesOrdemCamposComponent } from '../../../forms/form-botoes-ordem-campos/form-botoes-ordem-campos.component';
import { FormCampoFormularioDirective } from '../../../forms/form-campo-formulario.directive';
import { FormFormularioDirective } from '../../../forms/form-formulario.directive';
import { ArqCampoImagemComponent } from '../../files/arq-campo-imagem/arq-campo-imagem.component';
import { ConteudoCampoHtmlComponent } from '../conteudo-campo-html/conteudo-campo-html.component';

/**
 * Milliseconds without a change in the form before picture blocks are split.
 */
const PAUSA_SEPARAR = 500;
const MAXIMO_IMAGENS = 60;

/** Where each kind of block keeps what it shows. */
const CAMPOS = {
  [TipoConteudo.HTML]: 'html',
  [TipoConteudo.IMAGEM]: 'imagem',
  [TipoConteudo.YOUTUBE]: 'url',
} as const;

/**
 * The name of the second control depends on the kind of block, so the type leaves the names open.
 */
type GrupoBloco = FormGroup<Record<string, FormControl>>;

/** The editor of a page: its blocks one below the other, to be written, moved and removed. */
@Component({
  selector: 'conteudo-campo-conteudo-modal',
  imports: [
    ArqCampoImagemComponent,
    CapitalizarPipe,
    ConteudoCampoHtmlComponent,
    FormBotoesOrdemCamposComponent,
    FormCampoFormularioDirective,
    FormFormularioDirective,
    IonButton,
    IonIcon,
    IonInput,
    NavModalComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  encapsulation: ViewEncapsulation.None,
  templateUrl: './conteudo-campo-conteudo-modal.component.html',
  styleUrl: './conteudo-campo-conteudo-modal.component.css',
})
export class ConteudoCampoConteudoModalComponent implements OnInit {
  static readonly classeModal = 'modal-conteudo tela-cheia';

  readonly titulo = input('');
  readonly valor = input<BlocoConteudo[]>([]);
  readonly fechar = input.required<FecharModal<Omit<BlocoConteudo, 'index'>[]>>();

  protected readonly Tipo = TipoConteudo;
  protected readonly conteudo = new FormArray<GrupoBloco>([]);
  protected readonly formulario = new FormGroup({ conteudo: this.conteudo });
  /**
   * The form array changes its list of controls in place. The copy gives the signal a new
   * reference each time; with the same one it would report no change and the view would stay as it
   * was.
   */
  protected readonly blocos = toSignal(
    this.formulario.valueChanges.pipe(map(() => [...this.conteudo.controls])),
    { initialValue: [] },
  );

  constructor() {
    addIcons({ add, imageOutline, 'logo-html5': logoHtml5 });
    this.formulario.valueChanges
      .pipe(debounceTime(PAUSA_SEPARAR), takeUntilDestroyed())
      .subscribe(() => this.separarImagens());
  }

  /**
   * Inputs have no values yet in the constructor, so the groups are made here. Each push emits a
   * change of the form, which also fills the signal of blocks.
   */
  ngOnInit(): void {
    for (const bloco of this.valor()) {
      this.conteudo.push(criarGrupo(bloco.tipo, bloco[CAMPOS[bloco.tipo]]));
    }
  }

  protected adicionarConteudo(tipo: TipoConteudo): void {
    this.conteudo.push(criarGrupo(tipo));
  }

  /** An empty block takes many pictures at once; each then gets a block of its own. */
  protected maximoArquivos(imagem: unknown): number {
    // One picture that is already set can only be exchanged for one other; null or an array still
    // allows the full number.
    return imagem && !Array.isArray(imagem) ? 1 : MAXIMO_IMAGENS;
  }

  protected cancelar(): void {
    void this.fechar()({ role: 'cancelar' });
  }

  protected salvar(): void {
    // The pause may not be over yet. Without this call, pictures chosen just before saving would
    // go out as one block with an array in it.
    this.separarImagens();
    // The control of an edited text holds a whole block, which replaces the group's value. A text
    // that was not touched is still a plain string, has no html property, and goes out as kind and
    // string.
    const data = this.conteudo.getRawValue().map((bloco) => {
      // A text that was edited is a block already.
      const editado = bloco['html']?.html ? bloco['html'] : bloco;
      return editado as Omit<BlocoConteudo, 'index'>;
    });
    void this.fechar()({ role: 'salvar', data });
  }

  private separarImagens(): void {
    // Images a and b followed by a text become three groups: a, b and the text. Groups that need
    // no splitting are kept as the same objects, along with their state.
    const separados = this.conteudo.controls.flatMap((grupo) => {
      const imagem: unknown = grupo.value['imagem'];
      return Array.isArray(imagem) && imagem.length
        ? imagem.map((uma) => criarGrupo(TipoConteudo.IMAGEM, uma))
        : [grupo];
    });
    // Split groups are new objects, so identity shows whether anything changed. Without this
    // return each pass would emit a change, and that change would start the next pass after the
    // pause, without end.
    if (separados.every((grupo, i) => grupo === this.conteudo.at(i))) return;
    // The array is rebuilt silently and reported once at the end, so that no listener sees it
    // empty or half filled.
    this.conteudo.clear({ emitEvent: false });
    separados.forEach((grupo) => this.conteudo.push(grupo, { emitEvent: false }));
    this.conteudo.updateValueAndValidity();
  }
}

/**
 * For a picture this gives the controls "tipo" and "imagem". Without a value the second one is
 * null, so the form is invalid until the block is filled.
 */
function criarGrupo(tipo: TipoConteudo, valor: unknown = null): GrupoBloco {
  return new FormGroup<Record<string, FormControl>>({
    tipo: new FormControl(tipo),
    [CAMPOS[tipo]]: new FormControl(valor, Validators.required),
  });
}
