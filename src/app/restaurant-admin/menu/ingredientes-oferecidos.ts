import type { AbstractControl } from '@angular/forms';
import { combineLatest, map, type Observable } from 'rxjs';
import { mudanca } from '../../core/utils/mudanca';
import type { LinhaIngrediente } from '../../restaurant/cardapio.model';
import type { OpcaoIngrediente } from '../../restaurant/cardapio.rules';
import type { CardapioService } from '../../restaurant/cardapio.service';
import { opcoesIngrediente } from './menu-editor.rules';

/** What the given fields of a record can take: see `opcoesIngrediente`. */
export const ingredientesOferecidos = (
  cardapio: CardapioService,
  categoria$: Observable<string | null>,
  campos: AbstractControl<LinhaIngrediente[] | null>[],
): Observable<OpcaoIngrediente[]> =>
  combineLatest([
    cardapio.obterTodosIngredientes(),
    categoria$,
    ...campos.map((campo) => mudanca<LinhaIngrediente[] | null>(campo, true, true)),
  ]).pipe(
    map(([todos, categoria, ...linhas]) =>
      opcoesIngrediente(
        todos,
        categoria,
        linhas.flatMap((lista) => lista ?? []),
      ),
    ),
  );
