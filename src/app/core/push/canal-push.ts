import type { Observable } from 'rxjs';

/** How pushes reach this device. Whoever stops reading a stream stops listening. */
export interface CanalPush {
  /** Asks what has to be asked; false when this device can receive nothing. */
  preparar(): Promise<boolean>;
  readonly token$: Observable<string | null>;
  /** The data of each message, as it came. */
  readonly mensagens$: Observable<unknown>;
  /** Called once nobody reads the streams any more. */
  encerrar(): Promise<void>;
  /** Absent where a device cannot join topics. */
  readonly topicos?: {
    assinar(topico: string): Promise<void>;
    cancelar(topico: string): Promise<void>;
  };
}
