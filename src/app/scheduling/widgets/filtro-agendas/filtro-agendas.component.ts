import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { parseISO } from 'date-fns/parseISO';
import { addIcons } from 'ionicons';
import { chevronBack, chevronForward } from 'ionicons/icons';
import { pairwise, startWith, switchMap } from 'rxjs';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';
import { ProfissionaisService } from '../../../core/establishment/profissionais.service';
import { HojeService } from '../../../core/time/hoje.service';
import { FormCampoDataComponent } from '../../../forms/form-campo-data/form-campo-data.component';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormOpcaoAvatarComponent } from '../../../forms/form-opcao/form-opcao-avatar.component';
import { GestaoComandasService } from '../../../tabs/gestao-comandas.service';

/**
 * Which day, and which agendas, each with the clients who wait for it. More buttons go beside the date:
 *
 *     <app-filtro-agendas [data]="campos.data" [agenda]="campos.agenda"><ion-button>...</ion-button></app-filtro-agendas>
 */
@Component({
  selector: 'app-filtro-agendas',
  imports: [
    BotaoIconeDirective,
    FormCampoDataComponent,
    FormCampoMarcarComponent,
    FormOpcaoAvatarComponent,
    IonButton,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './filtro-agendas.component.html',
  styleUrl: './filtro-agendas.component.css',
})
export class FiltroAgendasComponent {
  readonly data = input.required<FormControl<string | null>>();
  readonly agenda = input.required<FormControl>();
  /** Several agendas may be chosen. */
  readonly varias = input(false, { transform: booleanAttribute });

  private readonly comandas = inject(GestaoComandasService);
  private readonly hoje$ = inject(HojeService).hoje$;

  protected readonly agendas = toSignal(inject(ProfissionaisService).obterOpcoesAgenda(true));
  protected readonly hoje = toSignal(this.hoje$);
  protected readonly dia = toSignal(
    toObservable(this.data).pipe(
      switchMap((campo) => campo.valueChanges.pipe(startWith(campo.value))),
    ),
  );
  /** Null while those of another day are on their way. */
  protected readonly filas = toSignal(
    toObservable(this.dia).pipe(
      switchMap((dia) => this.comandas.obterFilasPorAgendaDia(dia).pipe(startWith(null))),
    ),
  );

  constructor() {
    addIcons({ chevronBack, chevronForward });
    // Left on today it shows the new day after midnight; a day that somebody chose stays.
    this.hoje$.pipe(pairwise(), takeUntilDestroyed()).subscribe(([ontem, hoje]) => {
      if (this.data().value === ontem) this.data().setValue(hoje);
    });
  }

  /** @param dias from the chosen day; 0 goes back to today */
  protected mudarDia(dias: number): void {
    const hoje = this.hoje()!;
    const dia = dias ? addDays(parseISO(this.data().value ?? hoje), dias) : null;
    this.data().setValue(dia ? format(dia, 'yyyy-MM-dd') : hoje);
  }
}
