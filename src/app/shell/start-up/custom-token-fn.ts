import { inject } from '@angular/core';
import { defer, finalize, type Observable } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { ModaisService } from '../../core/dialogs/modais.service';

/** Exchanges the token of a sign-in project for one of the main project, under an overlay. */
export function criarCustomTokenFn(): (idToken: string) => Observable<string> {
  const bancoDados = inject(BancoDadosService);
  const modais = inject(ModaisService);
  return (idToken) =>
    defer(() => {
      const overlay = modais.loading('Verificando...', 0).catch(() => null);
      return bancoDados
        .executarFuncao<string>('gerarCustomToken', { idToken })
        .pipe(finalize(() => void overlay.then((aberto) => aberto?.dismiss())));
    });
}
