/*
 * Shows the printer settings and turns choices on the page into actions for ImpressoraState. State
 * reaches the page through signals, except for the paper width, which is copied into a form
 * control and from there back into the store. The dirty flag of that control decides the
 * direction: untouched it follows the store, once touched it writes to it. Opening the page also
 * restores the remembered printer and then checks the devices.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { refresh } from 'ionicons/icons';
import { catchError, EMPTY, filter } from 'rxjs';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { UtilsListaComponent } from '../../../core/display/utils-lista/utils-lista.component';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { mudanca } from '../../../core/utils/mudanca';
import { FormCampoRadioComponent } from '../../../forms/form-campo-radio/form-campo-radio.component';
import { FormLinhaComponent } from '../../../forms/form-linha/form-linha.component';
import {
  ConectarDispositivo,
  ConsultarDispositivos,
  DesconectarDispositivo,
  HabilitarModulo,
  SalvarLarguraPapel,
  VerificarDispositivos,
} from '../impressora.actions';
import { ImpressoraState } from '../impressora.state';
import type { DispositivoImpressora } from '../plugin-impressora';

/** Paper and printer of this phone. */
@Component({
  selector: 'app-impressora',
  imports: [
    FormCampoRadioComponent,
    FormLinhaComponent,
    IonButton,
    IonCard,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    NavCabecalhoComponent,
    ReactiveFormsModule,
    UtilsClickDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './impressora.component.html',
  styleUrl: './impressora.component.css',
})
export class ImpressoraComponent {
  /**
   * Has to stand above the signals, since field initialisers run in order and they use it.
   */
  private readonly store = inject(Store);

  protected readonly conectado = this.store.selectSignal(ImpressoraState.conectado);
  protected readonly dispositivos = this.store.selectSignal(ImpressoraState.dispositivos);
  protected readonly tiposPapel = this.store.selectSignal(ImpressoraState.tiposPapel);
  protected readonly papel = new FormControl<unknown>(null);

  /**
   * The subscriptions are made here because takeUntilDestroyed without an argument needs an
   * injection context.
   */
  constructor() {
    addIcons({ refresh });
    // What the phone remembers arrives while the page is open already; a choice made meanwhile stays.
    this.store
      .select(ImpressoraState.papel)
      .pipe(
        filter(() => !this.papel.dirty),
        takeUntilDestroyed(),
      )
      .subscribe((papel) => this.papel.setValue(papel));
    // setValue from code does not make the control dirty, so a width arriving from the store
    // passes this filter in neither direction twice and is not saved again.
    mudanca<number | null>(this.papel, false, true)
      .pipe(
        filter(() => this.papel.dirty),
        takeUntilDestroyed(),
      )
      .subscribe((papel) => this.store.dispatch(new SalvarLarguraPapel(papel)));

    // Comes after both subscriptions, so the width it restores finds the control already
    // listening.
    this.store
      .dispatch(new HabilitarModulo())
      .pipe(
        catchError((erro) => {
          console.warn('ImpressoraComponent', erro);
          // EMPTY completes at once, so the devices are checked below after a failure just as
          // after a success.
          return EMPTY;
        }),
      )
      .subscribe({ complete: () => this.store.dispatch(new VerificarDispositivos()) });
  }

  protected atualizarDispositivos(): void {
    // NGXS runs an action on dispatch, so no subscription is needed here or in the methods below.
    this.store.dispatch(new ConsultarDispositivos());
  }

  protected conectar(dispositivo: DispositivoImpressora): void {
    this.store.dispatch(new ConectarDispositivo(dispositivo));
  }

  protected desconectar(): void {
    this.store.dispatch(new DesconectarDispositivo());
  }
}
