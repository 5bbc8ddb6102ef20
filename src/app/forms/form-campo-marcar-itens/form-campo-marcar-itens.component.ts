import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  input,
  model,
  signal,
  type TemplateRef,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { debounceTime, EMPTY, filter, merge, type Observable, Subject, switchMap, tap } from 'rxjs';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { iguais } from '../../core/utils/diff-objetos';
import { ValueControl } from '../value-control';
import { alternar, idsDoValor, listarItens, registrosMarcados } from './itens-marcados.rules';

const ESPERA_LISTA = 50;
const ESPERA_VALOR = 50;

/**
 * Records with a check box each, drawn by the host. The value is the list of the marked records.
 *
 *     <form-campo-marcar-itens formControlName="faturas" [itens]="dados.faturas">
 *       <ng-template #marcarTodos>Marcar todas</ng-template>
 *       <ng-template #itemListagem let-item="item">{{ item.descricao }}</ng-template>
 *       <ng-template #nenhumItem>Nenhuma fatura em aberto!</ng-template>
 *     </form-campo-marcar-itens>
 */
@Component({
  selector: 'form-campo-marcar-itens',
  imports: [NgTemplateOutlet, UtilsListaComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './form-campo-marcar-itens.component.html',
  styleUrls: ['../native-checkbox.css', './form-campo-marcar-itens.component.css'],
})
export class FormCampoMarcarItensComponent<T extends object> extends ValueControl<T[]> {
  readonly itens = input<readonly T[] | null>();
  /** The records as a live stream. */
  readonly itens$ = input<Observable<readonly T[] | null> | null>();
  /** The field that tells the records apart; those without it are not shown. */
  readonly campoId = input('id');
  /** Groups the records: one header for each different result. */
  readonly fnCabecalho = input<((item: T) => unknown) | null>();
  /** Every list arrives with all its records marked. */
  readonly marcarTodosPadrao = input(false, { transform: booleanAttribute });
  /**
   * Headers follow their own clicks and the row that marks all, not the single records. A host that shows the list again
   * keeps them for it.
   */
  readonly gruposMarcados = model<ReadonlySet<unknown>>(new Set());

  protected readonly marcarTodos = contentChild<TemplateRef<unknown>>('marcarTodos');
  protected readonly itemCabecalho = contentChild<TemplateRef<{ item: unknown }>>('itemCabecalho');
  protected readonly itemListagem = contentChild<TemplateRef<{ item: T }>>('itemListagem');
  protected readonly nenhumItem = contentChild<TemplateRef<unknown>>('nenhumItem');

  private readonly registros = signal<readonly T[] | null>(null);
  /** The rows; null until there is a list. */
  protected readonly linhas = computed(() => {
    const registros = this.registros();
    return registros && listarItens(registros, this.campoId(), this.fnCabecalho());
  });
  /** Ids; those that the form names before their records are there wait for them. */
  protected readonly marcados = signal<ReadonlySet<unknown>>(new Set());
  protected readonly todos = computed(() => {
    const linhas = this.linhas() ?? [];
    return linhas.length > 0 && linhas.every(({ id }) => this.marcados().has(id));
  });

  private readonly cliques$ = new Subject<void>();

  constructor() {
    super();
    merge(
      toObservable(this.itens).pipe(filter((itens) => itens !== undefined)),
      toObservable(this.itens$).pipe(switchMap((itens$) => itens$ ?? EMPTY)),
    )
      .pipe(
        tap((registros) => this.registros.set(registros ?? [])),
        debounceTime(ESPERA_LISTA),
        // Null is a list still on its way: it takes no marks away.
        filter((registros) => !!registros),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.atualizarMarcados());
    this.cliques$
      .pipe(debounceTime(ESPERA_VALOR), takeUntilDestroyed())
      .subscribe(() => this.atualizarValor());
  }

  protected override converter(escrito: unknown): T[] | null {
    this.marcados.set(idsDoValor(escrito, this.campoId()));
    return super.converter(escrito);
  }

  marcarItem(id: unknown): void {
    this.marcados.update((marcados) => alternar(marcados, [id], !marcados.has(id)));
    this.cliques$.next();
  }

  marcarItensGrupo(grupo: unknown, marcar: boolean): void {
    const ids = (this.linhas() ?? []).filter((item) => item.grupo === grupo).map(({ id }) => id);
    this.marcados.update((marcados) => alternar(marcados, ids, marcar));
    this.gruposMarcados.update((grupos) => alternar(grupos, [grupo], marcar));
    this.cliques$.next();
  }

  marcarTodosItens(marcar = !this.todos()): void {
    const linhas = marcar ? (this.linhas() ?? []) : [];
    this.marcados.set(new Set(linhas.map(({ id }) => id)));
    this.gruposMarcados.set(new Set(linhas.map(({ grupo }) => grupo)));
    this.atualizarValor();
  }

  /** Marks stay with their records, and go with them. */
  private atualizarMarcados(): void {
    if (this.marcarTodosPadrao()) {
      this.marcarTodosItens(true);
      return;
    }
    const ids = (this.linhas() ?? []).map(({ id }) => id);
    this.marcados.update((marcados) => new Set(ids.filter((id) => marcados.has(id))));
    this.atualizarValor();
  }

  private atualizarValor(): void {
    const valor = registrosMarcados(this.linhas() ?? [], this.marcados());
    if (!iguais(valor ?? [], this.valor() ?? [])) this.mudar(valor);
  }
}
