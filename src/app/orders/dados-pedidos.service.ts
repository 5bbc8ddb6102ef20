/*
 * Gathers what the order cards share into one stream: establishment, rights, settings and three
 * lists. Clients, tables and pick-up places arrive as options and become maps, so a card finds its
 * entry by id without searching a list.
 */
import { inject, Injectable } from '@angular/core';
import { map } from 'rxjs';
import { ClientesService } from '../clients/clientes.service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compartilharEntreTelas } from '../core/utils/fluxos';
import { FormUtils } from '../core/utils/form-utils';
import type { Opcao } from '../core/utils/opcao.model';
import { LocaisRetiradaService } from '../restaurant/locais-retirada.service';
import { MesasService } from '../restaurant/mesas.service';
import { RestaurantesService } from '../restaurant/restaurantes.service';

/** One value for what arrives together. */
const PAUSA = 20;

/** What all cards of orders need to know: read once, however many cards there are. */
@Injectable({ providedIn: 'root' })
export class DadosPedidosService {
  /**
   * Has to stand above `dados$`: fields are initialised from top to bottom, and that one reads
   * `this.permissoes`.
   */
  private readonly permissoes = inject(PermissoesService);

  readonly dados$ = inject(FormUtils)
    .combineLatestObj(
      {
        /** Id of the establishment. */
        e: this.permissoes.estabelecimento$,
        administrador: this.permissoes.possuiPermissaoEstabelecimento(true),
        config: inject(RestaurantesService).obterConfiguracoes(),
        /** By their ids. */
        clientes: inject(ClientesService).obterOpcoesCliente().pipe(map(porId)),
        mesas: inject(MesasService).obterOpcoesMesas().pipe(map(porId)),
        locais: inject(LocaisRetiradaService).obterOpcoesLocaisRetirada().pipe(map(porId)),
      },
      false,
      PAUSA,
    )
    .pipe(compartilharEntreTelas());
}

/**
 * May stand below the class because it is first read when the service is created, after the module
 * has loaded. If two options share an id, the later one wins.
 */
const porId = <O extends Opcao<string>>(opcoes: readonly O[]): ReadonlyMap<string, O> =>
  new Map(opcoes.map((opcao) => [opcao.valor, opcao]));
