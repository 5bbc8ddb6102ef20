import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  input,
  signal,
} from '@angular/core';
import { addIcons } from 'ionicons';
import { add, remove } from 'ionicons/icons';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { iguais } from '../../core/utils/diff-objetos';
import { ValueControl } from '../../forms/value-control';
import type { NoIngrediente } from '../cardapio-publicado.model';
import type { IngredienteItem } from '../pedido.model';
import {
  escolherIngrediente,
  escolherIngredientes,
  escolherUpgrades,
  limitesIngrediente,
} from '../precos.rules';
import { marcaQuantidade } from '../textos-pedido.rules';

/**
 * What is in an item, or in one of its flavours: how much of each ingredient, or with `upgrade` which paid extras. It
 * begins folded, with a summary; rows and texts reach its edges, so a card may stand around it.
 */
@Component({
  selector: 'app-campo-ingredientes',
  imports: [BotaoIconeDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './campo-ingredientes.component.html',
  styleUrl: './campo-ingredientes.component.css',
})
export class CampoIngredientesComponent extends ValueControl<IngredienteItem[]> {
  /** As the published menu offers them. */
  readonly ingredientes = input<readonly NoIngrediente[] | null>();
  readonly upgrade = input(false, { transform: booleanAttribute });

  protected readonly editando = signal(false);
  protected readonly linhas = computed(() =>
    (this.ingredientes() ?? []).map((no) => {
      const escolhido = this.valor()?.find(({ id }) => id === no.id);
      const { quantidade } = escolherIngrediente(no, escolhido?.quantidade, this.upgrade());
      return { no, quantidade, ...limitesIngrediente(no, this.upgrade()) };
    }),
  );
  protected readonly textos = computed(() => {
    const linhas = this.linhas();
    return {
      presentes: listar(linhas.filter(({ quantidade }) => quantidade > 0)),
      ausentes: listar(linhas.filter(({ quantidade }) => quantidade === 0)),
    };
  });

  constructor() {
    super();
    addIcons({ add, remove });
    // What was written, as today's menu has it: the form gets the standard ingredients of a new item by this.
    effect(() => {
      const nos = this.ingredientes();
      const escolhidos = nos && this.montar(nos, this.valor());
      if (escolhidos === undefined || iguais(escolhidos, this.valor())) return;
      this.valor.set(escolhidos);
      this.devolver(escolhidos, true);
    });
  }

  protected incrementar(no: NoIngrediente): void {
    this.somar(no, 1);
  }

  protected decrementar(no: NoIngrediente): void {
    this.somar(no, -1);
  }

  protected cor(quantidade: number): 'danger' | 'success' | 'dark' {
    const padrao = this.upgrade() ? 0 : 1;
    if (quantidade > padrao) return 'success';
    return quantidade < padrao ? 'danger' : 'dark';
  }

  private somar({ id, nome }: NoIngrediente, parte: number): void {
    const atual = this.linhas().find(({ no }) => no.id === id)!.quantidade;
    const outros = (this.valor() ?? []).filter((escolhido) => escolhido.id !== id);
    const novo = { id, nome, quantidade: atual + parte, valor: 0 };
    this.mudar(this.montar(this.ingredientes()!, [...outros, novo]));
  }

  private montar(
    nos: readonly NoIngrediente[],
    escolhidos: IngredienteItem[] | null,
  ): IngredienteItem[] | null {
    return this.upgrade()
      ? escolherUpgrades(nos, escolhidos)
      : escolherIngredientes(nos, escolhidos);
  }
}

const listar = (linhas: { no: NoIngrediente; quantidade: number }[]): string =>
  linhas.map(({ no, quantidade }) => marcaQuantidade(quantidade) + no.nome).join(', ');
