/*
 * Lets templates write out an item's variation with textoVariacao, so the wording stays in that
 * one rule.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import type { ItemPedido } from '../../../restaurant/pedido.model';
import { textoVariacao } from '../../../restaurant/textos-pedido.rules';

@Pipe({ name: 'itemVariacoes' })
export class ItemVariacoesPipe implements PipeTransform {
  transform(variacao: ItemPedido['variacao']): string {
    return textoVariacao(variacao);
  }
}
