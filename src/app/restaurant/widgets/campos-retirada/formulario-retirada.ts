import type { Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type AbstractControl, FormControl, FormGroup, Validators } from '@angular/forms';
import { switchMap } from 'rxjs';
import type { FormaRetirada } from '../../../core/enums/pedido';
import type { Endereco } from '../../../core/location/endereco.model';
import { ehRegistro } from '../../../core/utils/copiar';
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

/**
 * What was chosen for each way of handing over, as long as the page stays open: who looks at another one and comes back
 * finds it again. The fields themselves hold only what belongs to the present way.
 */
export class EscolhasPorForma {
  private readonly lembradas = new Map<FormaRetirada, { de: string | null; valores: unknown[] }>();
  private forma?: FormaRetirada;

  constructor(private readonly campos: () => AbstractControl[]) {}

  /**
   * Comes before anything that clears the fields of other ways.
   *
   * @param de the client whose order it is: what was chosen for another one does not come back
   */
  trocar(forma: FormaRetirada, de: string | null = null): void {
    if (forma === this.forma) return;
    const campos = this.campos();
    const valores = campos.map((campo) => campo.getRawValue() as unknown);
    if (this.forma) this.lembradas.set(this.forma, { de, valores });
    this.forma = forma;
    const lembrada = this.lembradas.get(forma);
    if (lembrada?.de !== de) return;
    for (const [i, valor] of lembrada.valores.entries()) {
      if (vazio(valores[i]) && !vazio(valor)) campos[i].setValue(valor);
    }
  }
}

const vazio = (valor: unknown): boolean =>
  ehRegistro(valor) ? Object.values(valor).every((parte) => !parte) : !valor;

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
