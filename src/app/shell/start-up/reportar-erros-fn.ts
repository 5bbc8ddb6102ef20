import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { Subject, throttleTime } from 'rxjs';
import { ReportarOcorrencia } from '../../core/errors/reportar-erros.actions';

const INTERVALO = 10_000;

/** Reports an error, at most one in a while: a broken screen fails with every redraw. */
export function criarReportarErrosFn(): (erro: unknown, info?: unknown) => void {
  const store = inject(Store);
  const erros = new Subject<{ erro: unknown; info?: unknown }>();
  erros.pipe(throttleTime(INTERVALO)).subscribe(({ erro, info }) => {
    store.dispatch(
      new ReportarOcorrencia({
        local: 'reportarErrosFn',
        erro: erro instanceof Error ? erro.message : erro,
        info,
      }),
    );
  });
  const reportarErrosFn = (erro: unknown, info?: unknown) => erros.next({ erro, info });

  // False leaves the error in the browser's console.
  window.onerror = (mensagem, url, lineNumber, _coluna, erro) => {
    reportarErrosFn(erro ?? mensagem, { url, lineNumber });
    return false;
  };
  return reportarErrosFn;
}
