import { DestroyRef, inject, Injectable } from '@angular/core';
import { numeroEnvio, ouvirRespostas } from './device-cache';
import { type Edicao, EdicoesRecusadas, obterTitulo } from './edicoes-recusadas';
import { CACHE_EM_MEMORIA, Firebase } from './firebase';
import { mensagemRecusa } from './writes';

/** In which another tab tells of what was entered there. */
const ESPERA_OUTRA_ABA = 1_000;

/**
 * What the device keeps for the server, by the name that people know it by. After a restart of the app the database client
 * sends it all the same, but tells nobody when it is refused.
 */
@Injectable({ providedIn: 'root' })
export class EnviosGuardados {
  private readonly edicoes = inject(EdicoesRecusadas);
  private readonly emMemoria = inject(CACHE_EM_MEMORIA);
  private readonly banco = inject(Firebase).cache;
  private readonly prefixo = `guardado/${this.banco}/`;
  /** Of these the one who saved them is told by the save itself. */
  private readonly desteInicio = new Set<number>();
  private pararDeOuvir?: () => void;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.pararDeOuvir?.());
    if (this.emMemoria) return;
    if (Object.keys(localStorage).some((chave) => chave.startsWith(this.prefixo))) this.ouvir();
  }

  /** Call it once the write is kept. Without an edit that it belongs to, it has no name. */
  async anotar(caminho: string, edicao: Edicao | null): Promise<void> {
    if (this.emMemoria) return;
    try {
      const titulo = edicao ? await obterTitulo(edicao) : '';
      const numero = await numeroEnvio(this.banco, caminho);
      if (numero === undefined) return;
      this.ouvir();
      this.desteInicio.add(numero);
      localStorage.setItem(this.prefixo + numero, titulo);
    } catch (erro) {
      console.warn('EnviosGuardados.anotar', erro);
    }
  }

  private ouvir(): void {
    this.pararDeOuvir ??= ouvirRespostas(this.banco, (numero, erro) => {
      const chave = this.prefixo + numero;
      if (this.desteInicio.delete(numero)) return localStorage.removeItem(chave);
      setTimeout(() => {
        const titulo = localStorage.getItem(chave);
        localStorage.removeItem(chave);
        if (erro && titulo !== null) this.edicoes.avisar(titulo, mensagemRecusa(erro));
      }, ESPERA_OUTRA_ABA);
    });
  }
}
