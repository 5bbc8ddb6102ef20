/*
 * Drives a picture field inside a small host form, in a real browser, from the picked file to the
 * value that the form receives. Dialogues, camera and the lookup of stored pictures are fakes,
 * whereas reading, checking and turning use the real code on pictures drawn here. Each test mounts
 * the field with a limit and a starting value, acts through its buttons or file input, then waits
 * for the form value to change. On the simulated phone the device's files are faked as well.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { Capacitor } from '@capacitor/core';
import { By } from '@angular/platform-browser';
import { provideIonicAngular } from '@ionic/angular/provide';
import { EMPTY, of } from 'rxjs';
import { page } from 'vitest/browser';
import { ModaisService } from '../../core/dialogs/modais.service';
import type { Arquivo } from '../../core/files/arquivo.model';
import type { Imagem } from '../../core/files/imagem.model';
import { ImagensService } from '../../core/files/imagens.service';
import { ArqCampoImagemComponent } from './arq-campo-imagem/arq-campo-imagem.component';
import { Arquivos } from './arquivos';
import { lerBase64 } from './base64';
import { CameraService } from './camera.service';

@Component({
  selector: 'app-teste',
  imports: [ArqCampoImagemComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <arq-campo-imagem
      podeSelecionar
      [formControl]="campo"
      [local]="local()"
      [numeroMaximoArquivos]="maximo()"
    />
  `,
})
class TesteComponent {
  /**
   * Typed as unknown because the field gives a single item, a list or null, depending on its
   * limit.
   */
  readonly campo = new FormControl<unknown>(null);
  readonly maximo = signal(1);
  readonly local = signal(false);
}

/** Red on the left, blue on the right. */
async function foto(nome: string, type = 'image/png', largura = 40, altura = 20): Promise<File> {
  const tela = new OffscreenCanvas(largura, altura);
  const desenho = tela.getContext('2d')!;
  desenho.fillStyle = '#f00';
  desenho.fillRect(0, 0, largura / 2, altura);
  desenho.fillStyle = '#00f';
  desenho.fillRect(largura / 2, 0, largura / 2, altura);
  // The type is only a label: the bytes are PNG whatever it says, so a test can offer a wrong kind
  // without needing such a file.
  return new File([await tela.convertToBlob({ type: 'image/png' })], nome, { type });
}

/** Size of a picture, and the colour of its upper left corner. */
async function ver(conteudo: Blob): Promise<[number, number, string]> {
  const imagem = await createImageBitmap(conteudo);
  const desenho = new OffscreenCanvas(imagem.width, imagem.height).getContext('2d')!;
  desenho.drawImage(imagem, 0, 0);
  // Read two pixels in from the corner, clear of the edge. Red and blue are compared with each
  // other rather than with exact values, because a turned copy is a JPEG, which changes colours
  // slightly.
  const [vermelho, , azul] = desenho.getImageData(2, 2, 1, 1).data;
  return [imagem.width, imagem.height, vermelho > azul ? 'red' : 'blue'];
}

