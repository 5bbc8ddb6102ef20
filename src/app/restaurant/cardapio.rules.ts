import type { Variacoes } from './cardapio.model';

export function temVariacoes(variacoes: Variacoes | null | undefined): variacoes is Variacoes {
  return !!variacoes && Object.keys(variacoes).length > 0;
}
