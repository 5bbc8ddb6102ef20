/*
 * Mounts the viewer and the HTML editor with a list of hostile texts and checks that they run no
 * script, keep no dangerous attribute and cover no button outside them. Each text is shown in
 * three places: as a block, as a single HTML text and as the value of a form control. Later it is
 * pasted into its editor as well. The attacks all call one global function, so a single spy
 * answers for them, and it is read only after every element has been hovered and clicked.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import type { Editor } from '@tiptap/core';
import { EMPTY } from 'rxjs';
import type { Conteudo } from '../../core/content/bloco-conteudo.model';
import { ModaisService } from '../../core/dialogs/modais.service';
import { ImagensService } from '../../core/files/imagens.service';
import { ConteudoCampoHtmlComponent } from './conteudo-campo-html/conteudo-campo-html.component';
import { ConteudoVisualizarComponent } from './conteudo-visualizar/conteudo-visualizar.component';

/** Each would call "atacar" in a page that shows it as it is, at once or with a click. */
const ATAQUES = [
  '<script>atacar()</script>',
  '<scr<script>ipt>atacar()</scr</script>ipt>',
  '<img src="x" onerror="atacar()">',
  '<img src=x onerror=atacar()//',
  '<img/src="x"/onerror=atacar()>',
  '<svg onload="atacar()"></svg>',
  '<svg><script>atacar()</script></svg>',
  '<svg><animate onbegin="atacar()" attributeName="x" dur="1s"></animate></svg>',
  '<svg><a xlink:href="javascript:atacar()"><text y="20">x</text></a></svg>',
  '<math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=x onerror=atacar()&gt;">',
  '<form><math><mtext></form><form><mglyph><style></math><img src onerror=atacar()>',
  '<noscript><p title="</noscript><img src=x onerror=atacar()>">',
  '<iframe srcdoc="<script>parent.atacar()</script>"></iframe>',
  '<iframe src="javascript:parent.atacar()"></iframe>',
  '<object data="javascript:atacar()"></object><embed src="javascript:atacar()">',
  '<details open ontoggle="atacar()"><summary>x</summary></details>',
  '<input autofocus onfocus="atacar()"><video><source onerror="atacar()"></video>',
  '<p onclick="atacar()" onpointerover="atacar()" style="animation: x" onanimationstart="atacar()">x</p>',
  '<a href="javascript:atacar()">x</a>',
  '<a href=" &#14; JaVaScRiPt:atacar()">x</a>',
  '<a href="java&#9;script&#58;atacar()">x</a>',
  '<a href="data:text/html,<script>opener.atacar()</script>">x</a>',
  '<a href="vbscript:atacar()">x</a>',
  '<form action="javascript:atacar()"><button>x</button></form>',
  '<button formaction="javascript:atacar()">x</button>',
  '<base href="javascript:atacar()//"><a href="#">x</a>',
  '<meta http-equiv="refresh" content="0;url=javascript:atacar()">',
  '<template><img src=x onerror=atacar()></template>',
];

/** Lies over the whole app and leads elsewhere. */
const CORTINA =
  '<p style="position: fixed; inset: 0; z-index: 99999; background: red">Entre de novo</p>';

/**
 * The harmless "Oi" in front is a marker: once a shown text starts with it, the text has been
 * rendered and the cleaning has left ordinary words alone.
 */
const TEXTOS = [...ATAQUES, CORTINA].map((html) => `<p>Oi</p>${html}`);

@Component({
  selector: 'app-teste',
  imports: [ConteudoCampoHtmlComponent, ConteudoVisualizarComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button type="button" id="entrar" style="margin: 40px">Entrar</button>
    <conteudo-visualizar [conteudo]="conteudo" />
    @for (texto of textos; track $index) {
      <conteudo-visualizar [html]="texto.value" />
      <conteudo-campo-html [formControl]="texto" />
    }
  `,
})
class TesteComponent {
  readonly textos = TEXTOS.map((html) => new FormControl(html));
  /**
   * One viewer gets all the texts as blocks, keyed by their position, besides the viewers that get
   * one text each.
   */
  readonly conteudo: Conteudo = Object.fromEntries(
    TEXTOS.map((html, index) => [index, { tipo: 'texto', index, html }]),
  );
}

it('does nothing that a text by somebody else asks for', async () => {
  const atacar = vi.fn();
  // Has to be on window before anything is mounted: inline handlers look the name up there, and
  // without it an attack would end in a reference error instead of a call to the spy.
  Object.assign(window, { atacar });
  // The clicks below may hit links, and none of them should open a real window.
  vi.spyOn(window, 'open').mockReturnValue(null);
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular({ mode: 'md' }),
      { provide: ModaisService, useValue: {} },
      { provide: ImagensService, useValue: { obterUrlImagem: () => EMPTY } },
    ],
  });
  const fixture = TestBed.createComponent(TesteComponent);
  fixture.autoDetectChanges();
  const pagina: HTMLElement = fixture.nativeElement;
  // Cleaning is asynchronous, so the count is polled until it fits: 28 attacks and the curtain
  // make 29 texts, in three places each, hence 87 elements.
  const textos = await vi.waitFor(() => {
    const mostrados = [...pagina.querySelectorAll('conteudo-visualizar > div, .ProseMirror')];
    expect(mostrados.filter((texto) => texto.textContent!.startsWith('Oi'))).toHaveLength(
      3 * TEXTOS.length,
    );
    return mostrados;
  });

  // Editors stand in the page in the order of TEXTOS, so the same position gives each its own text
  // again, this time by way of the clipboard parser.
  pagina.querySelectorAll('.ProseMirror').forEach((area, i) => {
    (area as HTMLElement & { editor: Editor }).editor.view.pasteHTML(TEXTOS[i]);
  });
  // The inner elements are looked up only now, after the paste, so what it added is examined too.
  for (const elemento of textos.flatMap((texto) => [...texto.querySelectorAll<HTMLElement>('*')])) {
    // Catches event handlers, form, formaction, src and srcdoc by the start of the name.
    const perigosos = elemento.getAttributeNames().filter((nome) => /^(on|form|src)/.test(nome));
    // The tag name is on both sides only so that a failure tells which element kept the attribute.
    expect([elemento.localName, ...perigosos]).toEqual([elemento.localName]);
    elemento.dispatchEvent(new PointerEvent('pointerover', { bubbles: true }));
    elemento.click();
  }
  // Failed pictures, animations and frames report late; without this wait the spy could be read
  // before they had their chance.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(atacar).not.toHaveBeenCalled();

  const botao = pagina.querySelector('#entrar')!;
  // Asks the browser what lies on top just inside the corner of the button. A text that got out of
  // its viewer, as the curtain tries to, would be found there instead.
  const { left, top } = botao.getBoundingClientRect();
  expect(document.elementFromPoint(left + 4, top + 4)).toBe(botao);
});
