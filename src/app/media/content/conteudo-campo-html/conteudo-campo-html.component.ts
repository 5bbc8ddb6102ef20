/*
 * Form control for formatted text, built around a Tiptap editor that is loaded after the first
 * drawing. Values from the form are brought into one shape and put into the editor without being
 * reported back. Typing takes the other way: it waits for a pause or for the field to be left,
 * then the text is read, cleaned and reported. One flag tells typed text from text the form has
 * written, so a value written in the meantime cancels a report that is still on its way.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import type { Editor } from '@tiptap/core';
import { debounce, filter, merge, Subject, switchMap, timer } from 'rxjs';
import { type BlocoConteudo, TipoConteudo } from '../../../core/content/bloco-conteudo.model';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { limparHtml } from '../../../core/format/html';
import { ValueControl } from '../../../forms/value-control';
import type { Ferramenta } from './editor-html';

/**
 * Milliseconds without typing before the form is told.
 */
const PAUSA_DIGITACAO = 500;

/** One block of text, without a place among others. */
export type BlocoTexto = Pick<BlocoConteudo, 'tipo' | 'html' | 'texto'>;

/** A text with its layout. "--conteudo-campo-html-max-height" limits its height. */
@Component({
  selector: 'conteudo-campo-html',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './conteudo-campo-html.component.html',
  styleUrl: './conteudo-campo-html.component.css',
})
export class ConteudoCampoHtmlComponent extends ValueControl<BlocoTexto> {
  private readonly modais = inject(ModaisService);
  private readonly destroyRef = inject(DestroyRef);

  readonly placeholder = input('');

  private readonly area = viewChild.required<ElementRef<HTMLElement>>('area');
  /**
   * Missing until loading has finished, and for good if it fails; what can run earlier has to cope
   * with that.
   */
  private editor?: Editor;
  protected readonly ferramentas = signal<Ferramenta[]>([]);
  protected readonly ativas = signal<Ferramenta[]>([]);
  protected readonly vazio = signal(true);
  protected readonly falhou = signal(false);

  /**
   * The first subject says that the text changed, the second that the field was left. The second
   * is heard only during a pause, so leaving an unchanged field reports nothing.
   */
  private readonly digitacao$ = new Subject<void>();
  private readonly saida$ = new Subject<void>();
  /** What is in the editor comes from the user, and the form does not have it yet. */
  private digitado = false;

  constructor() {
    super();
    // The editor is built into an element of the template, which exists only after the first
    // drawing.
    afterNextRender(() => this.iniciar());
    this.destroyRef.onDestroy(() => this.editor?.destroy());
    // Reading is asynchronous because of the cleaning, so a newer change drops an older reading.
    // The flag is checked after the reading: if the form wrote another value meanwhile, the old
    // text must not replace it.
    this.digitacao$
      .pipe(
        // Who leaves the field may be on the way to the save button.
        debounce(() => merge(timer(PAUSA_DIGITACAO), this.saida$)),
        switchMap(() => this.lerEditor()),
        filter(() => this.digitado),
        takeUntilDestroyed(),
      )
      .subscribe((valor) => {
        this.digitado = false;
        this.mudar(valor);
      });
  }

  override writeValue(escrito: unknown): void {
    // Has to be read before the call to super, which replaces the value.
    const antes = this.valor()?.html;
    super.writeValue(escrito);
    const html = this.valor()?.html ?? '';
    // Before the editor exists, storing the value is enough, as the editor starts with it. The
    // same text is not set again, which would disturb the cursor.
    if (!this.editor || html === antes) return;
    this.digitado = false;
    // "Desfazer" must not bring back the text of another record.
    this.editor
      .chain()
      .setMeta('addToHistory', false)
      .setContent(html, { emitUpdate: false })
      .run();
  }

  override setDisabledState(desabilitado: boolean): void {
    super.setDisabledState(desabilitado);
    // The second argument suppresses the update event; otherwise a mere change of state would pass
    // for typing.
    this.editor?.setEditable(!desabilitado, false);
  }

  protected override converter(valor: unknown): BlocoTexto | null {
    if (typeof valor !== 'string') return super.converter(valor);
    // Text with a paragraph tag is taken as HTML. Anything else is split by lines: "a" and "b" on
    // two lines become two paragraphs, and the plain string is kept beside them.
    if (valor.includes('<p')) return { tipo: TipoConteudo.HTML, html: valor, texto: null };
    const linhas = valor.split(/\r?\n/).map((linha) => `<p>${linha}</p>`);
    return { tipo: TipoConteudo.HTML, html: linhas.join(''), texto: valor };
  }

  protected async iniciar(): Promise<void> {
    // Cleared first, so that a new attempt after a failure starts without the old notice.
    this.falhou.set(false);
    try {
      // The cleaning has to be there when the first words are typed.
      const [{ criarEditor, criarFerramentas }] = await Promise.all([
        import('./editor-html'),
        limparHtml(''),
      ]);
      // The component may be gone by the time the code has loaded. Its destroy callback has then
      // already run, and nothing would destroy an editor made now.
      if (this.destroyRef.destroyed) return;
      this.editor = criarEditor(this.area().nativeElement, this.valor()?.html ?? '', {
        ...(this.linha && { 'aria-labelledby': this.linha.idRotulo }),
        'aria-label': this.placeholder() || 'Texto',
        role: 'textbox',
        'aria-multiline': 'true',
      });
      this.ferramentas.set(criarFerramentas((atual) => this.pedirEndereco(atual)));
    } catch (erro) {
      console.error('ConteudoCampoHtmlComponent.iniciar', erro);
      this.falhou.set(true);
      return;
    }
    this.acompanhar(this.editor);
  }

  protected usar(ferramenta: Ferramenta): void {
    if (this.editor) ferramenta.usar(this.editor);
  }

  private acompanhar(editor: Editor): void {
    // Runs on each transaction, moves of the cursor included, because the active tools depend on
    // where the cursor is.
    const mostrar = () => {
      this.vazio.set(editor.isEmpty);
      this.ativas.set(this.ferramentas().filter((ferramenta) => ferramenta.ativa?.(editor)));
    };
    mostrar();
    // The form may have disabled the field while the editor was loading, when there was nothing to
    // pass the state on to.
    editor.setEditable(!this.desabilitado(), false);
    editor.on('transaction', mostrar);
    editor.on('blur', () => this.saida$.next());
    editor.on('update', () => {
      // Set before the signal goes out, since the report is dropped at the end if this flag is not
      // set.
      this.digitado = true;
      this.digitacao$.next();
    });
  }

  private async lerEditor(): Promise<BlocoTexto | null> {
    const { editor } = this;
    // Blanks and empty paragraphs count as no text, so the form gets null and a required field
    // stays invalid.
    if (!editor?.getText().trim()) return null;
    return { tipo: TipoConteudo.HTML, html: await limparHtml(editor.getHTML()), texto: null };
  }

  private async pedirEndereco(atual: string): Promise<string | null> {
    const pergunta = await this.modais.alertCustom({
      header: 'Link',
      inputs: [{ name: 'endereco', type: 'url', value: atual, placeholder: 'https://' }],
      buttons: [
        { text: 'Cancelar', role: 'cancel' },
        { text: 'Salvar', role: 'salvar' },
      ],
    });
    const { role, data } = await pergunta.onDidDismiss<{ values: { endereco: string } }>();
    // Null means the question was not confirmed; an empty string means it was confirmed with the
    // address cleared.
    return role === 'salvar' ? data!.values.endereco.trim() : null;
  }
}
