/*
 * Draws a fixed map preview and lays a transparent button over it, so a tap lands on the button
 * and not on the map. The tap runs the function handed in by the parent or, without one, opens the
 * same point in a dialog.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ModaisService } from '../../../core/dialogs/modais.service';
import type { Localizacao } from '../../../core/location/endereco.model';
import { GeoQuadroMapaComponent } from './geo-quadro-mapa.component';

/**
 * Imported on demand, so the dialog's code is fetched when it is opened and not with each page
 * that shows a preview.
 */
const carregarMapa = () =>
  import('./geo-modal-mapa.component').then((m) => m.GeoModalMapaComponent);

/** A small map with a point on it; a tap shows it large, or does what the place around it wants. */
@Component({
  selector: 'geo-mapa',
  imports: [GeoQuadroMapaComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @defer (on immediate) {
      <geo-quadro-mapa fixo [centro]="localizacao()" [marcador]="localizacao()" />
    }
    <button type="button" aria-label="Abrir o mapa" (click)="abrirModal()"></button>
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      flex: none;
      width: 200px;
      height: 150px;
      border: 1px solid var(--ion-border-color);
      border-radius: var(--raio);
      overflow: hidden;
    }
    button {
      position: absolute;
      inset: 0;
      background: none;
      border: 0;
      border-radius: inherit;
      cursor: pointer;
    }
    button:focus-visible {
      outline: 2px solid var(--ion-color-primary);
      outline-offset: -2px;
    }
  `,
})
export class GeoMapaComponent {
  readonly localizacao = input.required<Localizacao>();
  /**
   * When set, it replaces the dialog altogether; its result is awaited but not used.
   */
  readonly clickFn = input<() => unknown>();

  private readonly modais = inject(ModaisService);

  protected async abrirModal(): Promise<void> {
    // Read once, so the check and the call see the same function.
    const clickFn = this.clickFn();
    if (clickFn) await clickFn();
    else await this.modais.abrirModal(carregarMapa, { localizacao: this.localizacao() });
  }
}
