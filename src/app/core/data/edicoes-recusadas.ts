import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import { BehaviorSubject, filter, firstValueFrom, type Observable } from 'rxjs';
import { ModaisService } from '../dialogs/modais.service';
import { NavegarPara } from '../navigation/navegacao.actions';

/** What somebody has entered in an edit screen. */
export interface Edicao {
  /** The screen's address, and the title that it shows. */
  tela: string;
  titulo: string;
  /** All that the form held, and which of its fields were changed. */
  valores: Record<string, unknown>;
  alterados: string[];
}

/** Offline an edit screen leaves before the server has answered. What it refuses later comes back into the screen. */
@Injectable({ providedIn: 'root' })
export class EdicoesRecusadas {
  private readonly modais = inject(ModaisService);
  private readonly store = inject(Store);

  /** What is being saved at this moment: the writes that are made meanwhile belong to it. */
  enviando: Edicao | null = null;

  private readonly perguntadas = new WeakSet<Edicao>();
  private readonly reabrindo$ = new BehaviorSubject<Edicao | null>(null);

  /** Asks once for all writes of an edit. */
  async devolver(edicao: Edicao, motivo: string): Promise<void> {
    if (this.perguntadas.has(edicao)) return;
    this.perguntadas.add(edicao);
    const pergunta = `${motivo} Deseja abrir a tela com o que você tinha escrito?`;
    if (!(await this.modais.confirmacao(pergunta, edicao.titulo))) return;
    this.reabrindo$.next(edicao);
    await firstValueFrom(this.store.dispatch(new NavegarPara({ caminho: edicao.tela })));
    this.reabrindo$.next(null);
  }

  /** What comes back into the screen at this address, which may be open again already. */
  obterDevolvida(tela: string): Observable<Edicao> {
    return this.reabrindo$.pipe(
      filter(Boolean),
      filter((edicao) => edicao.tela === tela),
    );
  }
}
