import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import { map, ReplaySubject, share, timer } from 'rxjs';
import { ClientesService } from '../clients/clientes.service';
import { PermissoesProfissional } from '../core/enums/profissional';
import { ProfissionaisService } from '../core/establishment/profissionais.service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { FormUtils } from '../core/utils/form-utils';
import { ClientesState } from '../shell/states/clientes.state';

/** One value for what arrives together. */
const PAUSA = 20;
const ABERTA_SEM_LEITOR = 60_000;

/** What all rows of bookings and entries need to know: read once, however many rows there are. */
@Injectable({ providedIn: 'root' })
export class DadosLinhasService {
  private readonly clientes = inject(ClientesService);
  private readonly profissionais = inject(ProfissionaisService);

  readonly dados$ = inject(FormUtils)
    .combineLatestObj(
      {
        /** Id of the establishment. */
        e: inject(PermissoesService).estabelecimento$,
        /** By their ids. */
        clientes: this.clientes
          .obterOpcoesCliente()
          .pipe(map((clientes) => new Map(clientes.map((cliente) => [cliente.valor, cliente])))),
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
    .pipe(
      share({
        connector: () => new ReplaySubject(1),
        resetOnRefCountZero: () => timer(ABERTA_SEM_LEITOR),
      }),
    );
}
