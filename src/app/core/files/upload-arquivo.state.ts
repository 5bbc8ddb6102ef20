import { inject, Injectable } from '@angular/core';
import { Action, Selector, State, Store, type NgxsOnInit, type StateContext } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../data/banco-dados.service';
import { ArquivoPerdido } from '../data/storage-firebase.service';
import { canalEntreAbas } from '../device/canal-entre-abas';
import { LocalStorage } from '../device/local-storage';
import { ReportarOcorrencia } from '../errors/reportar-erros.actions';
import { BLOQUEAR_BD_SELECTOR, FN_UPLOAD_ANEXO, FN_UPLOAD_IMAGEM } from '../tokens';
import { comTrava } from './com-trava';
import { ConteudoArquivosService } from './conteudo-arquivos.service';
import { desistiuPorOra, semRemedio, TransferenciaService } from './transferencia.service';
import {
  AdicionarArquivo,
  RealizarUpload,
  RemoverArquivo,
  type ItemUpload,
  type ResultadoUpload,
} from './upload-arquivo.actions';

/** An entry as the queue keeps it: the content of a file in memory lies in a record of its own, under `chave`. */
interface ItemFila extends ItemUpload {
  chave: string;
}

export interface UploadArquivoStateModel {
  arquivos: ItemFila[];
  uploadEmAndamento: boolean;
  /** Entries that wait for the next start of the app. */
  adiados: string[];
}

const COLECOES = { imagem: 'imagens', anexo: 'anexos' };

type Contexto = StateContext<UploadArquivoStateModel>;

export const CHAVE_FILA = 'arquivos';
const TRAVA_FILA = 'tarvo-arquivos-fila';
const TRAVA_ENVIO = 'tarvo-arquivos-envio';

