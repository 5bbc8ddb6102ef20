/**
 * Imitates the map and marker classes that the app takes from window.google.maps. Both work on a
 * flat scale of degrees per pixel around the map's centre: a tap turns pixels into degrees, and a
 * marker turns degrees back into pixels, so a pin set where one tapped lands there. The install
 * function must run before any code reads the global.
 */
type Ouvinte = (evento?: unknown) => void;
type Ponto = { lat: number; lng: number };
interface Vista {
  center?: Ponto;
  zoom?: number;
}

/** Degrees per pixel at the smallest zoom. */
const GRAUS = 1.4;

/** Draws a sheet of squared paper, and says where it was tapped. */
class Mapa {
  constructor(
    readonly elemento: HTMLElement,
    readonly vista: Vista,
  ) {
    elemento.style.background =
      'repeating-linear-gradient(#0002 0 1px, #0000 1px 24px), repeating-linear-gradient(90deg, #0002 0 1px, #0000 1px 24px), #e6efe2';
    // Makes this element the reference for the absolutely positioned pins.
    elemento.style.position = 'relative';
  }

  /**
   * Each zoom step halves it: 1.4 at zoom 0, 0.7 at 1, 0.35 at 2.
   */
  get graus(): number {
    return GRAUS / 2 ** (this.vista.zoom ?? 0);
  }

  setCenter(center: Ponto): void {
    this.vista.center = center;
  }

  setZoom(zoom: number): void {
    this.vista.zoom = zoom;
  }

  setOptions(): void {
    // The paper has none.
  }

  addListener(nome: string, ouvinte: Ouvinte) {
    const ouvir = ({ clientX, clientY }: MouseEvent) => {
      const { left, top, width, height } = this.elemento.getBoundingClientRect();
      // Screen y grows downwards and latitude upwards, hence the minus. At zoom 0, a tap 10 px
      // above and 20 px right of the centre adds 14 to the latitude and 28 to the longitude.
      const lat = this.vista.center!.lat - (clientY - top - height / 2) * this.graus;
      const lng = this.vista.center!.lng + (clientX - left - width / 2) * this.graus;
      // The coordinates are methods here, as on Google's LatLng, unlike the plain numbers of
      // Ponto.
      ouvinte({ latLng: { lat: () => lat, lng: () => lng } });
    };
    if (nome === 'click') this.elemento.addEventListener('click', ouvir);
    return { remove: () => this.elemento.removeEventListener('click', ouvir) };
  }
}

class Marcador {
  private readonly pino = Object.assign(document.createElement('span'), { className: 'marcador' });
  private mapa: Mapa | null = null;

  constructor(private readonly opcoes: { position: Ponto }) {
    this.pino.style.cssText =
      'position: absolute; width: 16px; height: 16px; margin: -8px; border-radius: 50%; background: #c22f2f';
  }

  setMap(mapa: Mapa | null): void {
    this.mapa = mapa;
    if (mapa) mapa.elemento.append(this.pino);
    else this.pino.remove();
    // Needs the map stored above, since setPosition only records the point while there is none.
    this.setPosition(this.opcoes.position);
  }

  setPosition(position: Ponto): void {
    this.opcoes.position = position;
    if (!this.mapa) return;
    const { center } = this.mapa.vista;
    this.pino.title = `${position.lat}, ${position.lng}`;
    this.pino.style.left = `calc(50% + ${(position.lng - center!.lng) / this.mapa.graus}px)`;
    this.pino.style.top = `calc(50% + ${(center!.lat - position.lat) / this.mapa.graus}px)`;
  }

  setClickable(): void {
    // Taps go to the map.
  }

  addListener() {
    return { remove: () => undefined };
  }
}

/** Stands in for Google's script: no network, no key. */
export function instalarGoogleMaps(): void {
  Object.assign(window, { google: { maps: { Map: Mapa, Marker: Marcador } } });
}
