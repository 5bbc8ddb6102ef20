import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
  output,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';

/**
 * The four faces of a list: loading, empty, failed, full. The rows are the content; what helps out of an empty list
 * (a button that adds the first) carries the attribute `vazio`.
 *
 * <utils-lista [itens]="visao.clientes" vazio="Nenhum cliente encontrado!">
 *   @for (cliente of visao.clientes; track cliente.id) { ... }
 * </utils-lista>
 */
@Component({
  selector: 'utils-lista',
  imports: [IonButton, IonSkeletonText],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './utils-lista.component.html',
  styleUrl: './utils-lista.component.css',
  host: { '[attr.aria-busy]': 'face() === "carregando" || null' },
})
export class UtilsListaComponent {
  /** Null or absent while the list has not arrived. */
  readonly itens = input.required<readonly unknown[] | null | undefined>();
  /** What the list would hold. */
  readonly vazio = input('Nenhum registro encontrado!');
  readonly falhou = input(false, { transform: booleanAttribute });
  readonly mensagemFalha = input('Não foi possível carregar a lista!');
  /** Offered after a failure. */
  readonly tentarNovamente = output<void>();

  protected readonly face = computed(() => {
    const itens = this.itens();
    if (this.falhou()) return 'falhou';
    if (!itens) return 'carregando';
    return itens.length ? 'cheia' : 'vazia';
  });
}
