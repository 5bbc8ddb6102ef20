import { Injectable } from '@angular/core';
import { Selector, State, type NgxsOnInit, type StateContext } from '@ngxs/store';

export interface InternetStateModel {
  online: boolean;
}

/** Whether the device is online. */
@State<InternetStateModel>({ name: 'InternetState', defaults: { online: navigator.onLine } })
@Injectable()
export class InternetState implements NgxsOnInit {
  @Selector()
  static online({ online }: InternetStateModel): boolean {
    return online;
  }

  @Selector()
  static offline({ online }: InternetStateModel): boolean {
    return !online;
  }

  ngxsOnInit(ctx: StateContext<InternetStateModel>): void {
    const atualizar = (online: boolean) => {
      if (ctx.getState().online !== online) {
        ctx.setState({ online });
      }
    };
    window.addEventListener('online', () => atualizar(true));
    window.addEventListener('offline', () => atualizar(false));
    // The network may have changed between loading this file and starting the state.
    atualizar(navigator.onLine);
  }
}
