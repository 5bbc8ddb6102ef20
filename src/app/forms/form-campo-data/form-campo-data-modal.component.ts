/*
 * Shows a calendar in a dialog and reports the outcome through a closing function received as an
 * input. The calendar is bound to a local form control, and a date set there closes the dialog
 * with the role "selecionou". The two buttons call the same function themselves, one with null to
 * remove the date and one with "fechar" and no date at all. The value given at the start is copied
 * in silently, so that only a later choice closes.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
  type OnInit,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { addIcons } from 'ionicons';
import { close, trash } from 'ionicons/icons';
import { filter } from 'rxjs';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { FormCampoCalendarioComponent } from '../form-campo-calendario/form-campo-calendario.component';

/** The calendar of a date field. The first day picked closes it. */
@Component({
  selector: 'form-campo-data-modal',
  imports: [BotaoIconeDirective, FormCampoCalendarioComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  // The dialog itself lies outside of this component.
  encapsulation: ViewEncapsulation.None,
  template: `
    @if (valor()) {
      <button
        class="limpar"
        icone="trash"
        nome="Limpar data"
        (click)="fechar()({ role: 'selecionou', data: null })"
      ></button>
    }
    <button
      class="fechar"
      icone="close"
      nome="Fechar"
      (click)="fechar()({ role: 'fechar' })"
    ></button>
    <form-campo-calendario
      class="small"
      mesTodo
      [dataMinima]="null"
      [diasEmDestaque]="diasEmDestaque()"
      [formControl]="data"
    />
  `,
  styleUrl: './form-campo-data-modal.component.css',
})
export class FormCampoDataModalComponent implements OnInit {
  static readonly classeModal = 'form-campo-data-modal pequeno';

  readonly valor = input<string | null>();
  readonly diasEmDestaque = input<readonly string[] | null>();
  readonly fechar = input.required<FecharModal<string | null>>();

  private readonly calendario = viewChild.required(FormCampoCalendarioComponent);
  protected readonly data = new FormControl<string | null>(null);

  constructor() {
    addIcons({ close, trash });
    // The element is fetched here because injection works only during construction, but its dialog
    // is searched for after rendering, once it sits in the page. Without a surrounding dialog
    // nothing is registered.
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    // From there the arrow keys lead on.
    afterNextRender(() =>
      nativeElement
        .closest('ion-modal')
        ?.addEventListener('didPresent', () => this.calendario().focar(), { once: true }),
    );
    // Null is filtered out, so an emptied control is never reported as a removal; only the button
    // does that.
    this.data.valueChanges
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe((data) => void this.fechar()({ role: 'selecionou', data }));
  }

  ngOnInit(): void {
    // Inputs are not yet set in the constructor, hence the copy here. With an event, a dialog
    // opened on an existing date would close at once.
    this.data.setValue(this.valor() ?? null, { emitEvent: false });
  }
}
