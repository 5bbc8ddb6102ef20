/*
 * Tests the field together with its modal, through a reactive form control as an application would
 * use it. The shared opening step sets the value, clicks the button and waits for the modal, then
 * hands back readers and a way to click buttons by their label. Each test acts in the modal, waits
 * until it is gone and looks at what the control holds. Image addresses come from a stub, so no
 * service has to answer.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { provideRouter } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideStore } from '@ngxs/store';
import { EMPTY, of } from 'rxjs';
import { formularioPronto } from '../../../../testing/formulario';
import type { BlocoConteudo, Conteudo } from '../../../core/content/bloco-conteudo.model';
import type { Imagem } from '../../../core/files/imagem.model';
import { ImagensService } from '../../../core/files/imagens.service';
import { NavegacaoState } from '../../../core/navigation/navegacao.state';
import { ConteudoCampoConteudoComponent } from './conteudo-campo-conteudo.component';

@Component({
  selector: 'app-teste',
  imports: [ConteudoCampoConteudoComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<conteudo-campo-conteudo titulo="Sobre" [formControl]="campo" />`,
})
class TesteComponent {
  readonly campo = new FormControl<Conteudo | null>(null);
}

const texto = (index: number, html: string): BlocoConteudo => ({ tipo: 'texto', index, html });
/**
 * The stub of the image service gives back this address as it is, so the picture needs no request.
 */
const foto = (id: string): Imagem => ({ id, doc: '/a', caminho: id, url: 'data:,' });

