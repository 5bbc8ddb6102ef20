/*
 * Keeps one connection flag in the store: it starts from navigator.onLine and then follows the
 * stream that ngxsOnInit subscribes to.
 */
import { inject, Injectable } from '@angular/core';
import { Selector, State, type NgxsOnInit, type StateContext } from '@ngxs/store';
import { Conexao } from '../data/conexao';

export interface InternetStateModel {
  online: boolean;
}

/** Whether the server can be reached, for screens to follow. */
@State<InternetStateModel>({ name: 'InternetState', defaults: { online: navigator.onLine } })
@Injectable()
export class InternetState implements NgxsOnInit {
  private readonly conexao = inject(Conexao);

  @Selector()
  static online({ online }: InternetStateModel): boolean {
    return online;
  }

  @Selector()
  static offline({ online }: InternetStateModel): boolean {
    return !online;
  }

  ngxsOnInit(ctx: StateContext<InternetStateModel>): void {
    this.conexao.online$.subscribe((online) => {
      // Sets only a changed value, so a second true in a row makes no new state object.
      if (ctx.getState().online !== online) ctx.setState({ online });
    });
  }
}