/** Files on their way to the storage. The queue survives restarts and is shared by all tabs; one of them sends. */
@State<UploadArquivoStateModel>({
  name: 'UploadArquivoState',
  defaults: { arquivos: [], uploadEmAndamento: false, adiados: [] },
})
@Injectable()
export class UploadArquivoState implements NgxsOnInit {
  private readonly store = inject(Store);
  private readonly localStorage = inject(LocalStorage);
  private readonly conteudos = inject(ConteudoArquivosService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly transferencia = inject(TransferenciaService);
  private readonly bloqueado = inject(BLOQUEAR_BD_SELECTOR);
  private readonly acaoImagem = inject(FN_UPLOAD_IMAGEM);
  private readonly acaoAnexo = inject(FN_UPLOAD_ANEXO);
  /** Tells the other tabs that the queue has changed. */
  private readonly mudou = canalEntreAbas('arquivos');
  /** Keys of the entries that this very page has added. */
  private readonly daqui = new Set<string>();

  /** The files that have not arrived yet. */
  @Selector()
  static arquivos({ arquivos }: UploadArquivoStateModel): ItemUpload[] {
    return arquivos;
  }

  @Selector()
  static podeRealizarUpload(estado: UploadArquivoStateModel): boolean {
    return !estado.uploadEmAndamento && aEnviar(estado).length > 0;
  }

  ngxsOnInit(ctx: Contexto): void {
    const lerFila = () => this.mudarFila(ctx).catch((erro) => this.reportar('ngxsOnInit', erro));
    void lerFila();
    // Another tab may be closed with files unsent. The one that stays waits for its turn, and sends what is left.
    this.mudou.onmessage = lerFila;
    document.addEventListener('visibilitychange', () => {
      if (document.visibilityState === 'visible') void lerFila();
    });
  }

  /** Resolves when the file is safe on the device, and rejects when the device cannot keep it. */
  @Action(AdicionarArquivo)
  async adicionarArquivo(ctx: Contexto, { payload }: AdicionarArquivo): Promise<void> {
    const { base64, ...arquivo } = payload.arquivo;
    const item: ItemFila = {
      tipo: payload.tipo,
      arquivo,
      chave: crypto.getRandomValues(new Uint32Array(4)).join('-'),
    };
    this.daqui.add(item.chave);
    try {
      await this.mudarFila(ctx, async (fila) => {
        if (base64) {
          await this.conteudos.guardar(item.chave, base64);
        }
        // The same file may be wanted by several owners.
        return [
          ...fila.filter((outro) => arquivo.origem || outro.arquivo.caminho !== arquivo.caminho),
          item,
        ];
      });
    } catch (erro) {
      this.reportar('Acoes.AdicionarArquivo', erro);
      throw new Error(
        'Não foi possível guardar o arquivo neste aparelho, verifique se há espaço livre!',
      );
    }
  }

  @Action(RemoverArquivo)
  async removerArquivo(ctx: Contexto, { payload }: RemoverArquivo): Promise<void> {
    // A file chosen anew under the same path is another entry, and still has to be sent.
    const item = ctx.getState().arquivos.find(({ arquivo }) => arquivo === payload);
    if (item) {
      await this.mudarFila(ctx, async (fila) => fila.filter((outro) => outro !== item));
    }
  }

  @Action(RealizarUpload)
  async realizarUpload(ctx: Contexto): Promise<void> {
    if (ctx.getState().uploadEmAndamento || this.escritaBloqueada()) {
      return;
    }
    ctx.patchState({ uploadEmAndamento: true });
    try {
      await this.transferencia.preparar();
      await comTrava(TRAVA_ENVIO, async () => {
        // Another tab may have sent some of them while this one waited.
        await this.mudarFila(ctx);
        for (const item of aEnviar(ctx.getState())) {
          if (this.escritaBloqueada()) {
            return;
          }
          await this.enviar(ctx, item);
        }
      });
    } catch (erro) {
      this.reportar('Acoes.RealizarUpload', erro);
      // The device's own store fails: another run would only fail again at once.
      ctx.patchState({ adiados: ctx.getState().arquivos.map(({ chave }) => chave) });
    } finally {
      ctx.patchState({ uploadEmAndamento: false });
    }
  }

  private async enviar(ctx: Contexto, item: ItemFila): Promise<void> {
    let url: string | null = null;
    try {
      url = (await this.jaChegou(item))
        ? null
        : item.arquivo.origem
          ? await this.obterEnderecoOrigem(item)
          : await this.transferencia.enviar(item.arquivo, item.chave);
      if (url) {
        await firstValueFrom(ctx.dispatch(this.acaoAoConcluir(item, url)));
      }
    } catch (erro) {
      if (desistiuPorOra(erro)) {
        return;
      }
      this.reportar('Acoes.RealizarUpload', erro);
      // A file that has arrived still needs its record.
      if (url || !semRemedio(erro)) {
        ctx.patchState({ adiados: [...ctx.getState().adiados, item.chave] });
        return;
      }
    }
    await firstValueFrom(ctx.dispatch(new RemoverArquivo(item.arquivo)));
  }

  private async obterEnderecoOrigem({ tipo, arquivo: { origem } }: ItemFila): Promise<string> {
    const registro = await this.bancoDados.obterDocServer<{ url?: string }>(
      `/${COLECOES[tipo]}/${origem}`,
    );
    if (!registro?.url) throw new ArquivoPerdido('O arquivo original não foi enviado.');
    return registro.url;
  }

  /**
   * Another page may have ended after writing the file's record and before clearing the queue. Sending the file again
   * would change its address, which not everybody may correct in the record.
   */
  private async jaChegou({ tipo, arquivo, chave }: ItemFila): Promise<boolean> {
    if (this.daqui.has(chave)) {
      return false;
    }
    return this.bancoDados
      .obterDocServer(`/${COLECOES[tipo]}/${arquivo.id}`)
      .then(Boolean, () => false);
  }

  private acaoAoConcluir({ tipo, arquivo }: ItemFila, url: string): object {
    const { id, doc, caminho, mimeType = null, extras = null } = arquivo;
    const resultado: ResultadoUpload = { id, doc, caminho, url, mimeType, extras };
    return tipo === 'anexo' ? this.acaoAnexo(resultado) : this.acaoImagem(resultado);
  }

  /**
   * Changes the stored queue, which other tabs change too, and takes it over. Entries that this tab already knows
   * stay the very same objects.
   */
  private mudarFila(
    ctx: Contexto,
    mudar: (fila: ItemFila[]) => Promise<ItemFila[]> = async (fila) => fila,
  ): Promise<void> {
    return comTrava(TRAVA_FILA, async () => {
      const conhecidos = new Map(ctx.getState().arquivos.map((item) => [item.chave, item]));
      const guardada = ((await this.localStorage.get<ItemFila[]>(CHAVE_FILA)) ?? [])
        .filter((item) => item?.arquivo)
        .map((item) => conhecidos.get(item.chave) ?? item);
      const arquivos = await mudar(guardada);
      if (arquivos !== guardada) {
        await this.localStorage.set(CHAVE_FILA, arquivos);
        this.mudou.postMessage(null);
      }
      ctx.patchState({ arquivos });
      await this.conteudos
        .manterSomente(arquivos.map(({ chave }) => chave))
        .catch((erro) => console.error('UploadArquivoState.mudarFila', erro));
    });
  }

  private escritaBloqueada(): boolean {
    return this.store.selectSnapshot(this.bloqueado);
  }

  private reportar(local: string, erro: unknown): void {
    this.store.dispatch(new ReportarOcorrencia({ local: `UploadArquivoState.${local}`, erro }));
  }
}

/** What only wants the address of another file waits until that one has left the queue. */
const aEnviar = ({ arquivos, adiados }: UploadArquivoStateModel) =>
  arquivos.filter(
    ({ arquivo: { origem }, chave }) =>
      !adiados.includes(chave) && !arquivos.some(({ arquivo }) => arquivo.id === origem),
  );
