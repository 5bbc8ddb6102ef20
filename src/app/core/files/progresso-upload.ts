import { concatMap, debounceTime, lastValueFrom, type Observable } from 'rxjs';
import type { ModaisService } from '../dialogs/modais.service';

/** Shows how far a file has come; resolves when the progress has ended and the last toast is closed. */
export async function mostrarProgresso(
  modais: ModaisService,
  caminho: string,
  percentual$: Observable<number>,
): Promise<void> {
  const nome = caminho.includes('_') ? `: ${caminho.slice(caminho.indexOf('_') + 1)}` : '';
  let aberto: { dismiss(): Promise<unknown> } | undefined;
  const trocar = async (percentual: number) => {
    const anterior = aberto;
    aberto = await modais.mostrarToast({
      message: `${Math.round(percentual)}% Enviando arquivo${nome}`,
      position: 'bottom',
    });
    await anterior?.dismiss();
  };
  try {
    await lastValueFrom(percentual$.pipe(debounceTime(500), concatMap(trocar)), {
      defaultValue: undefined,
    });
  } finally {
    await aberto?.dismiss();
  }
}
