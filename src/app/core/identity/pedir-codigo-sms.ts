/*
 * Asks for the SMS code in an alert and gives the answer as a stream. A valid code is emitted once
 * and the stream completes; a cancelled alert completes it without a value, which callers must
 * expect. A malformed code travels as an error from perguntar to retry, which shows it and asks
 * again.
 */
import { Observable, from, retry, switchMap, timer } from 'rxjs';
import type { ModaisService } from '../dialogs/modais.service';

/**
 * The six digits that somebody typed. A code of another form is told, and asked for again.
 *
 * @param digitado a code that could not be tried, and stands there already
 */
export const pedirCodigoSms = (modais: ModaisService, digitado = ''): Observable<string> =>
  timer(0).pipe(
    switchMap(() => perguntar(modais, digitado)),
    retry({
      // Any error of perguntar lands here, also a failure to open the alert, so none reaches the
      // caller. After one second the new attempt opens a fresh alert, filled with digitado again
      // and not with the rejected code.
      delay: ({ message }: Error) => {
        void modais.mostrarToast({ message, duration: 3000, position: 'top' });
        return timer(1000);
      },
    }),
  );

function perguntar(modais: ModaisService, digitado: string): Observable<string> {
  return new Observable<string>((leitor) => {
    const alerta = modais.alertCustom({
      cssClass: 'confirmacao-sms',
      header: 'Confirmação',
      message:
        'Aguarde alguns instantes, você receberá via SMS em seu celular um código com 6 dígitos, informe este código no campo abaixo!',
      backdropDismiss: false,
      inputs: [
        {
          name: 'codigo',
          type: 'tel',
          min: '000000',
          max: '999999',
          placeholder: '000000',
          value: digitado,
          attributes: { autocomplete: 'one-time-code', 'aria-label': 'Código recebido' },
        },
      ],
      buttons: [
        { text: 'Cancelar', cssClass: 'medium', role: 'cancelar' },
        { text: 'Confirmar', role: 'confirmar' },
      ],
    });
    const resposta = from(alerta)
      .pipe(switchMap((aberto) => aberto.onDidDismiss<{ values?: { codigo?: string } }>()))
      .subscribe({
        next: ({ role, data }) => {
          const codigo = data?.values?.codigo ?? '';
          // Any way of closing other than the confirm button counts as giving up.
          if (role !== 'confirmar') {
            leitor.complete();
          } else if (/^\d{6}$/.test(codigo)) {
            // "012345" passes and keeps its leading zero, as the code stays a string; "12345" and
            // "12 456" go to the error.
            leitor.next(codigo);
            leitor.complete();
          } else {
            leitor.error(new Error('O código informado deve possuir 6 dígitos numéricos!'));
          }
        },
        error: (erro) => leitor.error(erro),
      });
    // Runs after an answer as well as when the caller unsubscribes. Going through the promise also
    // closes an alert that was still opening at that moment.
    return () => {
      resposta.unsubscribe();
      alerta.then((aberto) => aberto.dismiss()).catch(() => false);
    };
  });
}
