/*
 * Loads Google's script through the service and then draws a map with an optional marker, or shows
 * a message in its place. Two signals steer the template: `problema` wins over everything, and
 * `carregou` decides between the spinner and the map. The options are either those of a still
 * picture or those of a map that can be moved, and taps go out as plain coordinates.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { GoogleMap, MapMarker } from '@angular/google-maps';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { addIcons } from 'ionicons';
import { mapOutline } from 'ionicons/icons';
import type { Localizacao } from '../../../core/location/endereco.model';
import { GoogleMapsService } from '../google-maps.service';

/** Close enough to see the streets around a point. */
export const ZOOM_PONTO = 15;

/**
 * The full texts are for the movable map; a fixed one is small and shows a short notice whatever
 * the reason.
 */
const SEM_CHAVE = 'O mapa não está configurado neste aplicativo.';
const SEM_REDE = 'Não foi possível carregar o mapa, verifique sua Internet!';
const RECUSADO = 'O mapa não está disponível no momento.';

/**
 * "greedy" lets one finger move the map and the wheel zoom it, without the two fingers or the
 * extra key that Google Maps may otherwise ask for.
 */
const MOVEL: google.maps.MapOptions = {
  clickableIcons: false,
  gestureHandling: 'greedy',
  streetViewControl: false,
};
/**
 * Controls, gestures and keys are all off, so the picture stays on its centre.
 */
const FIXO: google.maps.MapOptions = {
  clickableIcons: false,
  disableDefaultUI: true,
  gestureHandling: 'none',
  keyboardShortcuts: false,
};

/** A map that fills its place, or the reason why there is none. */
@Component({
  selector: 'geo-quadro-mapa',
  imports: [GoogleMap, IonButton, IonIcon, IonSpinner, MapMarker],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (problema(); as texto) {
      <div class="aviso">
        <ion-icon name="map-outline" aria-hidden="true" />
        @if (fixo()) {
          Mapa indisponível
        } @else {
          <p role="status">{{ texto }}</p>
          @if (mapas.configurado) {
            <ion-button fill="outline" (click)="carregar()">Tentar novamente</ion-button>
          }
        }
      </div>
    } @else {
      @defer (when carregou()) {
        <google-map
          height="100%"
          width="100%"
          [center]="centroGoogle()"
          [options]="fixo() ? FIXO : MOVEL"
          [zoom]="zoom()"
          (authFailure)="problema.set(RECUSADO)"
          (mapClick)="tocar($event.latLng)"
        >
          @if (marcadorGoogle(); as ponto) {
            <map-marker [clickable]="false" [position]="ponto" />
          }
        </google-map>
      } @placeholder {
        <div class="aviso"><ion-spinner aria-label="Carregando o mapa" /></div>
      } @error {
        <div class="aviso">{{ SEM_REDE }}</div>
      }
    }
  `,
  styles: `
    :host,
    google-map {
      display: block;
      height: 100%;
    }
    .aviso {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: 4px;
      height: 100%;
      padding: 8px;
      color: var(--ion-color-medium);
      background: var(--ion-color-light);
      font-size: 0.8125rem;
      text-align: center;
    }
    ion-icon {
      font-size: 1.5rem;
    }
    p {
      max-width: 320px;
      margin: 8px 0;
      font-size: 1rem;
    }
  `,
})
export class GeoQuadroMapaComponent {
  readonly centro = input.required<Localizacao>();
  readonly zoom = input(ZOOM_PONTO);
  readonly marcador = input<Localizacao | null>();
  /** A picture of the place, which cannot be moved. */
  readonly fixo = input(false, { transform: booleanAttribute });
  readonly tocou = output<Localizacao>();

  protected readonly mapas = inject(GoogleMapsService);
  protected readonly carregou = signal(false);
  /**
   * Null means no problem. It is set after a failed load and also later, when Google refuses the
   * key of a map already drawn.
   */
  protected readonly problema = signal<string | null>(null);
  /**
   * Computed, so the map gets the same object until the centre changes, and not a new one at each
   * check.
   */
  protected readonly centroGoogle = computed(() => paraGoogle(this.centro()));
  protected readonly marcadorGoogle = computed(() => {
    const marcador = this.marcador();
    return marcador && paraGoogle(marcador);
  });

  /**
   * A template reaches only members of its class, hence these copies of the constants.
   */
  protected readonly FIXO = FIXO;
  protected readonly MOVEL = MOVEL;
  protected readonly RECUSADO = RECUSADO;
  protected readonly SEM_REDE = SEM_REDE;

  constructor() {
    addIcons({ mapOutline });
    // A constructor cannot wait, so loading goes on by itself and reports through the signals.
    void this.carregar();
  }

  /**
   * Runs once at the start and again with each tap on the retry button.
   */
  protected async carregar(): Promise<void> {
    // Cleared first, so a retry after a failed load shows the spinner instead of the old message.
    this.problema.set(null);
    this.carregou.set(await this.mapas.carregar());
    // With a key but no script the text is SEM_REDE and a retry is offered; without a key it is
    // SEM_CHAVE and there is no button, since trying again could not help.
    if (!this.carregou()) this.problema.set(this.mapas.configurado ? SEM_REDE : SEM_CHAVE);
  }

  protected tocar(ponto: google.maps.LatLng | null): void {
    // Google's objects give their coordinates through methods; they are turned into plain numbers
    // here, so users of this component need no Google types.
    if (ponto) this.tocou.emit({ latitude: ponto.lat(), longitude: ponto.lng() });
  }
}

/**
 * Standing below the class does no harm: it is called only once an instance exists, when the whole
 * module has run.
 */
const paraGoogle = ({ latitude, longitude }: Localizacao): google.maps.LatLngLiteral => ({
  lat: latitude,
  lng: longitude,
});
