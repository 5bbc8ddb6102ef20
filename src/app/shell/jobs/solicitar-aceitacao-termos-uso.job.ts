import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { concatMap, firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { anyToDate } from '../../core/format/dates';
import type { Cadastro } from '../../core/identity/cadastro.model';
import { I18N } from '../../core/tokens';
import { ConfiguracoesService } from '../../platform/configuracoes.service';
import { perfilCarregado } from '../account/perfil-carregado';
import { SolicitarAceitacaoTermosUso } from '../states/cadastro.actions';

/** Asks the signed-in person to accept the platform's terms, when they are newer than the last acceptance. */
export function solicitarAceitacaoTermosUso() {
  const store = inject(Store);
  const i18n = inject(I18N);
  const bancoDados = inject(BancoDadosService);
  const configuracoes = inject(ConfiguracoesService);

  return perfilCarregado().pipe(
    concatMap(async (perfil) => {
      if (!perfil?.id) return;
      // What the device keeps may be older than a change, or an acceptance, of a moment ago. Offline nobody can accept.
      const termos = await configuracoes.lerTermosUsoNoServidor().catch(() => null);
      const alteracao = anyToDate(termos?.dataAtualizacao, i18n);
      const falta = (cadastro: Pick<Cadastro, 'termosUso'>) => {
        const aceitacao = anyToDate(cadastro.termosUso?.dataAceitacao, i18n);
        return !!alteracao && (!aceitacao || aceitacao < alteracao);
      };
      if (!termos || !falta(perfil)) return;
      const atual = await bancoDados
        .obterDocServer<Cadastro>(`/usuarios/${perfil.id}`)
        .catch(() => null);
      if (atual && falta(atual)) {
        await firstValueFrom(store.dispatch(new SolicitarAceitacaoTermosUso({ termos })));
      }
    }),
  );
}
