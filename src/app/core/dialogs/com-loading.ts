import { inject, signal, type Signal } from '@angular/core';
import { ModaisService } from './modais.service';

export interface OpcoesComLoading {
  /** In place of the alert with the error's message. */
  aoFalhar?: (erro: unknown) => void;
}

/** Another text on the overlay. */
type MudarMensagem = (mensagem: string) => void;

/**
 * Shows the overlay, does the work and closes the overlay once that has settled, however long it takes. Null when the
 * work failed, which is shown, and when the one before is still under way: then nothing is done.
 */
type Executar = <T>(
  mensagem: string,
  trabalho: (mudarMensagem: MudarMensagem) => Promise<T>,
  opcoes?: OpcoesComLoading,
) => Promise<T | null>;

export type ComLoading = Executar & {
  /** True from the start of the work until it has settled. */
  readonly ocupado: Signal<boolean>;
};

/**
 * For everything that saves, pays, orders or sends. Call it while the component or service is created; all actions
 * that must not run side by side share one.
 *
 * private readonly comLoading = comLoading();
 * ...
 * const salvo = await this.comLoading('Salvando...', () => this.clientes.salvarCliente(cliente));
 * if (salvo) this.voltar();
 */
export function comLoading(): ComLoading {
  const modais = inject(ModaisService);
  const ocupado = signal(false);

  const executar: Executar = async (mensagem, trabalho, opcoes = {}) => {
    if (ocupado()) return null;
    ocupado.set(true);
    // The work does not wait for the overlay's animations, nor fails with it.
    const overlay = modais.loading(mensagem, 0).catch((erro) => {
      console.error('comLoading', erro);
      return null;
    });
    try {
      return await trabalho((nova) => {
        void overlay.then((elemento) => {
          if (elemento) elemento.message = nova;
        });
      });
    } catch (erro) {
      if (opcoes.aoFalhar) opcoes.aoFalhar(erro);
      else modais.mostrarErro(erro);
      return null;
    } finally {
      ocupado.set(false);
      void overlay.then((elemento) => elemento?.dismiss());
    }
  };
  return Object.assign(executar, { ocupado: ocupado.asReadonly() });
}
