/*
 * Adds to CampoArquivos what is particular to pictures: taking, checking, enlarging and rotating
 * them. In a browser adicionar clicks the file input; on a phone it goes through CameraService,
 * and the photo ends in incluir. Camera and rotation both run inside trabalhar. A rotated picture
 * is a new item, handed to mudar in a new list, and the old list is left as it was.
 */
import { AsyncPipe } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';
import type { Arquivo } from '../../../core/files/arquivo.model';
import type { PedidoRotacao } from '../arquivos';
import { CameraService } from '../camera.service';
import { CampoArquivos, type ItemArquivo } from '../campo-arquivos';
import { EnderecoImagemPipe } from '../endereco-imagem.pipe';
import { mimeTypeImagem } from '../mime-types';
import { abrirZoom } from '../zoom/abrir-zoom';

/**
 * The keys are also the choices on the action sheet, so the chosen text leads straight to its
 * angle.
 */
const ROTACOES: Record<string, PedidoRotacao['angulo']> = {
  'Rotacionar p/ direita': 90,
  'Rotacionar p/ esquerda': -90,
  'Rotacionar 180 graus': 180,
};

/** Pictures from the camera, the photo library or the browser's file picker. */
@Component({
  selector: 'arq-campo-imagem',
  imports: [AsyncPipe, BotaoIconeDirective, EnderecoImagemPipe, IonButton, IonIcon, IonSpinner],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: '../campo-arquivos.html',
  styleUrl: '../campo-arquivos.css',
})
export class ArqCampoImagemComponent extends CampoArquivos {
  private readonly camera = inject(CameraService);

  /** On a phone: the photo library besides the camera. */
  readonly podeSelecionar = input(false, { transform: booleanAttribute });
  /** On a phone: the pictures stay in files on the device until they are sent. */
  readonly local = input(false, { transform: booleanAttribute });

  protected readonly tiposAceitos = () => 'image/png,image/jpeg';
  protected readonly textos = {
    adicionar: 'Adicionar uma Foto',
    adicionarVarios: 'Adicionar Fotos',
    alterar: 'Alterar a foto',
    item: 'foto',
  };

  protected readonly mimeType = mimeTypeImagem;

  /** Half a download, or a picture of another kind that was only renamed, would be kept as a broken one. */
  protected override async conferir(arquivo: Blob): Promise<void> {
    try {
      // Decoding is the test: createImageBitmap rejects data that it cannot read as a picture. The
      // bitmap itself is not needed, so its memory is given back at once.
      (await createImageBitmap(arquivo)).close();
    } catch {
      throw new Error('Não foi possível abrir esta imagem, escolha outra!');
    }
  }

  protected async adicionar(seletor: HTMLInputElement): Promise<void> {
    if (!this.nativo) {
      seletor.click();
    } else if (!this.podeSelecionar()) {
      // True asks for the camera, false for the photo library.
      await this.tirarFoto(true);
    } else {
      const opcoes = ['Tirar uma foto', 'Selecionar uma foto'];
      const escolha = await this.modais.mostrarActionSheet(opcoes, 'Opções');
      // Without a choice nothing happens; otherwise the first option means the camera.
      if (escolha) await this.tirarFoto(escolha === opcoes[0]);
    }
  }

  protected abrir(_item: ItemArquivo, { currentTarget }: Event): void {
    // The browser clears currentTarget once the event has been handled, so it must be read before
    // any wait. While no img is drawn, a tap does nothing.
    const img = (currentTarget as HTMLElement).querySelector('img');
    if (img) void abrirZoom(this.modais, img);
  }

  /**
   * Rotation needs the data itself, so an item that has only an address is refused. As a type
   * guard this also lets editar use base64 without a cast.
   */
  protected override podeEditar(item: ItemArquivo): item is Arquivo & { base64: string } {
    return 'base64' in item && !!item.base64;
  }

  /** Turns a picture; it keeps its name and its place. */
  protected override async editar(posicao: number): Promise<void> {
    const item = this.itens()[posicao];
    if (!this.podeEditar(item)) return;
    const escolha = await this.modais.mostrarActionSheet(
      Object.keys(ROTACOES),
      'Em qual direção você deseja rotacionar a imagem?',
      'Opções para edição',
    );
    if (!escolha) return;
    await this.trabalhar(async () => {
      const { arquivos } = this;
      const { conteudo, base64 } = await arquivos.rotacionarImagem(
        arquivos.obterConteudo(item) ?? item.base64,
        ROTACOES[escolha],
      );
      const novo = arquivos.guardarConteudo({ ...item, base64 }, conteudo);
      this.anunciarResultado();
      // The list is read again after the wait and the item is found by identity, not by posicao.
      // If the picture at 1 has moved to 0 because the one before it was removed, it is still the
      // one replaced; if it has gone itself, nothing is.
      this.mudar(this.itens().map((outro) => (outro === item ? novo : outro)));
    });
  }

  private async tirarFoto(camera: boolean): Promise<void> {
    await this.trabalhar(async () => {
      const foto = await this.camera.getPicture(camera, this.local());
      // The camera answers with base64 text, or with an object for a picture kept in a file on the
      // device. Null or undefined adds nothing.
      if (typeof foto === 'string') {
        this.incluir({ mimeType: mimeTypeImagem(foto), base64: foto });
      } else if (foto) {
        // A file on the device needs an address before it can be shown, so that is fetched first.
        this.incluir({ ...foto, url: await this.arquivos.urlImagem(foto.local) });
      }
    });
  }
}
