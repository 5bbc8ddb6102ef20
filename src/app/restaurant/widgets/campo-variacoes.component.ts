/*
 * Turns the options of a menu item into one or more segment fields and reports the combined choice
 * as a single form value. A change in any group's control is combined by `escolhida` and handed on
 * through `mudar`; a value from outside is spread over the controls by `mostrar`. New options
 * bring new controls, so listening and display are then set up again.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  input,
  untracked,
} from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { map, merge, Subject, switchMap } from 'rxjs';
import type { Opcao } from '../../core/utils/opcao.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { ValueControl } from '../../forms/value-control';
import type { VariacaoEscolhida } from '../cardapio.model';
import type { OpcoesVariacao } from '../cardapio-publicado.model';
import { valorVariacao } from '../precos.rules';

interface Grupo {
  label: string | null;
  opcoes: Opcao[];
  escolha: FormControl<unknown>;
}

/** In which size, or which combination of several choices, an item of the menu is wanted. */
@Component({
  selector: 'app-campo-variacoes',
  imports: [FormCampoSegmentosComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (grupo of grupos(); track grupo.label) {
      @if (grupo.label) {
        <strong>{{ grupo.label }}</strong>
      }
      <form-campo-segmentos
        [aria-label]="grupo.label"
        [class.small]="small()"
        [formControl]="grupo.escolha"
        [opcoes]="grupo.opcoes"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
    }
  `,
})
export class CampoVariacoesComponent extends ValueControl<VariacaoEscolhida> {
  /** As the published menu offers them. */
  readonly opcoes = input<OpcoesVariacao | null>();
  readonly small = input(false, { transform: booleanAttribute });

  protected readonly grupos = computed<Grupo[]>(() => {
    const opcoes = this.opcoes() ?? [];
    // A plain list becomes one group without a heading; so do missing options, with nothing to
    // choose.
    const grupos = Array.isArray(opcoes) ? [{ label: null, opcoes }] : Object.values(opcoes);
    return grupos.map((grupo) => ({ ...grupo, escolha: new FormControl<unknown>(null) }));
  });

  private readonly gruposNovos = new Subject<Grupo[]>();
  /**
   * The subject replays nothing, so a subscriber must be there before the groups are sent.
   * `switchMap` drops the controls that were replaced.
   */
  private readonly escolhida$ = this.gruposNovos.pipe(
    switchMap((grupos) => merge(...grupos.map(({ escolha }) => escolha.valueChanges))),
    map(() => this.escolhida()),
  );
  /** What the choice costs. */
  readonly valorVariacao = outputFromObservable(
    this.escolhida$.pipe(map((escolhida) => valorVariacao(this.opcoes(), escolhida) ?? 0)),
  );

  constructor() {
    super();
    this.escolhida$.subscribe((escolhida) => this.mudar(escolhida));
    effect(() => {
      const grupos = this.grupos();
      this.gruposNovos.next(grupos);
      // Untracked, so that a new value alone does not run the effect again.
      untracked(() => this.mostrar(grupos, this.valor()));
    });
  }

  override writeValue(valor: unknown): void {
    super.writeValue(valor);
    this.mostrar(untracked(this.grupos), this.valor());
  }

  private mostrar(grupos: Grupo[], valor: VariacaoEscolhida | null): void {
    for (const { label, escolha } of grupos) {
      const atual = typeof valor === 'object' ? valor?.[label ?? ''] : valor;
      // Without an event, or filling the first of two groups would report a half-made choice,
      // null, over the value being shown.
      escolha.setValue(atual ?? null, { emitEvent: false });
    }
  }

  /** Null until every group has a choice. */
  private escolhida(): VariacaoEscolhida | null {
    const escolhas = this.grupos().map(({ label, escolha }) => [
      label ?? '',
      converterOptionValor(escolha.value) as string | null,
    ]);
    // With groups Tamanho and Massa, 'G' alone gives null; 'G' and 'Fina' give { Tamanho: 'G',
    // Massa: 'Fina' }. A plain list gives just 'G'.
    if (escolhas.some(([, valor]) => !valor)) return null;
    return Array.isArray(this.opcoes()) ? escolhas[0][1] : Object.fromEntries(escolhas);
  }
}
