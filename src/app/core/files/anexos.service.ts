import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import { firstValueFrom, type Observable } from 'rxjs';
import { BancoDadosService } from '../data/banco-dados.service';
import { caminhoNovoArquivo, ehArquivoNovo, type Arquivo } from './arquivo.model';
import type { Anexo } from './imagem.model';
import { enderecoDaReferencia, gravarReferencia } from './referencias';
import { AdicionarArquivo } from './upload-arquivo.actions';

/** Turns the value of an attachment field into the reference that a record keeps, and a reference into an address. */
@Injectable({ providedIn: 'root' })
export class AnexosService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly store = inject(Store);

  /** `doc` is the path of the owning document. A new file is queued; its transfer is not waited for. */
  async salvarAnexo(doc: string, anexo: Arquivo | Anexo | null | undefined): Promise<Anexo | null> {
    if (!anexo) {
      return null;
    }
    const id = this.bancoDados.gerarNovoId();
    if (ehArquivoNovo(anexo)) {
      const { local, base64, mimeType } = anexo;
      const caminho = caminhoNovoArquivo(doc, id, anexo, '.pdf');
      const referencia = { id, doc, caminho, mimeType };
      const arquivo = { ...referencia, ...(local ? { local } : { base64 }) };
      await firstValueFrom(this.store.dispatch(new AdicionarArquivo({ tipo: 'anexo', arquivo })));
      return referencia;
    }
    if (anexo.doc === doc) {
      return anexo;
    }
    // Still on its way for another owner: this one gets the address as soon as there is one.
    if (!anexo.url) {
      const { caminho, mimeType = null, id: origem } = anexo;
      const arquivo = { id, doc, caminho, mimeType, origem };
      await firstValueFrom(this.store.dispatch(new AdicionarArquivo({ tipo: 'anexo', arquivo })));
      return { id, doc, caminho };
    }
    const { caminho, url, mimeType = null } = anexo;
    const copia = { id, doc, caminho, url, mimeType };
    await this.bancoDados.setarValor(`/anexos/${id}`, copia, { silencioso: true });
    return copia;
  }

  /** Writes the record of a file that has arrived; rejects when it could not be written. */
  salvouAnexo(anexo: Anexo): Promise<unknown> {
    return gravarReferencia(this.bancoDados, '/anexos/', anexo);
  }

  obterUrlAnexo(anexo: Partial<Anexo> | null | undefined): Observable<string> {
    return enderecoDaReferencia(this.bancoDados, '/anexos/', anexo);
  }
}
