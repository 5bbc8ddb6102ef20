/*
 * Translates the kind of a question into the way its answer is typed and checked. The field for
 * all questions takes the validator from the result, the field for one answer takes the rest.
 */
import { type ValidatorFn, Validators } from '@angular/forms';
import type { ChaveMascara } from '../../../core/format/masks';
import { Validadores } from '../../../forms/validadores';

/** How an answer is entered. */
export interface TipoCampo {
  entrada: 'linha' | 'mascara' | 'numero' | 'data' | 'data-hora' | 'endereco' | 'texto';
  teclado?: 'text' | 'tel' | 'email';
  /**
   * Needed whenever `entrada` is 'mascara', though the type does not enforce it; `comMascara`
   * does.
   */
  mascara?: ChaveMascara;
  placeholder?: string;
  validador?: ValidatorFn;
}

const comMascara = (
  mascara: ChaveMascara,
  placeholder: string,
  validador?: ValidatorFn,
): TipoCampo => ({ entrada: 'mascara', teclado: 'tel', mascara, placeholder, validador });

const TIPOS: Record<string, TipoCampo> = {
  'texto-simples': { entrada: 'linha', teclado: 'text' },
  valor: { entrada: 'linha', teclado: 'tel' },
  email: { entrada: 'linha', teclado: 'email', validador: Validators.email },
  telefone: comMascara('telefone', '(00) 00000-0000', Validadores.telefone),
  cpf: comMascara('cpf', '000.000.000/00', Validadores.cpf),
  cnpj: comMascara('cnpj', '00.000.000/000-00', Validadores.cnpj),
  cpfcnpj: comMascara('cnpjcpf', '000.000.000/00', Validadores.cnpjcpf),
  cep: comMascara('cep', '00000-000', Validadores.cep),
  hora: comMascara('horasMinutos', '00:00'),
  'inteiro-sf': { entrada: 'numero' },
  data: { entrada: 'data' },
  datahora: { entrada: 'data-hora' },
  endereco: { entrada: 'endereco' },
};

/**
 * `hasOwn` keeps inherited names such as 'toString' from passing as a kind. Null, an empty text or
 * an unknown kind gives a free text field without validator.
 */
export const tipoCampo = (tipo: string | null | undefined): TipoCampo =>
  tipo && Object.hasOwn(TIPOS, tipo) ? TIPOS[tipo] : { entrada: 'texto' };
