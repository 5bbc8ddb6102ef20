import { inject } from '@angular/core';
import { combineLatest, filter, switchMap, timer } from 'rxjs';
import { Conexao } from '../../core/data/conexao';
import { ModaisService } from '../../core/dialogs/modais.service';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesService } from '../../core/identity/permissoes.service';

/** The screens, and what they open first, have come by then. */
const DESCANSO = 10_000;

/**
 * Fetches the dialogs of the staff's daily work while nobody waits for them: who loses the connection before the first use
 * can open them all the same.
 */
export function dialogosEquipe() {
  const conexao = inject(Conexao);
  const modais = inject(ModaisService);
  const permissoes = inject(PermissoesService);
  return timer(DESCANSO).pipe(
    switchMap(() =>
      combineLatest([
        permissoes.possuiPermissaoEstabelecimento(),
        conexao.online$,
        permissoes.funcionalidadeHabilitada(Funcionalidades.agendamentos),
      ]),
    ),
    filter(([daEquipe, online]) => daEquipe && online),
    switchMap(async ([, , comAgenda]) => {
      const [area, financeiro] = await Promise.all([
        comAgenda ? import('../../agenda/modals') : import('../../orders/modals'),
        import('../../finance/modals'),
      ]);
      await area.prepararDialogos(modais);
      await financeiro.prepararDialogos(modais);
    }),
  );
}
