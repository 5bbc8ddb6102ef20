/*
 * Turns the online flag and the queue's readiness into upload dispatches. Going offline switches
 * to EMPTY, which stops listening to the queue without ending the job, while mergeMap leaves a
 * dispatch already under way alone.
 */
import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { EMPTY, filter, mergeMap, switchMap } from 'rxjs';
import { InternetState } from '../../core/device/internet.state';
import { RealizarUpload } from '../../core/files/upload-arquivo.actions';
import { UploadArquivoState } from '../../core/files/upload-arquivo.state';

/** Sends the files that wait in the queue, whenever there is a connection. */
export function uploadImagens() {
  const store = inject(Store);
  return store.select(InternetState.online).pipe(
    switchMap((online) => (online ? store.select(UploadArquivoState.podeRealizarUpload) : EMPTY)),
    filter(Boolean),
    mergeMap(() => store.dispatch(new RealizarUpload())),
  );
}
