import { inject, Injectable, signal } from '@angular/core';
import { LocalStorage } from '../../core/device/local-storage';

/** Where this device keeps the day on which each notice was hidden. */
const CHAVES = { faturas: 'vencimento-boleto', boleto: 'vencimento-boleto-old' } as const;
export type Aviso = keyof typeof CHAVES;

/** Which notices about what is due were hidden, and when. Screens that lie covered follow it too. */
@Injectable({ providedIn: 'root' })
export class AvisosOcultados {
  private readonly localStorage = inject(LocalStorage);

  /** "yyyy-MM-dd"; undefined until this device has told: a hidden notice must not flash. */
  readonly dias = signal<Record<Aviso, string | null> | undefined>(undefined);

  /** Another window may have hidden one. */
  async ler(): Promise<void> {
    const [faturas, boleto] = await Promise.all([
      this.localStorage.get<string>(CHAVES.faturas),
      this.localStorage.get<string>(CHAVES.boleto),
    ]);
    this.dias.set({ faturas, boleto });
  }

  async ocultar(aviso: Aviso, hoje: string): Promise<void> {
    await this.localStorage.set(CHAVES[aviso], hoje);
    await this.ler();
  }

  async mostrar(aviso: Aviso): Promise<void> {
    await this.localStorage.remove(CHAVES[aviso]);
    await this.ler();
  }
}
