import { computed, effect, Injectable, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormArray, FormControl, FormGroup, Validators } from '@angular/forms';
import { debounceTime, Subject, takeUntil } from 'rxjs';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import { centavos, reais, restoReais, somarReais } from '../../core/format/money';
import { iguais } from '../../core/utils/diff-objetos';
import { escolha } from '../../forms/escolha';
import type { ItemEmAberto } from '../../restaurant/pedido.rules';
import { valorTotal } from '../../restaurant/precos.rules';
import {
  dividirConta,
  type Divisao,
  fixarItens,
  limites,
  redistribuir,
  retomarPartes,
} from './divisao-conta.rules';
import type { FiltroPagamento } from './filtro-pagamento.rules';

const PAUSA_DIGITACAO = 1_000;

const criarLancamento = (valor: number) =>
  new FormGroup({
    valor: new FormControl<number | null>(reais(valor)),
    formaPagamento: escolha<SituacoesPagamento>(SituacoesPagamento.Dinheiro, Validators.required),
  });
export type Lancamento = ReturnType<typeof criarLancamento>;

/** The bill of the chosen items, among the people who pay it. The page keeps it while somebody looks at another view. */
@Injectable()
export class ContaPagamento {
  /** Which items are listed, and which of them are chosen. */
  readonly lista = new FormGroup({
    mesa: escolha<string>(),
    cliente: escolha<string>(),
    pedidos: new FormControl<string | null>(null),
    registros: new FormControl<ItemEmAberto[] | null>(null),
  });
  /** The orders that were chosen as a whole, by id. */
  readonly pedidosMarcados = signal<ReadonlySet<unknown>>(new Set());
  /** What another screen has handed over, which may be of another day. */
  readonly entregue = signal<{ data: string; filtro: FiltroPagamento } | null>(null);
  readonly registros = signal<readonly ItemEmAberto[]>([]);
  readonly pessoas = signal(1);

  readonly devidos = computed(
    () =>
      this.registros().map(({ id, item }) => ({
        id,
        devido: Math.max(centavos(restoReais(valorTotal(item), item.valorPago)), 0),
      })),
    { equal: iguais },
  );
  readonly total = computed(() => somarReais(this.devidos().map(({ devido }) => reais(devido))));

  readonly divisao = signal<Divisao>(dividirConta([], 1));
  /** One for each person, in the order of the parts. */
  readonly lancamentos = new FormArray<Lancamento>([]);
  readonly formulario = new FormGroup({ lancamentos: this.lancamentos });

  /** What the others had chosen when somebody paid, until the live orders show that payment. */
  private guardada: { divisao: Divisao; pago: number; formas: SituacoesPagamento[] } | null = null;
  /** Somebody has paid: the others have their parts again. */
  readonly retomada$ = new Subject<void>();
  private readonly digitados$ = new Subject<number>();
  private readonly novos$ = new Subject<void>();
  /** Whose amount was typed, and is not yet made up for. */
  private digitado: number | null = null;

  constructor() {
    this.lista.controls.registros.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((registros) => this.registros.set(registros ?? []));
    effect(() => {
      const [devidos, pessoas] = [this.devidos(), this.pessoas()];
      untracked(() => this.montar(devidos, pessoas));
    });
    this.digitados$
      .pipe(debounceTime(PAUSA_DIGITACAO), takeUntilDestroyed())
      .subscribe(() => this.concluirDigitacao());
  }

  /** Somebody takes a whole item, or gives it back to all. */
  fixar(item: string, pessoa: number, inteiro: boolean): void {
    const { [item]: _, ...outros } = this.divisao().fixados;
    this.mostrar(fixarItens(this.divisao(), inteiro ? { ...outros, [item]: pessoa } : outros));
  }

  /** The others make up for the amount that was typed last; a wrong one waits until it is corrected. */
  concluirDigitacao(): void {
    if (this.digitado === null || this.formulario.invalid) return;
    const valores = this.lancamentos.getRawValue().map(({ valor }) => centavos(valor));
    this.mostrar(redistribuir(this.divisao(), valores, this.digitado));
  }

  /** Before a payment is sent: once the live orders show it, the others find their parts again. */
  guardar(pago: number): void {
    const formas = this.formas().filter((_, pessoa) => pessoa !== pago);
    this.guardada = formas.length ? { divisao: this.divisao(), pago, formas } : null;
  }

  /** There was no payment: all stays as it was. */
  esquecer(): void {
    this.guardada = null;
  }

  /** The payment is booked; the live orders may still be on their way. */
  concluir(): void {
    if (this.guardada) this.pessoas.set(this.guardada.formas.length);
  }

  /** Among so many people, in equal parts. */
  dividir(pessoas: number): void {
    this.guardada = null;
    this.pessoas.set(pessoas);
  }

  private formas(): SituacoesPagamento[] {
    return this.lancamentos.controls.map(
      ({ controls }) => controls.formaPagamento.value as SituacoesPagamento,
    );
  }

  private montar(devidos: Divisao['itens'], pessoas: number): void {
    const { itens, partes } = this.divisao();
    if (itens === devidos && partes.length === pessoas) return;
    const { guardada } = this;
    const retomada = guardada && retomarPartes(guardada.divisao, guardada.pago, devidos);
    const divisao = retomada ?? dividirConta(devidos, this.total() ? pessoas : 0);
    // Where the live orders were late, the others may have chosen anew by now.
    const restantes = guardada?.formas.length;
    const formas = this.lancamentos.length === restantes ? this.formas() : guardada?.formas;

    this.novos$.next();
    this.lancamentos.clear({ emitEvent: false });
    for (const [pessoa, { valor }] of divisao.partes.entries()) {
      const lancamento = criarLancamento(valor);
      if (formas && divisao.partes.length === restantes) {
        lancamento.controls.formaPagamento.setValue(formas[pessoa]);
      }
      lancamento.controls.valor.valueChanges.pipe(takeUntil(this.novos$)).subscribe(() => {
        this.digitado = pessoa;
        this.digitados$.next(pessoa);
      });
      this.lancamentos.push(lancamento, { emitEvent: false });
    }
    this.mostrar(divisao);
    if (retomada) {
      this.guardada = null;
      this.pessoas.set(retomada.partes.length);
      this.retomada$.next();
    }
  }

  private mostrar(divisao: Divisao): void {
    this.digitado = null;
    this.divisao.set(divisao);
    for (const [pessoa, { controls }] of this.lancamentos.controls.entries()) {
      const { min, max } = limites(divisao, pessoa);
      controls.valor.setValidators([
        Validators.required,
        Validators.min(reais(min)),
        Validators.max(reais(max)),
      ]);
      controls.valor.setValue(reais(divisao.partes[pessoa].valor), { emitEvent: false });
      if (divisao.partes.length === 1) controls.valor.disable({ emitEvent: false });
    }
  }
}
