import { Injectable, inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { defer, retry } from 'rxjs';
import { AMBIENTE, USUARIO_SELECTOR } from '../tokens';
import { FirestoreService } from './firestore.service';
import { parametrosSemSegredos, semSegredos } from './secrets';
import type { Escrita } from './writes';

export interface Operacao {
  operacao: 'setar' | 'atualizar' | 'excluir' | 'funcao';
  /** A document's path, or the function's name. */
  caminho: string;
  valor?: unknown;
}

const REPETICAO = { count: 20, delay: 30_000 };

/** Notes who wrote what with which version, without secrets. It never delays or fails what it notes. */
@Injectable({ providedIn: 'root' })
export class WriteLogService {
  private readonly ambiente = inject(AMBIENTE);
  private readonly store = inject(Store);
  private readonly firestore = inject(FirestoreService);
  private readonly seletorUsuario = inject(USUARIO_SELECTOR);

  registrar(operacao: Operacao): void {
    const registro = this.montar(operacao);
    setTimeout(() => {
      this.firestore.setarValor(this.novoCaminho(), registro).catch(avisar);
    });
  }

  /** In one commit, which is tried again: the device's cache would take seconds over a long list. */
  registrarTodas(escritas: readonly Escrita[]): void {
    // Hundreds of notes take a while to make: what is still to be saved goes first.
    setTimeout(() => {
      const registros = escritas.map((escrita) => this.paraRegistrar(escrita));
      defer(() => this.firestore.gravarTudo(registros))
        .pipe(retry(REPETICAO))
        .subscribe({ error: avisar });
    });
  }

  private paraRegistrar(escrita: Escrita): Escrita {
    const { operacao, caminho } = escrita;
    return {
      operacao: 'setar',
      caminho: this.novoCaminho(),
      valor: this.montar({
        operacao: operacao === 'setarAtualizar' ? 'setar' : operacao,
        caminho: caminho ?? '',
        valor: 'valor' in escrita ? escrita.valor : undefined,
      }),
    };
  }

  private montar({ operacao, caminho, valor }: Operacao): object {
    return {
      data: this.firestore.serverTimestamp(),
      operacao,
      caminho,
      valor: operacao === 'funcao' ? parametrosSemSegredos(caminho, valor) : semSegredos(valor),
      usuario: this.store.selectSnapshot(this.seletorUsuario)?.id ?? null,
      versao: this.ambiente.app.versao,
    };
  }

  private novoCaminho(): string {
    return `/logsBrowser/${this.firestore.gerarNovoId()}`;
  }
}

const avisar = (erro: unknown) => console.error('BancoDadosService.gravarLog', erro);
