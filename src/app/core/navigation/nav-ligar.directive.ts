import { Directive, inject, input } from '@angular/core';
import { Store } from '@ngxs/store';
import { FormatarDados } from '../format/formatar-dados';
import { AbrirEnderecoUrl } from './navegacao.actions';

/** Calls a phone number. */
@Directive({ selector: '[navLigar]', host: { '(click)': 'ligar()' } })
export class NavLigarDirective {
  private readonly store = inject(Store);
  private readonly formatarDados = inject(FormatarDados);

  readonly navLigar = input<string | null>();

  protected ligar(): void {
    const telefone = this.navLigar();
    if (!telefone) return;
    // A fixed line has no stored form; its digits can be dialled as they stand.
    const numero =
      this.formatarDados.formatarInformacaoSys('celular', telefone) ??
      telefone.replace(/(?!^\+)\D/g, '');
    if (numero) this.store.dispatch(new AbrirEnderecoUrl({ url: `tel:${numero}` }));
  }
}
