/*
 * Combines profile, device and installed version into a flag that is dispatched as true or false,
 * or not at all while it cannot be decided. Null stands for undecided, and the previous flag then
 * stays untouched. `concatMap` finishes one check before the next, so an older result cannot
 * overtake a newer one.
 */
import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { combineLatest, concatMap, EMPTY } from 'rxjs';
import { DeviceState } from '../../core/device/device.state';
import { AMBIENTE } from '../../core/tokens';
import { VersaoAppService } from '../../core/version/versao-app.service';
import { perfilCarregado } from '../account/perfil-carregado';
import { SetarFlagRevisaoApple } from '../states/cadastro.actions';

/** Whether this is a copy that the app store's reviewers look at: new, under review, and theirs or nobody's. */
export function revisaoApple() {
  const store = inject(Store);
  const versaoApp = inject(VersaoAppService);
  const { contaRevisao } = inject(AMBIENTE).app;

  return combineLatest([
    perfilCarregado(),
    store.select(DeviceState.device),
    versaoApp.obterVersaoInstalada(),
  ]).pipe(
    concatMap(async ([perfil, { plataforma, pacote }, instalada]) => {
      if (!plataforma) return null;
      // Another platform is a definite no, unlike a platform that is not known yet.
      if (plataforma !== 'ios') return false;
      if (!instalada || !pacote) return null;
      const original = (await versaoApp.deployVersoesArmazenadas()) === 0;
      // Nobody signed in counts as well as the configured account; any other person makes the flag
      // false.
      const deles = !perfil || perfil.id === contaRevisao;
      return !!instalada.revisao?.[pacote] && original && deles;
    }),
    concatMap((flag) => (flag === null ? EMPTY : store.dispatch(new SetarFlagRevisaoApple(flag)))),
  );
}
