import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import { map, switchMap } from 'rxjs';
import { ClientesService } from '../clients/clientes.service';
import { PermissoesProfissional } from '../core/enums/profissional';
import { AgendasService } from '../core/establishment/agendas.service';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../core/establishment/profissionais.service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compartilharEntreTelas } from '../core/utils/fluxos';
import { FormUtils } from '../core/utils/form-utils';
import type { Opcao } from '../core/utils/opcao.model';
import { ClientesState } from '../shell/states/clientes.state';

/** One value for what arrives together. */
const PAUSA = 20;

/** What all rows of bookings and entries need to know: read once, however many rows there are. */
@Injectable({ providedIn: 'root' })
export class DadosLinhasService {
  private readonly clientes = inject(ClientesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);

  readonly dados$ = inject(FormUtils)
    .combineLatestObj(
      {
        /** Id of the establishment. */
        e: this.permissoes.estabelecimento$,
        /** By their ids. */
        clientes: this.clientes
          .obterOpcoesCliente()
          .pipe(map((clientes) => new Map(clientes.map((cliente) => [cliente.valor, cliente])))),
        /** By the ids of what is on offer: the names of services, with those of their parents, and of agendas. */
        servicos: this.permissoes.estabelecimento$.pipe(
          switchMap((e) => this.estabelecimentos.obterObjetoTodasOpcoesServicos(e)),
          map((servicos) => nomes(Object.values(servicos))),
        ),
        agendas: inject(AgendasService).obterOpcoesAgenda().pipe(map(nomes)),
        /** Clients who still have to pay something, by their ids. */
        pendentes: inject(Store).select(ClientesState.clientesPendentes),
        podeAtualizarSituacaoPgto: this.profissionais.possuiPermissao(
          PermissoesProfissional.agendaPodeAtualizarSituacaoPagamento,
        ),
        podeLancar: this.profissionais.possuiPermissao(
          PermissoesProfissional.financeiroEntradasSaidasLancamento,
        ),
      },
      false,
      PAUSA,
    )
    .pipe(compartilharEntreTelas());
}

const nomes = (opcoes: Opcao[]): Map<unknown, string> =>
  new Map(opcoes.map(({ valor, label, labelCompleto }) => [valor, labelCompleto || label]));

/** In the order of the ids; null when one of them is not on offer any more. */
export function juntarNomes(
  ids: readonly string[] | null | undefined,
  nomes: ReadonlyMap<unknown, string>,
): string | null {
  return ids?.every((id) => nomes.has(id)) ? ids.map((id) => nomes.get(id)).join(' & ') : null;
}