describe('Content field', () => {
  const abrir = async (valor: Conteudo | null) => {
    // Without animations the modal opens and closes with no transition to wait for. The modal's
    // inputs are signals, which Ionic can set only through the setInput API switched on here.
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular({ mode: 'md', animated: false, useSetInputAPI: true }),
        provideStore([NavegacaoState]),
        provideRouter([]),
        {
          provide: ImagensService,
          useValue: { obterUrlImagem: (i: Imagem) => (i?.url ? of(i.url) : EMPTY) },
        },
      ],
    });
    const fixture = TestBed.createComponent(TesteComponent);
    const { campo } = fixture.componentInstance;
    // Set before the first change detection, so the field starts out with this value.
    campo.setValue(valor);
    fixture.autoDetectChanges();
    await fixture.whenStable();
    const elemento: HTMLElement = fixture.nativeElement;
    // A field with content has two such buttons, above and below the preview; the first one is
    // enough.
    elemento.querySelector<HTMLElement>('ion-button')!.click();
    // The modal's code is imported on demand and its element is placed outside the fixture, hence
    // the wait and the search in the whole document. The footer shows that its content has been
    // drawn.
    const modal = await vi.waitFor(() => {
      const aberto = document.querySelector('conteudo-campo-conteudo-modal');
      expect(aberto?.querySelector('ion-footer')).toBeTruthy();
      return aberto as HTMLElement;
    });
    // Compares the whole trimmed label, and throws when no button has it.
    const clicar = (nome: string) =>
      [...modal.querySelectorAll<HTMLElement>('ion-button')]
        .find((botao) => botao.textContent!.trim() === nome)!
        .click();
    const titulos = () =>
      [...modal.querySelectorAll('section h2')].map((h) => h.textContent!.trim());
    const fechado = () => vi.waitFor(() => expect(document.querySelector('ion-modal')).toBeNull());
    await formularioPronto();
    return { campo, elemento, modal, clicar, titulos, fechado };
  };

  it('opens the blocks in their order, and closes the gaps when they are saved', async () => {
    // The indexes 0, 2 and 5 leave gaps, and the object below does not list its blocks in order.
    const video: BlocoConteudo = { tipo: 'youtube', index: 5, url: 'https://v' };
    const { campo, clicar, titulos, fechado } = await abrir({
      5: video,
      0: texto(0, '<p>a</p>'),
      2: texto(2, '<p>b</p>'),
    });
    expect(titulos()).toEqual(['1) Tipo: Texto', '2) Tipo: Texto', '3) Tipo: Youtube']);
    clicar('Salvar');
    await fechado();
    // The gaps are closed: 2 becomes 1 and 5 becomes 2. The texts were not edited, so they come
    // back as plain strings, just as they went in.
    expect(campo.value).toEqual({
      0: texto(0, '<p>a</p>'),
      1: texto(1, '<p>b</p>'),
      2: { ...video, index: 2 },
    });
    expect(campo.touched).toBe(true);
  });

  it('gives each of many pictures a block of its own, in its place', async () => {
    // Makes a picture block that still holds a list of images, which the type of a block does not
    // allow for; hence the cast.
    const varias = (index: number, ...ids: string[]) =>
      ({ tipo: 'imagem', index, imagem: ids.map(foto) }) as unknown as BlocoConteudo;
    const { campo, clicar, titulos, fechado } = await abrir({
      0: varias(0, 'a', 'b'),
      1: texto(1, '<p>x</p>'),
      2: varias(2, 'c', 'd'),
      3: texto(3, '<p>y</p>'),
    });
    // Two pictures, a text, two pictures and a text make six blocks once the modal's pause has
    // passed and the lists are split.
    await vi.waitFor(() => expect(titulos()).toHaveLength(6));
    clicar('Salvar');
    await fechado();
    const blocos = Object.values(campo.value!);
    // Reduces each block to its image id or its text, so that one comparison covers both number
    // and order.
    expect(blocos.map(({ imagem, html }) => (imagem as Imagem)?.id ?? html)).toEqual([
      ...['a', 'b', '<p>x</p>'],
      ...['c', 'd', '<p>y</p>'],
    ]);
  });

  it('saves all pictures that were chosen a moment ago', async () => {
    const { campo, modal, clicar, fechado } = await abrir(null);
    clicar('Imagem');
    const seletor = await vi.waitFor(() => {
      const encontrado = modal.querySelector<HTMLInputElement>('input[type=file]');
      expect(encontrado).toBeTruthy();
      return encontrado!;
    });
    // One drawing is encoded once and serves all eight files. They differ in their names alone,
    // and the last check compares these.
    const tela = new OffscreenCanvas(4000, 3000);
    tela.getContext('2d')!.fillRect(0, 0, 4000, 3000);
    const conteudo = await tela.convertToBlob({ type: 'image/png' });
    // The files of an input can be set only from a FileList, and a DataTransfer is the way to
    // build one.
    const escolhidas = new DataTransfer();
    const nomes = Array.from({ length: 8 }, (_, i) => `${i}.png`);
    for (const nome of nomes) {
      escolhidas.items.add(new File([conteudo], nome, { type: 'image/png' }));
    }
    seletor.files = escolhidas.files;
    // Setting the files from a script fires no event, so the change is announced by hand.
    seletor.dispatchEvent(new Event('change'));
    // Clicked without any wait, while the modal's pause before splitting is still running. All
    // eight pictures must arrive, each in a block of its own and in the order of choice.
    clicar('Salvar');
    await fechado();
    const blocos = Object.values(campo.value!);
    expect(blocos.map(({ imagem }) => (imagem as { nome?: string }).nome)).toEqual(nomes);
  });

  it('refuses a block without its content, and drops everything on "Fechar"', async () => {
    const { campo, modal, clicar, titulos, fechado } = await abrir(null);
    expect(modal.textContent).toContain('Adicione algum tipo de conteúdo!');
    clicar('Texto');
    await vi.waitFor(() => expect(titulos()).toEqual(['1) Tipo: Texto']));
    clicar('Salvar');
    // That something does not happen can only be seen after giving it time; an accepted save would
    // have closed the modal by now.
    await new Promise((resolve) => setTimeout(resolve, 700));
    expect(modal.isConnected).toBe(true);
    clicar('Fechar');
    await fechado();
    // The text block that was added is gone with the modal, and the control does not even count as
    // touched.
    expect(campo.value).toBeNull();
    expect(campo.touched).toBe(false);
  });
});
