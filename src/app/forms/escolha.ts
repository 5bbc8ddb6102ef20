import {
  type AbstractControl,
  FormArray,
  FormControl,
  FormGroup,
  type ValidatorFn,
} from '@angular/forms';
import type { Timestamp } from 'firebase/firestore';
import type { Opcao } from '../core/utils/opcao.model';
import { converterOptionValor, isOp } from '../core/utils/opcoes';

/** What a picker holds: the stored plain value, or the option that it makes of it; a list of them for several. */
export type Escolha<V> = [V] extends [readonly (infer I)[]] ? (I | Opcao<I>)[] : V | Opcao<V>;

type Marcado<M extends string> = { readonly guarda: M };

/** The control of a picker whose plain value is stored. */
export type CampoEscolha<V> = FormControl<Escolha<V> | null> & Marcado<'valor'>;

/** A control whose options are the data themselves, stored whole. */
export type CampoOpcoes<V> = FormControl<V | null> & Marcado<'opcoes'>;

type TemOpcoes<V> = [NonNullable<V>] extends [{ valor: unknown; label: unknown }]
  ? true
  : [NonNullable<V>] extends [readonly { valor: unknown; label: unknown }[]]
    ? true
    : false;

/** Moments are stored as timestamps; controls hold them as dates. */
type Momento<V> = Timestamp extends NonNullable<V> ? Date : never;

/** A record within the record has a group of its own, a list of them an array of groups. */
type GrupoDe<V> = V extends readonly object[]
  ? FormArray
  : V extends object
    ? FormGroup & { controls: ControlesDe<V> }
    : never;

/**
 * The controls that can edit a record. Where it keeps plain values, a control that holds options has to be an
 * `escolha`; where it keeps the options themselves, one made by `opcoes`.
 */
export type ControlesDe<T> = {
  [K in keyof T]?: TemOpcoes<T[K]> extends true
    ? CampoOpcoes<NonNullable<T[K]>>
    : | AbstractControl<T[K] | Momento<T[K]> | null | undefined>
      | CampoEscolha<NonNullable<T[K]>>
      | GrupoDe<NonNullable<T[K]>>;
};

/** For a field that is chosen from options: `tipo: escolha<TipoLancamento>(null, Validators.required)`. */
export function escolha<V>(
  inicial: Escolha<V> | null = null,
  validadores?: ValidatorFn | ValidatorFn[],
): CampoEscolha<V> {
  const campo = new FormControl<Escolha<V> | null>(inicial, validadores);
  return Object.assign(campo, { guarda: 'valor' as const });
}

/** For a field that is a list of options itself, such as what somebody wrote with `form-campo-criar-opcoes`. */
export function opcoes<V>(
  inicial: V | null = null,
  validadores?: ValidatorFn | ValidatorFn[],
): CampoOpcoes<V> {
  const campo = new FormControl<V | null>(inicial, validadores);
  return Object.assign(campo, { guarda: 'opcoes' as const });
}

/**
 * Chooses for somebody who has not chosen. Options come again, more of them or fewer, while a screen is open: his own
 * choice stays as long as it is among them.
 */
export function propor(
  campo: AbstractControl,
  opcoes: readonly Opcao[],
  padrao: Opcao | string | null | undefined,
): void {
  const atual = converterOptionValor(campo.value);
  if (campo.dirty && opcoes.some(({ valor }) => valor === atual)) return;
  campo.setValue(padrao ?? null);
}

/** What a form holds, as it is stored: disabled fields included, each choice as its plain value. */
export function valoresGravados(formulario: FormGroup): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(formulario.controls).map(([campo, controle]) => [
      campo,
      valorGravado(campo, controle),
    ]),
  );
}

function valorGravado(campo: string, controle: AbstractControl): unknown {
  if (controle instanceof FormGroup) return valoresGravados(controle);
  if (controle instanceof FormArray) {
    return controle.controls.map((item) => valorGravado(campo, item));
  }
  const { guarda } = controle as Partial<Marcado<string>>;
  const valor: unknown = controle.getRawValue();
  if (guarda === 'valor') return converterOptionValor(valor);
  if (guarda !== 'opcoes' && (Array.isArray(valor) ? valor.some(isOp) : isOp(valor))) {
    // Stored like this, the record would be broken for all who read it.
    throw new Error(`"${campo}" holds an option: declare it with escolha() or opcoes()`);
  }
  return valor;
}
