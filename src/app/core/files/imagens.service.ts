import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import { firstValueFrom, type Observable } from 'rxjs';
import { BancoDadosService } from '../data/banco-dados.service';
import { caminhoNovoArquivo, ehArquivoNovo, type Arquivo } from './arquivo.model';
import { enderecoDaReferencia, gravarReferencia } from './referencias';
import type { Imagem } from './imagem.model';
import { AdicionarArquivo } from './upload-arquivo.actions';

/** Turns the value of a picture field into the reference that a record keeps, and a reference into an address. */
@Injectable({ providedIn: 'root' })
export class ImagensService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly store = inject(Store);

  /** `doc` is the path of the owning document. A new picture is queued; its transfer is not waited for. */
  async salvarImagem(
    doc: string,
    imagem: Arquivo | Imagem | null | undefined,
  ): Promise<Imagem | null> {
    if (!imagem) {
      return null;
    }
    const id = this.bancoDados.gerarNovoId();
    if (ehArquivoNovo(imagem)) {
      const { local, base64, mimeType = null, extras = null } = imagem;
      const referencia = { id, doc, caminho: caminhoNovoArquivo(doc, id, imagem, '.jpeg') };
      const arquivo = { ...referencia, ...(local ? { local } : { base64 }), mimeType, extras };
      await firstValueFrom(this.store.dispatch(new AdicionarArquivo({ tipo: 'imagem', arquivo })));
      return referencia;
    }
    if (imagem.doc === doc) {
      return imagem;
    }
    // Still on its way for another owner: this one gets the address as soon as there is one.
    if (!imagem.url) {
      const { caminho, mimeType = null, id: origem } = imagem;
      const arquivo = { id, doc, caminho, mimeType, origem };
      await firstValueFrom(this.store.dispatch(new AdicionarArquivo({ tipo: 'imagem', arquivo })));
      return { id, doc, caminho };
    }
    const { caminho, url, mimeType = null } = imagem;
    const copia = { id, caminho, url, doc, mimeType, comprimida: true };
    await this.bancoDados.setarValor(`/imagens/${id}`, copia, { silencioso: true });
    return { id, doc, caminho, url };
  }

  /** Writes the record of a picture that has arrived; rejects when it could not be written. */
  salvouImagem(imagem: Imagem): Promise<unknown> {
    return gravarReferencia(this.bancoDados, '/imagens/', imagem);
  }

  obterUrlImagem(imagem: Partial<Imagem> | null | undefined): Observable<string> {
    return enderecoDaReferencia(this.bancoDados, '/imagens/', imagem);
  }
}
