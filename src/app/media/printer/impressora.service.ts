/*
 * Talks to the receipt printer through a native plug-in and keeps the chosen printer and paper
 * width in local storage. Most printer calls pass through `responder`, which limits the wait and
 * turns a refusal into a message for the user. Talking to the printer and remembering are separate
 * steps: connecting stores nothing, and storing a width does not set it on the printer.
 */
import { inject, Injectable } from '@angular/core';
import { LocalStorage } from '../../core/device/local-storage';
import { PONTE_NATIVA } from '../../core/device/ponte-nativa';
import type { DocumentoImpressao } from './documento-impressao.model';
import { comporImpressao, removerCaracteresEspeciais } from './documento-impressao.rules';
import {
  type DispositivoImpressora,
  PLUGIN_IMPRESSORA,
  type PluginImpressora,
} from './plugin-impressora';

const LIMITE_RESPOSTA = 3_000;
const DISPOSITIVO = 'impressora-dispositivo';
const LARGURA_PAPEL = 'impressora-largura-papel';

/** The printer was handed the document and said nothing more: most likely it has printed it. */
export class ImpressaoSemResposta extends Error {}

/** The Bluetooth receipt printer of this phone, and what the phone remembers of it. */
@Injectable({ providedIn: 'root' })
export class Impressora {
  /**
   * May be empty; methods go through `printer()`, which checks it.
   */
  private readonly plugin = inject(PLUGIN_IMPRESSORA);
  private readonly ponte = inject(PONTE_NATIVA);
  private readonly localStorage = inject(LocalStorage);

  readonly removerCaracteresEspeciais = removerCaracteresEspeciais;

  /** Ends with the plug-in's answer, whichever it is and however long it takes. */
  async reconectarAutomaticamente(): Promise<void> {
    // Does not use `responder`, so there is no time limit, and a refusal is only logged. A missing
    // plug-in still fails, because `printer()` throws before the catch is attached.
    await this.printer()
      .conectarAutomaticamente()
      .catch((erro) => console.warn('Impressora', erro));
  }

  async consultarDispositivos(): Promise<DispositivoImpressora[]> {
    // Taken first, so a phone without the plug-in fails before anyone is asked for a permission.
    const printer = this.printer();
    // Without the permission the list says itself what is missing.
    await this.ponte?.permissaoBluetoothConnect().catch(() => null);
    const resposta = await responder(
      printer.listarPareados(),
      'Não foi possível consultar os dispositivos, verifique se o bluetooth do seu celular esta ativado, e realize também o pareamento com a sua impressora, para que seja possível conectá-la via aplicativo!',
    );
    // An answer without a list counts as no paired printers.
    return resposta?.dispositivos ?? [];
  }

  async consultarDispositivoConectado(): Promise<DispositivoImpressora | null> {
    const resposta = await responder(
      this.printer().listarConectados(),
      'Não foi possível consultar o dispositivo conectado!',
    );
    // Only the first connected printer is reported, null when there is none.
    return resposta?.dispositivos?.[0] ?? null;
  }

  async conectarDispositivo({ id, nome }: DispositivoImpressora): Promise<void> {
    await responder(
      this.printer().conectar({ id }),
      `Não foi possível se conectar ao dispositivo ${nome}!`,
    );
  }

  async desconectarDispositivo(): Promise<void> {
    await responder(this.printer().desconectar(), 'Não foi possível se desconectar!');
  }

  async setarLarguraPapel(largura: number | null): Promise<void> {
    await responder(
      this.printer().definirLargura({ largura }),
      'Não foi possível configurar a impressora!',
    );
  }

  /** Fails with `ImpressaoSemResposta` when the printer may have printed all the same. */
  async imprimir(documento: DocumentoImpressao, papel: number | null): Promise<void> {
    const mensagem = 'Não foi possível realizar a impressão!';
    // The two failures carry the same message and differ in class: a refusal gives a plain Error,
    // while 3 seconds of silence give `ImpressaoSemResposta`. Callers must test the class, not the
    // text.
    await responder(
      this.printer().imprimir({ linhas: comporImpressao(documento, papel) }),
      mensagem,
      new ImpressaoSemResposta(mensagem),
    );
  }

  async salvarDispositivo(dispositivo: DispositivoImpressora | null): Promise<void> {
    // Null forgets the printer by removing its entry.
    if (dispositivo) await this.localStorage.set(DISPOSITIVO, dispositivo);
    else await this.localStorage.remove(DISPOSITIVO);
  }

  obterDispositivo(): Promise<DispositivoImpressora | null> {
    return this.localStorage.get(DISPOSITIVO);
  }

  salvarLarguraPapel(largura: number | null): Promise<void> {
    // Unlike the printer above, a null width is stored as a value and not removed.
    return this.localStorage.set(LARGURA_PAPEL, largura);
  }

  obterLarguraPapel(): Promise<number | null> {
    return this.localStorage.get(LARGURA_PAPEL);
  }

  /**
   * Throws at once; as its callers are async methods, they see a rejected promise.
   */
  private printer(): PluginImpressora {
    if (!this.plugin) {
      throw new Error('Recurso para integração com impressora não encontrado!');
    }
    return this.plugin;
  }
}

/** The plug-in's answer, or a failure in words when it refuses or stays silent. */
async function responder<T>(
  pendente: Promise<T>,
  mensagem: string,
  semResposta = new Error(mensagem),
): Promise<T> {
  let relogio: ReturnType<typeof setTimeout> | undefined;
  const limite = new Promise<never>((_, recusar) => {
    // The third argument of setTimeout is handed to `recusar`, so the promise is rejected with
    // exactly this error.
    relogio = setTimeout(recusar, LIMITE_RESPOSTA, semResposta);
  });
  // The plug-in's own error goes to the console only. This handler stays attached after the limit,
  // so a late refusal is still logged.
  const resposta = pendente.catch((erro) => {
    console.error('Impressora', erro);
    throw new Error(mensagem);
  });
  // The first to settle decides: an answer after 1 second wins, one after 4 comes too late. Losing
  // does not cancel the plug-in's work, which is why a silent printer may still print. The timer
  // is cleared in either case.
  return Promise.race([resposta, limite]).finally(() => clearTimeout(relogio));
}
