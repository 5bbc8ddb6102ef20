import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { map } from 'rxjs';
import { FidelizacaoService } from '../../finance/fidelizacao.service';
import type { VariacaoEscolhida } from '../cardapio.model';
import { CardapioService } from '../cardapio.service';
import type { NoItem, OpcoesVariacao } from '../cardapio-publicado.model';
import type { NovoItem } from '../itens-pedido.rules';
import type { IngredienteItem, SaborItem } from '../pedido.model';
import {
  combosOferecidos,
  montarItem,
  obterCategoria,
  obterItem,
  upgradesOferecidos,
} from '../precos.rules';

/**
 * One item of the menu while it is put together: what can be chosen, what was, and what that costs. The customer's page
 * and the staff's dialog each have one, and `app-formulario-item` shows it.
 */
@Injectable()
export class MontagemItem {
  /** Id of the menu's item. */
  readonly item = signal<string | null | undefined>(null);
  /** As it stands in the order, when it is there already. */
  readonly original = signal<NovoItem | null>(null);

  readonly formulario = new FormGroup({
    variacao: new FormControl<VariacaoEscolhida | null>(null),
    sabores: new FormControl<SaborItem[] | null>(null),
    ingredientes: new FormControl<IngredienteItem[] | null>(null),
    upgrades: new FormControl<IngredienteItem[] | null>(null),
    combo: new FormControl<string | null>(null),
    observacoes: new FormControl<string | null>(null),
    quantidade: new FormControl(1, { nonNullable: true }),
  });
  readonly valores = toSignal(
    this.formulario.valueChanges.pipe(map(() => this.formulario.getRawValue())),
    { initialValue: this.formulario.getRawValue() },
  );

  /** Undefined until it has arrived. */
  readonly cardapio = toSignal(inject(CardapioService).obterOpcoesCardapio());
  /** Null when it is no longer in the menu. */
  readonly no = computed(() => obterItem(this.cardapio() ?? new Map(), this.item()));
  readonly categoria = computed(() =>
    obterCategoria(this.cardapio() ?? new Map(), this.no()?.extras.categoria),
  );
  readonly upgrades = computed(() => {
    const no = this.no();
    return no ? upgradesOferecidos(no, this.categoria()) : [];
  });
  readonly combos = computed(() => {
    const no = this.no();
    return no ? combosOferecidos(no, this.categoria()) : [];
  });

  /** With today's prices. */
  readonly montado = computed(() => {
    const no = this.no();
    return no && montarItem(this.valores(), no, this.categoria());
  });
  /** What the chosen combo costs; null when that is nothing. */
  readonly valorCombo = computed(
    () => this.combos().find(({ valor }) => valor === this.valores().combo)?.extras?.valor || null,
  );
  /** How the establishment counts points; null without a loyalty programme. */
  readonly pontuacao = toSignal(inject(FidelizacaoService).pontuarCliente());

  constructor() {
    toObservable(this.no)
      .pipe(takeUntilDestroyed())
      .subscribe((no) => this.preparar(no));
  }

  /** Begins with what is in the order. */
  editar(original: NovoItem): void {
    const { variacao = null, sabores = null, ingredientes = null, upgrades = null } = original;
    const { combo = null, observacoes = null, quantidade } = original;
    this.original.set(original);
    this.item.set(original.item);
    this.formulario.setValue({
      variacao,
      sabores,
      ingredientes,
      upgrades,
      combo,
      observacoes,
      quantidade: quantidade ?? 1,
    });
  }

  /** As it goes into the order. `valor` is that of one unit, `pontos` are those of all. */
  produzir(valor: number | null, pontos: number | null): NovoItem {
    const { quantidade, observacoes, ...escolha } = this.valores();
    const no = this.no();
    return {
      ...this.original(),
      ...(no && {
        categoria: no.extras.categoria,
        nomeCategoria: this.categoria()?.labelCompleto ?? no.extras.nomeCategoria,
        item: no.valor,
        nome: no.label,
        area: no.extras.area ?? null,
      }),
      ...(this.montado()?.escolha ?? escolha),
      observacoes: observacoes || null,
      quantidade,
      valor,
      fidelizacao: pontos ? { pontos } : null,
    };
  }

  private preparar(no: NoItem | null): void {
    const { variacao, sabores } = this.formulario.controls;
    const { variacoes, sabores: quantos } = no?.extras ?? {};
    variacao.setValidators(variacoes ? Validators.required : null);
    sabores.setValidators(quantos ? Validators.required : null);
    if (variacoes && !variacao.value) variacao.setValue(primeiraVariacao(variacoes));
    else variacao.updateValueAndValidity();
    sabores.updateValueAndValidity();
  }
}

const primeiraVariacao = (opcoes: OpcoesVariacao): VariacaoEscolhida =>
  Array.isArray(opcoes)
    ? opcoes[0].valor
    : Object.fromEntries(
        Object.values(opcoes).map(({ label, opcoes: [primeira] }) => [label, primeira.valor]),
      );
