/*
 * Builds the reactive form of a payment and keeps its amounts, instalments and required fields in
 * step. Choosing records resets the four amounts; a typed discount sets `valorPago`, and a changed
 * `valorPago` works out the discount and `valorRestante`. `ligarCampos` remembers the last amounts
 * it worked from in closure variables, so values it writes itself do not start another round. It
 * has to run in an injection context, because `takeUntilDestroyed()` is called there without an
 * argument.
 */
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  type AbstractControl,
  FormArray,
  FormControl,
  FormGroup,
  Validators,
} from '@angular/forms';
import { debounceTime, distinctUntilChanged, map } from 'rxjs';
import type { SituacoesPagamento } from '../../core/enums/financeiro';
import { converterOptionValor } from '../../core/utils/opcoes';
import { escolha } from '../../forms/escolha';
import type { ModoPagamento } from '../plano-pagamento.model';
import { emParcelas } from '../plano-pagamento.rules';
import type { RegistroFinanceiro } from '../registro-financeiro.model';
import { grupoPagamento } from '../widgets/campos-pagamento.component';
import {
  aoMudarPago,
  criarParcelas,
  escolhaDeRegistros,
  pagoComDesconto,
  valoresDosRegistros,
} from './formulario-pagamento.rules';

/** Lets typing settle before other fields follow. */
const ESPERA_DIGITACAO = 500;

/** The form of a payment. `hoje` is "yyyy-MM-dd". */
export const camposFinanceiro = (agora: Date, hoje: string) =>
  new FormGroup({
    agenda: escolha<true | string | string[]>(true, Validators.required),
    registros: new FormControl<RegistroFinanceiro[] | null>(null, Validators.required),
    situacaoPagamento: escolha<SituacoesPagamento>(null, Validators.required),
    dataSituacaoPagamento: new FormControl<Date | null>(agora, Validators.required),
    tipo: escolha<ModoPagamento>('total', Validators.required),
    valorTotal: new FormControl({ value: 0, disabled: true }, { nonNullable: true }),
    valorPago: dinheiro([Validators.required, Validators.min(0)]),
    valorRestante: dinheiro(),
    desconto: dinheiro([Validators.min(0), Validators.max(100)]),
    quantidadeParcelas: escolha<number>(),
    dataPrimeiraParcela: new FormControl<string | null>(hoje),
    parcelas: new FormArray<ReturnType<typeof linhaParcela>>([]),
    pgto: grupoPagamento(),
  });

/**
 * A list passed in replaces the default, so a caller that still wants no negative amounts has to
 * name `Validators.min(0)` again.
 */
const dinheiro = (validadores = [Validators.min(0)]) =>
  new FormControl<number | null>(0, validadores);

const linhaParcela = () =>
  new FormGroup({
    data: new FormControl('', { nonNullable: true, validators: Validators.required }),
    valor: new FormControl(0, {
      nonNullable: true,
      validators: [Validators.required, Validators.min(0)],
    }),
  });

/**
 * Lets the fields follow one another while the dialog is open.
 *
 * @returns takes over at once what was typed last, for whoever saves before it has settled
 */
export function ligarCampos(formulario: ReturnType<typeof camposFinanceiro>): () => void {
  const campos = formulario.controls;
  /** What the amounts were last worked out from. */
  let pago: number | null = 0;
  let desconto: number | null = 0;
  let tipoAtual: ModoPagamento = 'total';

  const mudaramRegistros = () => {
    const valores = valoresDosRegistros(campos.registros.value);
    // Remembering the amounts before they are patched makes the delayed handlers see nothing new:
    // the 144 written for records of 100 and 44 is not taken for typing.
    pago = valores.valorPago;
    desconto = valores.desconto;
    formulario.patchValue(valores);
  };
  const mudouDesconto = () => {
    if (campos.desconto.value === desconto) return;
    desconto = campos.desconto.value;
    // `pago` is not updated here, so `mudouPago` sees a new amount and works out the rest: 10 %
    // off 144 sets 129.60, which leaves 14.40 open.
    campos.valorPago.setValue(pagoComDesconto(campos.valorTotal.value, desconto));
  };
  const mudouPago = () => {
    if (campos.valorPago.value === pago) return;
    pago = campos.valorPago.value;
    const valores = aoMudarPago(campos.valorTotal.value, pago);
    desconto = valores.desconto;
    formulario.patchValue(valores);
  };
  const mudouQuantidade = () => {
    const quantidade = Number(converterOptionValor(campos.quantidadeParcelas.value) ?? 0);
    const primeira = campos.dataPrimeiraParcela.value;
    // Rebuilds the whole list, so values typed into single instalments are lost; without a
    // quantity or a first date it stays empty. 72 in 3 parts gives three rows of 24.
    campos.parcelas.clear();
    if (!quantidade || !primeira) return;
    for (const parcela of criarParcelas(campos.valorPago.value ?? 0, quantidade, primeira)) {
      const linha = linhaParcela();
      linha.setValue(parcela);
      campos.parcelas.push(linha);
    }
  };
  /** Only what the chosen way of paying shows can be missing. */
  const mudouTipo = () => {
    const tipo = converterOptionValor(campos.tipo.value) as ModoPagamento;
    // Elsewhere a part would be all that is charged, and the rest let off without a word.
    if (tipoAtual === 'parcial' && tipo !== 'parcial') mudaramRegistros();
    tipoAtual = tipo;
    const parcelado = emParcelas({ tipo });
    exigir(campos.situacaoPagamento, !parcelado);
    exigir(campos.quantidadeParcelas, parcelado);
    exigir(campos.parcelas, parcelado);
    exigir(campos.dataPrimeiraParcela, parcelado);
  };

  // A record that changes elsewhere, but not in its amount, leaves what was typed.
  campos.registros.valueChanges
    .pipe(map(escolhaDeRegistros), distinctUntilChanged(), takeUntilDestroyed())
    .subscribe(mudaramRegistros);
  const digitacao = <T>(campo: AbstractControl<T>) =>
    campo.valueChanges.pipe(debounceTime(ESPERA_DIGITACAO), takeUntilDestroyed());
  digitacao(campos.desconto).subscribe(mudouDesconto);
  digitacao(campos.valorPago).subscribe(mudouPago);
  campos.quantidadeParcelas.valueChanges.pipe(takeUntilDestroyed()).subscribe(mudouQuantidade);
  campos.tipo.valueChanges.pipe(takeUntilDestroyed()).subscribe(mudouTipo);

  // The discount goes first since it may write `valorPago`, which `mudouPago` then reads. Timers
  // still waiting find their values remembered and do nothing.
  return () => {
    mudouDesconto();
    mudouPago();
  };
}

function exigir(campo: AbstractControl, exigido: boolean): void {
  // Removing works by reference, so adding and removing must use the same `Validators.required`.
  // On a form array it fails when there are no rows.
  if (exigido) campo.addValidators(Validators.required);
  else campo.removeValidators(Validators.required);
  // New validators count only after a recalculation. Without `emitEvent: false` it would fire
  // `valueChanges` of `quantidadeParcelas` and so rebuild the instalments.
  campo.updateValueAndValidity({ emitEvent: false });
}
