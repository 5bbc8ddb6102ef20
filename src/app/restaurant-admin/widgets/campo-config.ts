import { FormControl, FormGroup, type ValidatorFn, Validators } from '@angular/forms';
import { OpcoesSimNao } from '../../core/enums/geral';
import type { Opcao } from '../../core/utils/opcao.model';
import { escolha } from '../../forms/escolha';
import type { ControlesDe } from '../../forms/escolha';

/** One setting as its screen shows it: a row of a table instead of twenty lines of template. */
export interface CampoConfig<T> {
  campo: keyof T & string;
  rotulo: string;
  dica?: string;
  alerta?: string;
  /** Without options: one line, several lines, a number, a time. */
  tipo: 'linha' | 'texto' | 'valor' | 'inteiro' | 'hora' | 'uma' | 'varias';
  opcoes?: readonly Opcao[];
  /** How many options are shown at once; all without it. */
  mostra?: number;
  inicial?: unknown;
  validador?: ValidatorFn;
}

/** A yes or no, which most settings are. */
export const simNao = <T>(
  campo: keyof T & string,
  rotulo: string,
  dica?: string,
): CampoConfig<T> => ({
  campo,
  rotulo,
  dica,
  tipo: 'uma',
  opcoes: OpcoesSimNao,
  inicial: false,
});

/** The controls of the rows. */
export function formularioConfig<T>(campos: readonly CampoConfig<T>[]) {
  const controles = campos.map(({ campo, tipo, inicial = null, validador }) => [
    campo,
    tipo === 'uma' || tipo === 'varias'
      ? escolha(inicial as never, validador)
      : new FormControl(inicial, validador),
  ]);
  return new FormGroup(Object.fromEntries(controles)) as FormGroup & { controls: ControlesDe<T> };
}

export const exigido = Validators.required;
