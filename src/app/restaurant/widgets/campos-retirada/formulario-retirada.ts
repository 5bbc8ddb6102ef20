import type { Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type AbstractControl, FormControl, FormGroup, Validators } from '@angular/forms';
import { switchMap } from 'rxjs';
import type { FormaRetirada } from '../../../core/enums/pedido';
import type { Endereco } from '../../../core/location/endereco.model';
import { mudanca } from '../../../core/utils/mudanca';
import { converterOptionValor } from '../../../core/utils/opcoes';
import { escolha } from '../../../forms/escolha';
import type { Pedido } from '../../pedido.model';

/** The fields of an order that tell how it is handed over, and those that the delivery fee changes. */
export const criarCamposRetirada = () => ({
  formaRetirada: escolha<FormaRetirada>(null, Validators.required),
  mesa: escolha<string>(),
  localRetirada: escolha<string>(),
  teleEntrega: new FormGroup({
    opcao: escolha<string>(),
    endereco: new FormControl<Partial<Endereco> | null>(null),
    formaPagamento: escolha<string>(),
    valorDinheiro: new FormControl<number | null>(null),
  }),
  itens: new FormControl<NonNullable<Pedido['itens']> | null>(null),
  areas: new FormControl<NonNullable<Pedido['areas']> | null>(null),
  valor: new FormControl<number | null>(null),
  valorPago: new FormControl<number | null>(null),
});

export type FormularioRetirada = FormGroup & { controls: ReturnType<typeof criarCamposRetirada> };

/** The plain value that a field has at this moment: followed, it comes a little later. */
export const valorAtual = <V>(campo: AbstractControl): V | null =>
  converterOptionValor(campo.value) as V | null;

/** What a field holds, as it is stored; undefined until that is known. Call it while a component is created. */
export function seguirCampo<V>(
  formulario: Signal<FormularioRetirada>,
  campo: (campos: FormularioRetirada['controls']) => AbstractControl,
): Signal<V | null | undefined> {
  return toSignal(
    toObservable(formulario).pipe(
      switchMap(({ controls }) => mudanca<V | null>(campo(controls), true, true)),
    ),
  );
}
