/*
 * Combines the app's establishment with the list of options into one list of ids, the app's own
 * first. It calls inject, so it has to be called in an injection context.
 */
import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { combineLatest, distinctUntilChanged, map, of, switchMap, type Observable } from 'rxjs';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { EstabelecimentosState } from '../states/estabelecimentos.state';

/** The establishment that the app belongs to, with its branches; null in the directory of all. */
export function estabelecimentosDoApp(): Observable<string[] | null> {
  const opcoes$ = inject(EstabelecimentosService).obterOpcoesEstabelecimentos();
  return inject(Store)
    .select(EstabelecimentosState.estabelecimentoAplicativo)
    .pipe(
      switchMap((doApp) => (doApp ? combineLatest([of(doApp), opcoes$]) : of(null))),
      map((lidos) => {
        if (!lidos) return null;
        const [doApp, opcoes] = lidos;
        // An establishment that is not among the options, or has no branches, yields a list of
        // just itself. The Set below drops an id that occurs twice.
        const filiais = opcoes.find(({ valor }) => valor === doApp)?.extras?.filiais ?? [];
        return [...new Set([doApp, ...filiais.map(({ valor }) => valor)])];
      }),
      distinctUntilChanged((antes, agora) => antes?.join() === agora?.join()),
    );
}
