/*
 * Lists variations in one or more groups, each with an optional heading. Both inputs go together
 * to CardapioService, whose latest answer becomes a signal, and grupos brings its two possible
 * shapes into the one that the template loops over.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import type { Variacoes } from '../cardapio.model';
import { CardapioService } from '../cardapio.service';

/** The variations of an item or a category, with those that it has from the categories above it. */
@Component({
  selector: 'app-info-variacoes',
  imports: [NgTemplateOutlet, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-template #linhas let-variacoes>
      @for (variacao of variacoes; track $index) {
        <span class="linha" [class.inativa]="variacao.ativa === false">
          {{ variacao.nome }}{{ variacao.valor | utilsFormatarValor: 'valor' : ': R$ ' }}
        </span>
      }
    </ng-template>
    @for (grupo of grupos(); track $index) {
      <p>
        @if (grupo.label) {
          <strong>{{ grupo.label }}</strong>
        }
        <ng-container *ngTemplateOutlet="linhas; context: { $implicit: grupo.variacoes }" />
      </p>
    }
  `,
  styles: `
    p {
      margin: 0;
    }
    p + p {
      margin-top: 8px;
    }
    .linha {
      display: block;
    }
    .inativa {
      text-decoration: line-through;
    }
  `,
})
export class InfoVariacoesComponent {
  readonly categoria = input<string | null>();
  readonly variacoes = input<Variacoes | null>();

  private readonly cardapio = inject(CardapioService);
  /**
   * The two inputs are read in one computed so that a change of both leads to a single request.
   * switchMap drops the answer to older inputs, which could otherwise arrive late and replace the
   * newer one.
   */
  private readonly mostradas = toSignal(
    toObservable(
      computed(() => ({ categoria: this.categoria(), variacoes: this.variacoes() })),
    ).pipe(
      switchMap(({ categoria, variacoes }) =>
        this.cardapio.obterVariacoesCategoria(categoria, variacoes),
      ),
    ),
  );
  /**
   * A plain array becomes one group without a heading; an object of groups gives its values.
   * Before the first answer the signal is undefined, which ends as an empty list, so nothing is
   * drawn.
   */
  protected readonly grupos = computed(() => {
    const mostradas = this.mostradas();
    return Array.isArray(mostradas)
      ? [{ label: null, variacoes: mostradas }]
      : Object.values(mostradas ?? {});
  });
}