describe('File fields', () => {
  const modais = { mostrarErro: vi.fn(), mostrarActionSheet: vi.fn(), confirmacao: vi.fn() };
  const camera = { getPicture: vi.fn() };

  // Mounts the field and waits until it is drawn. Limit and value are set before the first change
  // detection, so the field starts with both.
  const montar = async (maximo: number, valor: unknown = null) => {
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular({ mode: 'md' }),
        { provide: ModaisService, useValue: modais },
        { provide: CameraService, useValue: camera },
        {
          provide: ImagensService,
          useValue: { obterUrlImagem: (i: Imagem) => (i?.url ? of(i.url) : EMPTY) },
        },
      ],
    });
    const fixture = TestBed.createComponent(TesteComponent);
    const { campo, maximo: limite, local } = fixture.componentInstance;
    limite.set(maximo);
    campo.setValue(valor);
    fixture.autoDetectChanges();
    await fixture.whenStable();
    const elemento: HTMLElement = fixture.nativeElement;
    const componente: ArqCampoImagemComponent = fixture.debugElement.query(
      By.directive(ArqCampoImagemComponent),
    ).componentInstance;
    const botao = (name: string) =>
      page.elementLocator(elemento).getByRole('button', { name, exact: true });
    const escolher = async (...arquivos: File[]) => {
      // A script cannot build a file list directly; a DataTransfer supplies one that the input
      // accepts.
      const transferencia = new DataTransfer();
      arquivos.forEach((arquivo) => transferencia.items.add(arquivo));
      const seletor = elemento.querySelector<HTMLInputElement>('input[type=file]')!;
      seletor.files = transferencia.files;
      seletor.dispatchEvent(new Event('change'));
      // The picked files enter the list before this flag falls, so the value is complete
      // afterwards. The brackets reach a protected member.
      await vi.waitFor(() => expect(componente['ocupado']()).toBe(false));
      await fixture.whenStable();
    };
    return { campo, local, botao, escolher, elemento, fixture };
  };
  const nomes = (valor: unknown) => (valor as Arquivo[]).map(({ nome }) => nome);

  // Takes away the answers and calls of the shared fakes. Each test must therefore set its own: an
  // unanswered confirmation gives undefined, which counts as a no.
  afterEach(() => vi.resetAllMocks());

  it('gives one picture alone, which the next one replaces', async () => {
    const { campo, botao, escolher } = await montar(1);
    await expect.element(botao('Adicionar uma Foto')).toBeVisible();
    await escolher(await foto('a.png'));
    expect(campo.touched).toBe(true);
    await expect.element(botao('Alterar a foto')).toBeVisible();
    // With a limit of 1 nothing of the old list is kept, and the form gets the item itself instead
    // of a list.
    await escolher(await foto('b.png'));
    expect(campo.value).toMatchObject({ nome: 'b.png', mimeType: 'image/png' });
    modais.confirmacao.mockResolvedValue(true);
    await botao('Remover b.png').click();
    await vi.waitFor(() => expect(campo.value).toBeNull());
  });

  it('keeps a list up to its limit, and refuses another kind of file in words', async () => {
    const { campo, escolher } = await montar(3);
    // With a limit of 3 the first two stay and each further file takes the last place: a, b, c
    // becomes a, b, d and then a, b, e.
    await escolher(...(await Promise.all(['a', 'b', 'c', 'd', 'e'].map((nome) => foto(nome)))));
    expect(nomes(campo.value)).toEqual(['a', 'b', 'e']);

    campo.setValue([]);
    // The second file ends the reading, so the third is not reached; the first was already read
    // and still enters the list.
    await escolher(await foto('a'), await foto('b', 'image/gif'), await foto('c'));
    expect(nomes(campo.value)).toEqual(['a']);
    expect(modais.mostrarErro).toHaveBeenCalledExactlyOnceWith(
      new Error("Formato de imagem não suportado 'gif'!"),
    );
  });

  it('refuses a broken picture and keeps the one before', async () => {
    const { campo, escolher } = await montar(1);
    await escolher(await foto('a.png'));
    // Thirty bytes are too few for the picture, yet its label still says PNG. The kind passes, and
    // only the check of the content can refuse it.
    await escolher(new File([(await foto('b.png')).slice(0, 30)], 'b.png', { type: 'image/png' }));
    await vi.waitFor(() =>
      expect(modais.mostrarErro).toHaveBeenCalledExactlyOnceWith(
        new Error('Não foi possível abrir esta imagem, escolha outra!'),
      ),
    );
    // The check throws before the file is set aside for the list, so nothing replaces the first
    // picture.
    expect(campo.value).toHaveProperty('nome', 'a.png');
  });

  it('turns a picture, which keeps its name and its place', async () => {
    // Has an address but was not picked here, so it stands for a picture that is already stored.
    const guardada = { id: 'x', doc: '/a', caminho: '/a/x.jpeg', url: 'data:,' };
    const { campo, botao, escolher } = await montar(3, [guardada]);
    await escolher(await foto('a.png'), await foto('b.png'));
    await expect.element(botao('Girar a.png')).toBeVisible();
    // The stored picture has no name and would go by its position; no button to turn it is
    // offered.
    expect(botao('Girar foto 1').elements()).toEqual([]);
    modais.mostrarActionSheet.mockResolvedValue('Rotacionar p/ direita');
    const antes = campo.value as Arquivo[];
    await botao('Girar a.png').click();
    // Each change hands the form a new array, so a different reference shows that the turning is
    // done.
    await vi.waitFor(() => expect(campo.value).not.toBe(antes));
    const [primeira, virada, ultima] = campo.value as Arquivo[];
    expect([primeira, ultima]).toEqual([guardada, antes[2]]);
    expect(virada).toMatchObject({ nome: 'a.png', mimeType: 'image/png' });
    // A quarter turn to the right makes 40 by 20 into 20 by 40 and brings the red left side to the
    // top.
    expect(await ver(await (await fetch(virada.base64!)).blob())).toEqual([20, 40, 'red']);
  });

  it('turns in each direction', async () => {
    const arquivos = new Arquivos();
    const arquivo = await foto('a.png');
    const original = await lerBase64(arquivo);
    const virar = async (imagem: Blob | string, angulo: -90 | 180) =>
      ver((await arquivos.rotacionarImagem(imagem, angulo)).conteudo);
    // To the left, the blue right side comes to the top. The half turn below keeps 40 by 20 and
    // swaps the sides. One source is a data address and the other a file, as both are accepted.
    expect(await virar(original, -90)).toEqual([20, 40, 'blue']);
    expect(await virar(arquivo, 180)).toEqual([40, 20, 'blue']);
    // The address holds a single byte, which cannot be decoded as a picture; the promise must
    // reject rather than stay open.
    const quebrada = arquivos.rotacionarImagem('data:image/png;base64,AA==', 90);
    await expect(quebrada).rejects.toThrow('Não foi possível rotacionar a imagem!');
  });

  it('on a phone takes pictures with the camera, and leaves them there when asked', async () => {
    // Must come before mounting, since the field asks for the platform once, when it is created.
    vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
    const { campo, local, botao, fixture } = await montar(1);
    modais.mostrarActionSheet.mockResolvedValue('Selecionar uma foto');
    camera.getPicture.mockResolvedValue('data:image/jpeg;base64,AA==');
    await botao('Adicionar uma Foto').click();
    await vi.waitFor(() => expect(campo.value).toBeTruthy());
    expect(campo.value).toEqual({ mimeType: 'image/jpeg', base64: 'data:image/jpeg;base64,AA==' });
    // The first false means the photo library, the second that the picture comes as data and not
    // as a path.
    expect(camera.getPicture).toHaveBeenCalledWith(false, false);

    local.set(true);
    // Lets the changed input reach the field before the next tap.
    await fixture.whenStable();
    // There is no device file behind the path, so its address is supplied here.
    vi.spyOn(TestBed.inject(Arquivos), 'urlImagem').mockResolvedValue('data:,');
    modais.mostrarActionSheet.mockResolvedValue('Tirar uma foto');
    camera.getPicture.mockResolvedValue({ mimeType: 'image/jpeg', local: 'file:///x.jpeg' });
    await botao('Alterar a foto').click();
    await vi.waitFor(() => expect(campo.value).toHaveProperty('local', 'file:///x.jpeg'));
    expect(campo.value).toHaveProperty('url', 'data:,');
    expect(camera.getPicture).toHaveBeenCalledWith(true, true);

    const excluir = vi.spyOn(TestBed.inject(Arquivos), 'excluirArquivo').mockResolvedValue(true);
    modais.confirmacao.mockResolvedValue(true);
    // Kept so that a copy can be put back below: equal in content, but another object.
    const guardada = campo.value;
    await botao('Remover foto 1').click();
    // The field deletes a device file only if it added that very object itself, and only after the
    // confirmation.
    await vi.waitFor(() => expect(excluir).toHaveBeenCalledExactlyOnceWith('file:///x.jpeg'));
    // Removed from another form's value, the picture may still be needed there.
    campo.setValue({ ...(guardada as Arquivo) });
    await fixture.whenStable();
    await botao('Remover foto 1').click();
    await vi.waitFor(() => expect(campo.value).toBeNull());
    // The copy has the same path but is not among the objects picked here, so the count stays at
    // one.
    expect(excluir).toHaveBeenCalledOnce();
  });
});
