import { computed, Directive, input } from '@angular/core';
import type { NoCategoria, NoItem } from '../cardapio-publicado.model';
import { verItem } from './itens-cardapio.rules';

/** The items of a category, as a list or as a grid. */
@Directive()
export abstract class ItensCardapio {
  readonly categoria = input.required<NoCategoria>();
  readonly itens = input.required<readonly NoItem[]>();
  /** A store reviews the app. */
  readonly revisao = input(false);

  protected readonly vistos = computed(() =>
    this.itens().map((item) => verItem(item, this.categoria(), this.revisao())),
  );
}
