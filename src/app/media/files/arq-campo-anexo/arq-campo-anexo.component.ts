/*
 * Adds to CampoArquivos what is particular to attachments: the accepted types, the labels, the
 * icons and what a tap on a file does. The mimeTypes input feeds both the filter of the file
 * picker and the check in mimeType, so the two agree. An attachment is not shown here but opened
 * by its address, through an action sent to the store.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { Store } from '@ngxs/store';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';
import { AbrirEnderecoUrl } from '../../../core/navigation/navegacao.actions';
import { CampoArquivos, type ItemArquivo } from '../campo-arquivos';
import { EnderecoImagemPipe } from '../endereco-imagem.pipe';
import { mimeTypeAnexo } from '../mime-types';

/**
 * A type that is not listed gets the general icon, see icone.
 */
const ICONES: Record<string, string> = {
  'application/pdf': 'assets/pdf.svg',
  'application/zip': 'assets/zip.svg',
  'video/mp4': 'assets/mp4.svg',
};

/** Files of any kind that the app takes, from the file picker. */
@Component({
  selector: 'arq-campo-anexo',
  imports: [AsyncPipe, BotaoIconeDirective, EnderecoImagemPipe, IonButton, IonIcon, IonSpinner],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: '../campo-arquivos.html',
  styleUrl: '../campo-arquivos.css',
})
export class ArqCampoAnexoComponent extends CampoArquivos {
  private readonly store = inject(Store);

  readonly mimeTypes = input(['application/pdf']);

  /**
   * Comma-separated, as a file input expects it: "application/pdf,application/zip" for two types.
   */
  protected readonly tiposAceitos = () => this.mimeTypes().join(',');
  protected readonly textos = {
    adicionar: 'Adicionar um arquivo',
    adicionarVarios: 'Adicionar arquivos',
    alterar: 'Alterar o arquivo',
    item: 'arquivo',
  };

  /** The file picker lets people choose what it does not offer. */
  protected readonly mimeType = (endereco: string): string => {
    const mimeType = mimeTypeAnexo(endereco);
    if (!this.mimeTypes().includes(mimeType)) {
      throw new Error(`Formato de arquivo não suportado '${mimeType}'!`);
    }
    return mimeType;
  };

  /**
   * Only opens the picker; no file is added at this point.
   */
  protected adicionar(seletor: HTMLInputElement): void {
    seletor.click();
  }

  /** A file that was just picked has no address yet. */
  protected abrir({ url }: ItemArquivo, _evento: Event): void {
    if (url) this.store.dispatch(new AbrirEnderecoUrl({ url }));
  }

  /**
   * Null means that the item needs no icon, being a picture with an address or data to show. A
   * picture with neither gets an icon like other files: "image/png" is not in ICONES, so it ends
   * at anexo.svg, as does an item without a type.
   */
  protected override icone(item: ItemArquivo): string | null {
    const temImagem = item.url || ('base64' in item && item.base64);
    if (item.mimeType?.startsWith('image/') && temImagem) return null;
    return ICONES[item.mimeType ?? ''] ?? 'assets/anexo.svg';
  }
}
