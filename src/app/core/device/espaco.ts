import { abrirBanco, executarNoBanco } from './indexed-db';

/** Lives as long as the tab, and needs no room itself. */
const CHAVE = 'sem-espaco';

/** Whether the last look found the device full. */
export function semEspaco(): boolean {
  try {
    return !!sessionStorage.getItem(CHAVE);
  } catch {
    return false;
  }
}

/**
 * Looks whether the device has room for the documents. On a full one the database client answers nothing any more, and who is
 * signed in looks like a stranger: then the app starts again, and keeps them in memory.
 */
export async function conferirEspaco(recarregar = () => location.reload()): Promise<void> {
  try {
    const banco = await abrirBanco('espaco', 'valores');
    await executarNoBanco(banco, 'valores', 'readwrite', (valores) => valores.put(1, CHAVE));
    banco.close();
    sessionStorage.removeItem(CHAVE);
  } catch (erro) {
    if ((erro as Error | null)?.name !== 'QuotaExceededError' || semEspaco()) return;
    sessionStorage.setItem(CHAVE, '1');
    recarregar();
  }
}
