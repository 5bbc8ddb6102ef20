/*
 * Shows one point on a large map in a dialog and offers nothing but closing it. The map is created
 * only after a short wait that starts with the component, and the timer is cancelled if the dialog
 * goes away first.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  inject,
  input,
  type OnInit,
  signal,
} from '@angular/core';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import type { FecharModal } from '../../../core/dialogs/modais.service';
import type { Localizacao } from '../../../core/location/endereco.model';
import { GeoQuadroMapaComponent } from './geo-quadro-mapa.component';

/** The map is drawn in a dialog that already has its size. */
const ESPERA_ABERTURA = 50;

/** Shows a point on a map that fills the screen. */
@Component({
  selector: 'geo-modal-mapa',
  imports: [GeoQuadroMapaComponent, NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Mapa" fixo (sair)="fechar()({ role: 'fechar' })">
      @if (aberto()) {
        <geo-quadro-mapa [centro]="localizacao()" [marcador]="localizacao()" />
      }
    </nav-modal>
  `,
})
export class GeoModalMapaComponent implements OnInit {
  static readonly classeModal = 'tela-cheia';

  readonly localizacao = input.required<Localizacao>();
  readonly fechar = input.required<FecharModal>();

  /**
   * Turns true once and never back; until then the dialog stands without a map.
   */
  protected readonly aberto = signal(false);
  private readonly destroyRef = inject(DestroyRef);

  ngOnInit(): void {
    const espera = setTimeout(() => this.aberto.set(true), ESPERA_ABERTURA);
    // Without this, a dialog closed within the 50 ms would still have its signal set after its
    // end.
    this.destroyRef.onDestroy(() => clearTimeout(espera));
  }
}
