import { inject } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { combineLatest, debounceTime, distinctUntilChanged, filter, map } from 'rxjs';
import { ModaisService } from '../../core/dialogs/modais.service';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { iguais } from '../../core/utils/diff-objetos';
import type { ItemEmAberto } from '../../restaurant/pedido.rules';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { abrirValores } from '../modals';
import type { ContaPagamento } from './conta-pagamento';

/** Whoever is still choosing is not asked for prices. */
const ESPERA = 2_000;

const idDe = ({ id }: ItemEmAberto) => id;

/**
 * Asks for the prices of chosen items that were ordered before anybody knew them, where the staff may type prices. Call it
 * while a component is created.
 */
export function perguntarPrecosFaltantes({ registros }: ContaPagamento): void {
  const modais = inject(ModaisService);
  const permissao = PermissoesProfissional.restaurantesPodeAtualizarValoresPedido;
  combineLatest([
    toObservable(registros),
    inject(RestaurantesService).obterConfiguracoes(),
    inject(ProfissionaisService).possuiPermissao(permissao),
  ])
    .pipe(
      debounceTime(ESPERA),
      filter(([, config, pode]) => !!config?.permiteAtualizacaoValores && pode),
      map(([escolhidos]) => escolhidos.filter(({ item }) => item.valor === 0 && !item.itemCombo)),
      // Who has closed the dialog is not asked again with each change that others make to the orders.
      distinctUntilChanged((antes, agora) => iguais(antes.map(idDe), agora.map(idDe))),
      takeUntilDestroyed(),
    )
    .subscribe((semPreco) => void perguntar(modais, semPreco));
}

/** One order after the other, until somebody closes the dialog without prices. */
async function perguntar(modais: ModaisService, semPreco: readonly ItemEmAberto[]): Promise<void> {
  const pedidos = new Map(semPreco.map(({ pedido }) => [pedido.id, pedido]));
  for (const pedido of pedidos.values()) {
    const { role } = await abrirValores(modais, pedido);
    if (role !== 'salvar') return;
  }
}
