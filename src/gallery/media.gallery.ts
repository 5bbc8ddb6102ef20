/*
 * Shows the fields for pictures, attachments, formatted text and mixed content in one form, with a
 * slider below it. The pictures are drawn by foto as SVG and travel inside their own url, so none
 * has to be fetched from a server. The form and the slider are not connected: the slider reads the
 * fotos array, while each field keeps its value in its control.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import type { Arquivo } from '../app/core/files/arquivo.model';
import type { Imagem } from '../app/core/files/imagem.model';
import { IMPORTS_FORMULARIO } from '../app/forms/imports-formulario';
import { ArqCampoAnexoComponent } from '../app/media/files/arq-campo-anexo/arq-campo-anexo.component';
import { ArqCampoImagemComponent } from '../app/media/files/arq-campo-imagem/arq-campo-imagem.component';
import { ArqSliderComponent } from '../app/media/files/arq-slider/arq-slider.component';
import { ConteudoCampoConteudoComponent } from '../app/media/content/conteudo-campo-conteudo/conteudo-campo-conteudo.component';
import { ConteudoCampoHtmlComponent } from '../app/media/content/conteudo-campo-html/conteudo-campo-html.component';
import type { Conteudo } from '../app/core/content/bloco-conteudo.model';

/**
 * The colour is also the identity: foto('#68a') has the id "#68a" and the path
 * "/galeria/#68a.svg". Two calls with one colour give distinct objects with the same id, so one
 * list should not hold a colour twice. Encoding the SVG is needed because the "#" of a colour
 * would otherwise end the data and begin a fragment.
 */
const foto = (cor: string): Imagem => ({
  id: cor,
  doc: '/galeria',
  caminho: `/galeria/${cor}.svg`,
  url:
    'data:image/svg+xml,' +
    encodeURIComponent(
      `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300" width="400" height="300"><path fill="${cor}" d="M0 0h400v300H0z"/><circle cx="300" cy="80" r="40" fill="#fff"/><path fill="#0003" d="m0 300 130-160 90 100 60-60 120 120z"/></svg>`,
    ),
});

/**
 * Attributes without brackets pass strings: numeroMaximoArquivos receives "4" and not 4, and
 * podeSelecionar receives an empty string, so these inputs have to accept text. mimeTypes is bound
 * with brackets because it has to arrive as an array.
 */
@Component({
  selector: 'app-media-gallery',
  imports: [
    IMPORTS_FORMULARIO,
    ArqCampoAnexoComponent,
    ArqCampoImagemComponent,
    ArqSliderComponent,
    ConteudoCampoConteudoComponent,
    ConteudoCampoHtmlComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario">
      <form-linha rotulo="Minha Foto">
        <arq-campo-imagem formControlName="foto" formCampoFormulario podeSelecionar />
      </form-linha>
      <form-linha rotulo="Fotos" dica="Até quatro">
        <arq-campo-imagem formControlName="fotos" formCampoFormulario numeroMaximoArquivos="4" />
      </form-linha>
      <form-linha rotulo="Só para ver">
        <arq-campo-imagem formControlName="fixa" formCampoFormulario />
      </form-linha>
      <form-linha rotulo="Anexos">
        <arq-campo-anexo
          formControlName="anexos"
          formCampoFormulario
          numeroMaximoArquivos="5"
          [mimeTypes]="['image/jpeg', 'image/png', 'video/mp4', 'application/pdf']"
        />
      </form-linha>
      <form-linha rotulo="Texto">
        <conteudo-campo-html
          formControlName="texto"
          formCampoFormulario
          placeholder="Informe um Texto"
        />
      </form-linha>
      <form-linha rotulo="Conteúdo">
        <conteudo-campo-conteudo
          formControlName="conteudo"
          formCampoFormulario
          titulo="Sobre o estabelecimento"
        />
      </form-linha>
    </form>
    <arq-slider [imagens]="fotos" />
  `,
})
export class MediaGalleryComponent {
  /**
   * Feeds the slider alone. The control of the same name builds its own two pictures, so an edit
   * in the field leaves the slider as it is.
   */
  protected readonly fotos = [foto('#68a'), foto('#a86'), foto('#86a')];
  /**
   * foto starts as null and is required, so the form is invalid until a picture is chosen. fotos
   * starts with two pictures where the template sets a maximum of four. In conteudo each block
   * repeats its key as index, and the two have to agree when blocks are added. texto starts as
   * plain text with a line break instead of markup. anexos holds two types that the field's
   * mimeTypes list, PDF and MP4, and two that it does not, ZIP and QuickTime; their path is the
   * same, so the id tells them apart.
   */
  protected readonly formulario = new FormGroup({
    foto: new FormControl<Imagem | Arquivo | null>(null, Validators.required),
    fotos: new FormControl([foto('#68a'), foto('#a86')]),
    texto: new FormControl('Linha 1\nLinha 2', Validators.required),
    conteudo: new FormControl<Conteudo>({
      0: { tipo: 'texto', index: 0, html: '<h2>Bem-vindo</h2><p>Um texto <b>nosso</b>.</p>' },
      1: { tipo: 'imagem', index: 1, imagem: foto('#8a6') },
    }),
    fixa: new FormControl({ value: foto('#8a6'), disabled: true }),
    anexos: new FormControl(
      ['application/pdf', 'application/zip', 'video/mp4', 'video/quicktime'].map((mimeType) => ({
        mimeType,
        id: mimeType,
        doc: '/galeria',
        caminho: '/galeria/x',
      })),
    ),
  });
}
