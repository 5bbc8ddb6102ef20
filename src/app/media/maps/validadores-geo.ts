import type { AbstractControl, ValidationErrors } from '@angular/forms';
import type { Endereco } from '../../core/location/endereco.model';

export const ValidadoresGeo = {
  /** A point on the map does not do for an address. Accepts null, as the other validators. */
  enderecoObrigatorio({ value }: Pick<AbstractControl, 'value'>): ValidationErrors | null {
    const endereco = value as Endereco | null;
    return !endereco || endereco.endereco?.trim()
      ? null
      : { customizado: { mensagem: 'Informe o seu endereço completo: Rua, Número e Bairro!' } };
  },
};
