import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import { BehaviorSubject, filter, firstValueFrom, type Observable } from 'rxjs';
import { ModaisService } from '../dialogs/modais.service';
import { NavegarPara } from '../navigation/navegacao.actions';
import { NavegacaoState } from '../navigation/navegacao.state';

interface Origem {
  /** The screen's address, and the title that it shows, with the record's name; one that must be looked up, when asked. */
  tela: string;
  titulo: string | (() => Promise<string>);
}

/** What somebody has entered in an edit screen. */
export interface EdicaoTela extends Origem {
  /** All that the form held, and which of its fields were changed. */
  valores: Record<string, unknown>;
  alterados: string[];
}

/** What somebody has entered in a dialog over a screen. */
export interface EdicaoDialogo extends Origem {
  /** Opens it again with that; resolves once it is closed. */
  abrir: () => Promise<unknown>;
  /** Whether to open it, where nothing was written that could come back. */
  pergunta?: string;
}

export type Edicao = EdicaoTela | EdicaoDialogo;

export const obterTitulo = async ({ titulo }: Pick<Origem, 'titulo'>) =>
  typeof titulo === 'string' ? titulo : titulo();

const COM_O_ESCRITO = 'Deseja abrir a tela com o que você tinha escrito?';
const PERDIDO = 'O que você fez sem conexão não foi salvo.';

/** Offline a screen or a dialog closes before the server has answered. What it refuses later comes back into it. */
@Injectable({ providedIn: 'root' })
export class EdicoesRecusadas {
  private readonly modais = inject(ModaisService);
  private readonly store = inject(Store);

  /** What is being saved at this moment: the writes that are made meanwhile belong to it. */
  enviando: Edicao | null = null;

  private readonly perguntadas = new WeakSet<Edicao>();
  private readonly avisados = new Set<string>();
  private readonly reabrindo$ = new BehaviorSubject<Edicao | null>(null);
  /** The questions before: each waits until the screen that the last one opened is done. */
  private antes: Promise<unknown> = Promise.resolve();

  /** Saves what was entered in a screen, or in a dialog over the current one. */
  async enviar<R>(
    edicao: EdicaoTela | Omit<EdicaoDialogo, 'tela'>,
    salvar: () => Promise<R>,
  ): Promise<R> {
    this.enviando = { tela: this.store.selectSnapshot(NavegacaoState.telaAtual), ...edicao };
    try {
      return await salvar();
    } finally {
      this.enviando = null;
    }
  }

  /** Asks once for all writes of an edit. */
  async devolver(edicao: Edicao, motivo: string): Promise<void> {
    if (this.perguntadas.has(edicao)) return;
    this.perguntadas.add(edicao);
    const vez = this.antes.then(() => this.perguntar(edicao, motivo));
    this.antes = vez.catch(() => undefined);
    await vez;
  }

  /** Tells once of an edit that was made before the app was last closed: only its title is left. */
  avisar(titulo: string, motivo: string): void {
    const aviso = `${titulo}\n${motivo}`;
    if (this.avisados.has(aviso)) return;
    this.avisados.add(aviso);
    const mensagem = `${motivo} ${PERDIDO}`;
    this.antes = this.antes
      .then(() => this.modais.alerta(mensagem, titulo))
      .catch(() => this.modais.mostrarErro(new Error(`${titulo} ${mensagem}`)));
  }

  private async perguntar(edicao: Edicao, motivo: string): Promise<void> {
    const pergunta = ('pergunta' in edicao && edicao.pergunta) || COM_O_ESCRITO;
    const titulo = await obterTitulo(edicao);
    const dialogo$ = this.store.select(NavegacaoState.modal);
    const telaAtual$ = this.store.select(NavegacaoState.telaAtual);
    // Somebody who first saves what is open now is asked once more afterwards.
    for (let vez = 1; vez <= 2; vez++) {
      // A dialog closes with the screen below it, and what is being entered in it would be gone.
      await firstValueFrom(dialogo$.pipe(filter((aberto) => !aberto)));
      // A tap beside the question, which comes by surprise, is no answer.
      const opcoes = { backdropDismiss: false };
      if (!(await this.modais.confirmacao(`${motivo} ${pergunta}`, titulo, undefined, opcoes)))
        return;
      this.reabrindo$.next(edicao);
      await firstValueFrom(this.store.dispatch(new NavegarPara({ caminho: edicao.tela })));
      this.reabrindo$.next(null);
      const aberta = await firstValueFrom(telaAtual$);
      if (aberta === edicao.tela && 'abrir' in edicao) return void (await edicao.abrir());
      await firstValueFrom(telaAtual$.pipe(filter((tela) => tela !== aberta)));
      if (aberta === edicao.tela) return;
    }
  }

  /** What comes back into the screen at this address, which may be open again already. */
  obterDevolvida(tela: string): Observable<EdicaoTela> {
    return this.reabrindo$.pipe(
      filter(
        (edicao): edicao is EdicaoTela => !!edicao && 'valores' in edicao && edicao.tela === tela,
      ),
    );
  }
}
