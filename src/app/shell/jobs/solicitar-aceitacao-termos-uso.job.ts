import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { concatMap, firstValueFrom } from 'rxjs';
import { anyToDate } from '../../core/format/dates';
import { I18N } from '../../core/tokens';
import { ConfiguracoesService } from '../../platform/configuracoes.service';
import { perfilCarregado } from '../account/perfil-carregado';
import { SolicitarAceitacaoTermosUso } from '../states/cadastro.actions';

/** Asks the signed-in person to accept the platform's terms, when they are newer than the last acceptance. */
export function solicitarAceitacaoTermosUso() {
  const store = inject(Store);
  const configuracoes = inject(ConfiguracoesService);
  const i18n = inject(I18N);

  return perfilCarregado().pipe(
    concatMap(async (perfil) => {
      if (!perfil?.id) return;
      const termos = await firstValueFrom(configuracoes.obterConfigTermosUso());
      const alteracao = anyToDate(termos?.dataAtualizacao, i18n);
      const aceitacao = anyToDate(perfil.termosUso?.dataAceitacao, i18n);
      if (termos && alteracao && (!aceitacao || aceitacao < alteracao)) {
        await firstValueFrom(store.dispatch(new SolicitarAceitacaoTermosUso({ termos })));
      }
    }),
  );
}
