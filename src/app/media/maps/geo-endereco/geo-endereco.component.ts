/*
 * Renders an address as text, adds its reference point when there is one, and puts a small map
 * beside it when the address carries a location and the short form is off. The two inputs drive it
 * all, and a null or missing address renders nothing.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { Endereco } from '../../../core/location/endereco.model';
import { GeoMapaComponent } from '../geo-mapa/geo-mapa.component';

/** Shows an address, with its place on the map unless it has to be short. */
@Component({
  selector: 'geo-endereco',
  imports: [GeoMapaComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (endereco(); as endereco) {
      @if (!simplificado() && endereco.localizacao; as ponto) {
        <geo-mapa [localizacao]="ponto" />
      }
      <div>
        @if (simplificado()) {
          <strong>Endereço:</strong>
        }
        {{ endereco.endereco }}
        @if (endereco.pontoReferencia) {
          <div>
            <strong>{{ simplificado() ? 'Ponto Ref.:' : 'Ponto Referência:' }}</strong>
            {{ endereco.pontoReferencia }}
          </div>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: var(--espaco);
      overflow-wrap: anywhere;
    }
    geo-mapa {
      width: 100px;
      height: 100px;
    }
  `,
})
export class GeoEnderecoComponent {
  /**
   * A missing address text prints as nothing, while a missing location or reference point drops
   * its whole block.
   */
  readonly endereco = input<Partial<Endereco> | null>();
  /**
   * The bare attribute arrives as an empty string, which booleanAttribute turns into true.
   */
  readonly simplificado = input(false, { transform: booleanAttribute });
}
