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
    const valor = this.montar(operacao);
    const caminho = this.novoCaminho();
    setTimeout(() => {
      // Who signs in with the phone number has it noted before: it must not stay on the device when he leaves.
      if (valor.usuario) this.firestore.setarValor(caminho, valor).catch(avisar);
      else this.enviar([{ operacao: 'setar', caminho, valor }]);
    });
  }

  /** In one commit, which is tried again: the device's cache would take seconds over a long list. */
  registrarTodas(escritas: readonly Escrita[]): void {
    // Hundreds of notes take a while to make: what is still to be saved goes first.
    setTimeout(() => this.enviar(escritas.map((escrita) => this.paraRegistrar(escrita))));
  }

  /** Past the device's store. */
  private enviar(registros: Escrita[]): void {
    defer(() => this.firestore.gravarTudo(registros))
      .pipe(retry(REPETICAO))
      .subscribe({ error: avisar });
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

  private montar({ operacao, caminho, valor }: Operacao) {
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
