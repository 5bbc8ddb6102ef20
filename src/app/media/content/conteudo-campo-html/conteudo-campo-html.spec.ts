/*
 * Runs the field with the real Tiptap editor behind a reactive form control. The mounting step
 * waits until the editor is in the page and only then starts to record changes, so the starting
 * value is not among them. The tests edit through editor commands or a simulated paste and look at
 * what reaches the control. Because reports come after a pause and a cleaning step, they are
 * awaited or driven by a controlled clock.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import type { Editor } from '@tiptap/core';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { type BlocoTexto, ConteudoCampoHtmlComponent } from './conteudo-campo-html.component';

@Component({
  selector: 'app-teste',
  imports: [ConteudoCampoHtmlComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<conteudo-campo-html [formControl]="campo" />`,
})
class TesteComponent {
  readonly campo = new FormControl<string | BlocoTexto | null>(null);
}

describe('Rich-text field', () => {
  const montar = async (valor: string | null, desabilitado = false) => {
    TestBed.configureTestingModule({
      providers: [provideIonicAngular({ mode: 'md' }), { provide: ModaisService, useValue: {} }],
    });
    const fixture = TestBed.createComponent(TesteComponent);
    const { campo } = fixture.componentInstance;
    campo.setValue(valor);
    // Disabled before the field is drawn, and so before there is an editor to hear of it.
    if (desabilitado) campo.disable();
    fixture.autoDetectChanges();
    // This class belongs to the editable element, which Tiptap creates and on which it leaves a
    // reference to the editor.
    const area = await vi.waitFor(() => {
      const achada = fixture.nativeElement.querySelector('.ProseMirror');
      expect(achada).toBeTruthy();
      return achada as HTMLElement & { editor: Editor };
    });
    const mudancas: unknown[] = [];
    campo.valueChanges.subscribe((novo) => mudancas.push(novo));
    // Undefined as long as the control holds null or a plain string, that is, until the field
    // reports a block.
    const html = () => (campo.value as BlocoTexto | null)?.html;
    return { campo, area, editor: area.editor, mudancas, html };
  };

  it('shows plain text by lines, and changes nothing by itself', async () => {
    const { campo, area, mudancas } = await montar('Linha 1\nLinha 2');
    expect([...area.querySelectorAll('p')].map((p) => p.textContent)).toEqual([
      'Linha 1',
      'Linha 2',
    ]);
    campo.setValue('<p>Outro</p>');
    expect(area.textContent).toBe('Outro');
    // Longer than the field's pause of 500 ms, so an unwanted report would have arrived by now.
    await new Promise((resolve) => setTimeout(resolve, 600));
    // The single entry is the test's own call above; the field added none.
    expect(mudancas).toEqual(['<p>Outro</p>']);
    expect(campo.touched).toBe(false);
  });

  it('reports once after a pause in typing, and null when only blanks are left', async () => {
    const { editor, campo, mudancas } = await montar('<p>Oi</p>');
    // RxJS timers run on setInterval, so faking this pair is enough to control the pause while
    // promises go on as usual.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    for (const letra of 'abc') {
      // One position before the end of the document is the end of the last paragraph. For "Oi" the
      // size is 4, and position 3 lies right after the "i".
      editor.commands.insertContentAt(editor.state.doc.content.size - 1, letra);
      // Each letter restarts the pause. They come at 0, 300 and 600 ms, so the report is due at
      // 1100; the loop ends at 900, and the 300 ms further down pass that point.
      await vi.advanceTimersByTimeAsync(300);
    }
    expect(mudancas).toEqual([]);
    vi.advanceTimersByTime(300);
    vi.useRealTimers();
    await vi.waitFor(() => expect(mudancas).toHaveLength(1));
    expect(campo.value).toEqual({ tipo: 'texto', html: '<p>Oiabc</p>', texto: null });
    // With the update event switched on, this counts as typing, unlike a value written by the
    // form.
    editor.commands.setContent('<p>  </p><p></p>', { emitUpdate: true });
    await vi.waitFor(() => expect(campo.value).toBeNull());
    expect(campo.touched).toBe(true);
  });

  it('gives the form what was typed as soon as the field is left', async () => {
    const { editor, html } = await montar(null);
    // The pause in typing never comes.
    const relogio = vi.spyOn(window, 'setInterval').mockReturnValue(0 as never);
    editor.commands.insertContent('Oi');
    // The pause has already begun with the interval that never fires, so the real one can return;
    // the wait below may need it.
    relogio.mockRestore();
    editor.emit('blur', { editor } as never);
    await vi.waitFor(() => expect(html()).toBe('<p>Oi</p>'));
  });

  it('keeps the layout that other editors gave a text', async () => {
    // Classes, inline styles, a table in a figure, merged cells and a list that starts at 2 must
    // all come back character for character.
    const original =
      '<h2 class="a">T</h2><p style="text-align: center;">Um <span style="color: red;">texto</span> ' +
      '<strong>b</strong> <i>i</i> <u>u</u></p><figure class="table"><table><thead><tr><th><p>A</p></th></tr></thead>' +
      '<tbody><tr><td colspan="2" style="width: 50%;"><p>1</p></td></tr></tbody></table></figure><ol><li><p>x</p></li></ol>' +
      '<p>2</p><ol start="2"><li><p>y</p></li></ol>';
    // The extra paragraph takes the edit, so the report covers the whole text while the part under
    // test stays untouched.
    const { editor, html } = await montar(`${original}<p>.</p>`);
    editor.commands.insertContentAt(editor.state.doc.content.size - 1, '!');
    await vi.waitFor(() => expect(html()).toBe(`${original}<p>.!</p>`));
  });

  it('takes nothing harmful from pasted text', async () => {
    const { editor, html } = await montar(null);
    // Goes through the editor's own handling of pasted content, as a paste by the user would.
    editor.view.pasteHTML(
      '<p onclick="f()">a<script>f()</script><img src="x" onerror="f()"></p>' +
        '<p><a href="javascript:f()">b</a> <a href="https://x.com/" onmouseover="f()">c</a></p>',
    );
    // Waits until the paste has reached the form; before that the checks for missing parts would
    // prove nothing.
    await vi.waitFor(() => expect(html()).toContain('>c</a>'));
    // The word "script" covers both the element and the address of the first link.
    expect(html()).not.toMatch(/script|onclick|onerror|onmouseover|<img/);
    expect(html()).toContain('href="https://x.com/"');
  });

  it('starts read-only when the form is', async () => {
    const { area, campo } = await montar('<p>Oi</p>', true);
    expect(area.isContentEditable).toBe(false);
    campo.enable();
    // Checked without a wait: enabling the control must reach the editor at once.
    expect(area.isContentEditable).toBe(true);
  });
});
