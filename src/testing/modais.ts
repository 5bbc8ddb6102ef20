/*
 * Replaces the dialogs in tests. Each message or opened modal is recorded in an array for the test
 * to inspect, and answers come from queues that the test fills beforehand, one taken per dialog.
 */
import type { AlertOptions, OverlayEventDetail, ToastOptions } from '@ionic/core';
import type { ModaisService, ResultadoModal } from '../app/core/dialogs/modais.service';

/** Keeps what would have been shown, and answers at once. */
export class ModaisDeTeste implements Partial<ModaisService> {
  readonly erros: string[] = [];
  readonly toasts: string[] = [];
  readonly alertas: string[] = [];
  readonly modaisAbertos: { componente: unknown; entradas: unknown }[] = [];

  /** What the user answers, in this order. */
  readonly respostas: (boolean | null)[] = [];
  readonly respostasAlerta: OverlayEventDetail[] = [];
  readonly respostasModal: ResultadoModal[] = [];

  mostrarErro = (erro: unknown): void => {
    // Only the message is kept, so tests compare text and not error objects.
    this.erros.push((erro as Error).message);
  };

  mostrarToast = async ({ message }: ToastOptions): Promise<HTMLIonToastElement> => {
    this.toasts.push(String(message));
    return dialogo();
  };

  avisar = async ({ message }: ToastOptions): Promise<void> => {
    this.toasts.push(String(message));
  };

  explicarNaoCarregou = async (mensagem: string): Promise<void> => {
    this.toasts.push(mensagem);
  };

  alerta = async (mensagem: string): Promise<void> => {
    this.alertas.push(mensagem);
  };

  confirmacao: ModaisService['confirmacao'] = async (mensagem) => {
    this.alertas.push(mensagem);
    // The ?? keeps a queued false as a real "no"; only an empty queue, or a queued null, gives
    // null.
    return this.respostas.shift() ?? null;
  };

  temEscrito = (): boolean => false;
  podeDeixarTela = async (): Promise<boolean> => true;

  /** Stays open while no answer is given. */
  alertCustom = async ({ header }: AlertOptions): Promise<HTMLIonAlertElement> => {
    this.alertas.push(String(header));
    return dialogo(this.respostasAlerta.shift());
  };

  /**
   * Hands back the same promise, so a failure reaches the caller unchanged.
   */
  aguardar = <T>(trabalho: Promise<T>): Promise<T> => trabalho;

  loading = async (): Promise<HTMLIonLoadingElement> => dialogo();

  abrirModal: ModaisService['abrirModal'] = async (componente, entradas) => {
    this.modaisAbertos.push({ componente, entradas });
    // With nothing queued, the modal counts as closed without a result.
    return (this.respostasModal.shift() as ResultadoModal<never>) ?? { role: 'fechar' };
  };
}

/**
 * Only these two methods exist, and the cast hides that. Without fim, onDidDismiss never settles,
 * not even after dismiss.
 */
const dialogo = <T>(fim?: OverlayEventDetail): T =>
  ({
    dismiss: async () => true,
    onDidDismiss: () => (fim ? Promise.resolve(fim) : new Promise(() => undefined)),
  }) as T;
