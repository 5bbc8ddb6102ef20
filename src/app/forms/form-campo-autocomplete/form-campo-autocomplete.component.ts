import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { search, trashOutline } from 'ionicons/icons';
import { catchError, combineLatest, EMPTY, map, switchMap, take } from 'rxjs';
import { ModaisService } from '../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import type { Opcao } from '../../core/utils/opcao.model';
import { isNull, isOp, obterLabelExtra } from '../../core/utils/opcoes';
import type { FnBusca } from '../form-busca-opcoes/form-busca-opcoes.component';
import { ValueControl } from '../value-control';

/**
 * Chooses one record of a list too long to show, such as the clients: a tap opens a dialog to look it up.
 *
 * The form may write a plain value. `fnBusca`, called with an empty text and that value, then gives its option first.
 */
@Component({
  selector: 'form-campo-autocomplete',
  imports: [BotaoIconeDirective, IonButton, IonIcon, UtilsClickDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button
      type="button"
      class="campo"
      aria-haspopup="dialog"
      [class.vazio]="!label()"
      [disabled]="desabilitado() || !fnBusca()"
      (utilsClick)="abrirModal()"
    >
      <span>{{ label() || placeholder() }}</span>
      <ion-icon name="search" aria-hidden="true" />
    </button>
    @if (valor()) {
      <ion-button
        icone="trash-outline"
        nome="Limpar"
        fill="outline"
        [disabled]="desabilitado()"
        (click)="selecionar(null)"
      />
    }
  `,
  styleUrls: ['../field-button.css', './form-campo-autocomplete.component.css'],
})
export class FormCampoAutocompleteComponent extends ValueControl<Opcao> {
  private readonly modais = inject(ModaisService);

  readonly fnBusca = input<FnBusca | null>();
  readonly placeholder = input('');
  /** So many characters must be typed before a search starts; with 0 the whole list is there at once. */
  readonly nrCaracteresBusca = input(3);
  /** Keys of `extras` whose values are shown with the label. */
  readonly labelsExtras = input<string[] | null>();
  /** Icon of options without a picture: a name, or the path of a file. */
  readonly iconeAvatarPadrao = input<string | null>();

  protected readonly label = computed(() => {
    const opcao = this.valor();
    const extras = obterLabelExtra(opcao, this.labelsExtras() ?? []);
    return [opcao?.label, ...extras.split('\n')].filter(Boolean).join(' - ');
  });

  /** A plain value that the form wrote, until its option is found. */
  private readonly procurado = signal<{ valor: unknown } | null>(null);

  constructor() {
    super();
    addIcons({ search, trashOutline });
    combineLatest([toObservable(this.procurado), toObservable(this.fnBusca)])
      .pipe(
        switchMap(([procurado, fnBusca]) =>
          procurado && fnBusca
            ? fnBusca('', procurado.valor).pipe(
                take(1),
                map((opcoes) => ({ procurado, opcao: opcoes?.[0] })),
                catchError(() => EMPTY),
              )
            : EMPTY,
        ),
        takeUntilDestroyed(),
      )
      .subscribe(({ procurado, opcao }) => {
        if (opcao && procurado === this.procurado() && opcao.valor === procurado.valor) {
          this.valor.set(opcao);
          this.procurado.set(null);
        }
      });
  }

  protected override converter(escrito: unknown): Opcao | null {
    const ehOpcao = isOp(escrito);
    this.procurado.set(ehOpcao || isNull(escrito) ? null : { valor: escrito });
    return ehOpcao && !isNull(escrito.valor) ? escrito : null;
  }

  protected selecionar(opcao: Opcao | null): void {
    this.procurado.set(null);
    this.mudar(opcao);
  }

  protected async abrirModal(): Promise<void> {
    const { role, data } = await this.modais.abrirModal<Opcao | null>(
      () =>
        import('./form-campo-autocomplete-modal.component').then(
          (m) => m.FormCampoAutocompleteModalComponent,
        ),
      {
        fnBusca: this.fnBusca(),
        op: this.valor(),
        nrCaracteresBusca: this.nrCaracteresBusca(),
        labelsExtras: this.labelsExtras(),
        iconeAvatarPadrao: this.iconeAvatarPadrao(),
      },
      { ficarAoNavegar: true, htmlAttributes: { 'aria-label': this.placeholder() || 'Buscar' } },
    );
    if (role === 'selecionar') this.selecionar(data ?? null);
  }
}
