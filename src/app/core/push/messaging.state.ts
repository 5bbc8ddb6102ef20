/*
 * Holds this device's push token, received messages and joined topics in an NGXS state. Enabling
 * prepares the channel, then subscribes to its two streams; `recepcao` owns those subscriptions
 * until a disabling or the next enabling closes it. Messages gather in order of arrival until they
 * are removed. Topics change at the channel first, then in the state and in storage, from which
 * they return at the next start.
 */
import { inject, Injectable } from '@angular/core';
import { Action, Selector, State, type NgxsOnInit, type StateContext } from '@ngxs/store';
import { Subscription } from 'rxjs';
import { FirestoreService } from '../data/firestore.service';
import { LocalStorage } from '../device/local-storage';
import {
  AdicionarTopico,
  DesabilitarNotificacoes,
  HabilitarNotificacoes,
  RemoverNotificacoes,
  RemoverTodosTopicos,
  RemoverTopico,
  type MensagemPush,
} from './messaging.actions';
import { PUSH } from './push.service';

export interface MessagingStateModel {
  /**
   * Undefined until the channel has told one; null after disabling.
   */
  token?: string | null;
  /** Received, and not taken over by the notifications yet. */
  mensagens: MensagemPush[];
  topicos: string[];
}

type Contexto = StateContext<MessagingStateModel>;

const CHAVE_TOPICOS = 'messaging-topics';

/** Push notifications of this device. */
@State<MessagingStateModel>({ name: 'MessagingState', defaults: { mensagens: [], topicos: [] } })
@Injectable()
export class MessagingState implements NgxsOnInit {
  private readonly push = inject(PUSH);
  private readonly firestore = inject(FirestoreService);
  private readonly localStorage = inject(LocalStorage);
  /**
   * Starts open and empty, so the first enabling or disabling can close it without a check.
   */
  private recepcao = new Subscription();
  /** For what arrives between actions: the context of an action ends with it. */
  private sempre!: Contexto;

  @Selector()
  static token({ token }: MessagingStateModel): string | null | undefined {
    return token;
  }

  @Selector()
  static mensagens({ mensagens }: MessagingStateModel): MensagemPush[] {
    return mensagens;
  }

  @Selector()
  static topicos({ topicos }: MessagingStateModel): string[] {
    return topicos;
  }

  async ngxsOnInit(ctx: Contexto): Promise<void> {
    // Set before the first await, because the streams write through it.
    this.sempre = ctx;
    if (this.push.topicos) {
      const topicos = (await this.localStorage.get<string[]>(CHAVE_TOPICOS)) ?? [];
      // Topics joined while storage was being read are kept: stored a and b with b and c in the
      // state give a, b, c.
      ctx.patchState({ topicos: [...new Set([...topicos, ...ctx.getState().topicos])] });
    }
  }

  /** May be repeated: what an earlier call listens to ends first, so that each message counts once. */
  @Action(HabilitarNotificacoes)
  async habilitarNotificacoes(): Promise<void> {
    this.recepcao.unsubscribe();
    // Each call keeps its own subscription in a local: after the wait, the field may already
    // belong to a later call, and only the local tells whether this one was ended.
    const recepcao = (this.recepcao = new Subscription());
    const avisar = (erro: unknown) =>
      console.warn('MessagingState.Acoes.HabilitarNotificacoes', (erro as Error)?.message);
    try {
      // Disabled, or enabled anew, while the question was open.
      if (!(await this.push.preparar()) || recepcao.closed) {
        return;
      }
      recepcao.add(this.push.token$.subscribe((token) => this.sempre.patchState({ token })));
      // An error ends the reception of messages until the next enabling; it is only warned about.
      recepcao.add(
        this.push.mensagens$.subscribe({
          next: (dados) => this.receber(dados),
          error: avisar,
        }),
      );
    } catch (erro) {
      avisar(erro);
    }
  }

  @Action(DesabilitarNotificacoes)
  async desabilitarNotificacoes(ctx: Contexto): Promise<void> {
    // Comes first, since the channel expects no readers when it is closed; it also stops an
    // enabling that still waits for its answer.
    this.recepcao.unsubscribe();
    await this.push.encerrar();
    ctx.patchState({ token: null, mensagens: [] });
  }

  @Action(AdicionarTopico)
  async adicionarTopico(ctx: Contexto, { payload }: AdicionarTopico): Promise<void> {
    if (this.push.topicos) {
      // If joining fails, neither state nor storage names the topic. The list is read after the
      // wait, so two joins at the same time both remain.
      await this.push.topicos.assinar(payload);
      await this.salvarTopicos(ctx, [...new Set([...ctx.getState().topicos, payload])]);
    }
  }

  @Action(RemoverTopico)
  async removerTopico(ctx: Contexto, { payload }: RemoverTopico): Promise<void> {
    if (this.push.topicos) {
      await this.push.topicos.cancelar(payload);
      await this.salvarTopicos(
        ctx,
        ctx.getState().topicos.filter((topico) => topico !== payload),
      );
    }
  }

  @Action(RemoverTodosTopicos)
  async removerTodosTopicos(ctx: Contexto): Promise<void> {
    const { topicos } = this.push;
    if (topicos) {
      // One failure rejects before the list is cleared, so all topics stay listed for another
      // attempt, even those already left.
      await Promise.all(ctx.getState().topicos.map((topico) => topicos.cancelar(topico)));
      await this.salvarTopicos(ctx, []);
    }
  }

  @Action(RemoverNotificacoes)
  removerNotificacoes(ctx: Contexto, { payload }: RemoverNotificacoes): void {
    const { mensagens } = ctx.getState();
    // `includes` compares objects by identity, not by content.
    const restantes = mensagens.filter((mensagem) => !payload.includes(mensagem));
    if (restantes.length < mensagens.length) {
      ctx.patchState({ mensagens: restantes });
    }
  }

  private receber(dados: unknown): void {
    // The notification comes as JSON text in one field; missing data gives undefined here and is
    // turned down below.
    const json = (dados as { json?: unknown } | null | undefined)?.json;
    try {
      if (typeof json !== 'string') {
        throw new Error('A mensagem não traz uma notificação.');
      }
      const mensagem = this.firestore.jsonParse<MensagemPush>(json);
      // Reached only after parsing succeeded, so a broken message leaves the list as it was.
      this.sempre.patchState({ mensagens: [...this.sempre.getState().mensagens, mensagem] });
    } catch {
      console.warn('Notificação invalida!', dados);
    }
  }

  private async salvarTopicos(ctx: Contexto, topicos: string[]): Promise<void> {
    ctx.patchState({ topicos });
    // A removed key reads as an empty list at the next start.
    await (topicos.length
      ? this.localStorage.set(CHAVE_TOPICOS, topicos)
      : this.localStorage.remove(CHAVE_TOPICOS));
  }
}
