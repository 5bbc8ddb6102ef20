/*
 * Edits one point, which comes from the device, the map dialog or, without a maps key, a typed
 * text. All three ways end in the marcar of the base class, which sets the point and plans the
 * report; salvarAlteracoes then passes it on if it is new. The text in coordenadas stands beside
 * the point: it is written from it, except during typing, when it stays as the user left it.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { addIcons } from 'ionicons';
import { locateOutline, mapOutline } from 'ionicons/icons';
import type { Localizacao } from '../../../core/location/endereco.model';
import { diffObjetos } from '../../../core/utils/diff-objetos';
import { CampoComMapa } from '../campo-com-mapa';
import { escreverCoordenadas, lerCoordenadas } from '../coordenadas.rules';
import { GeoMapaComponent } from '../geo-mapa/geo-mapa.component';
import { Geolocalizacao } from '../geolocalizacao.service';

const DURACAO_AVISO = 3_000;

/** A point on the map: where the device is, or picked by hand. Without a map it can be typed. */
@Component({
  selector: 'geo-campo-localizacao',
  imports: [GeoMapaComponent, IonButton, IonIcon, IonInput],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (!semMapas && ponto(); as ponto) {
      <geo-mapa [localizacao]="ponto" [clickFn]="abrirModalMapa" />
    }
    <div class="botoes">
      <ion-button
        fill="outline"
        [disabled]="desabilitado() || buscando()"
        (click)="marcarLocalizacaoAtual()"
      >
        <ion-icon slot="start" name="locate-outline" aria-hidden="true" />
        Minha Localização
      </ion-button>
      <ion-button fill="outline" [disabled]="desabilitado() || semMapas" (click)="abrirModalMapa()">
        <ion-icon slot="start" name="map-outline" aria-hidden="true" />
        Marcar no Mapa
      </ion-button>
    </div>
    @if (semMapas) {
      <ion-input
        aria-label="Latitude e longitude"
        placeholder="-29.3788, -50.8739"
        [disabled]="desabilitado()"
        [value]="coordenadas()"
        (ionInput)="digitarCoordenadas($event.detail.value ?? '')"
      />
      <p class="falta">
        @if (avisoDigitado(); as aviso) {
          {{ aviso }}
        } @else {
          O mapa não está configurado neste aplicativo: digite a latitude e a longitude.
        }
      </p>
    }
  `,
  styleUrl: '../campo-com-mapa.css',
})
export class GeoCampoLocalizacaoComponent extends CampoComMapa<Localizacao> {
  private readonly geo = inject(Geolocalizacao);
  protected readonly buscando = signal(false);
  /** As typed, where there is no map. */
  protected readonly coordenadas = signal('');

  constructor() {
    super();
    addIcons({ locateOutline, mapOutline });
  }

  /**
   * Blank text is no mistake. Something like "-29.3788" alone gives the warning, as it has no
   * longitude.
   */
  override avisoDigitado(): string | null {
    const incompletas = this.coordenadas().trim() && !lerCoordenadas(this.coordenadas());
    return incompletas ? 'Informe a latitude e a longitude, como -29.3788, -50.8739!' : null;
  }

  protected override converter(escrito: unknown): Localizacao | null {
    const valor = super.converter(escrito);
    this.ponto.set(valor);
    this.coordenadas.set(escreverCoordenadas(valor));
    return valor;
  }

  /**
   * The map dialog, opened by the base class, answers through this method too, so the text follows
   * each point that was not typed.
   */
  protected override marcar(ponto: Localizacao | null): void {
    super.marcar(ponto);
    this.coordenadas.set(escreverCoordenadas(ponto));
  }

  protected digitarCoordenadas(texto: string): void {
    // Calls the base method, because the one above would write the text anew at each key: "-29"
    // gives no point yet and would be erased, and "-29.50, -50" would become "-29.5, -50".
    super.marcar(lerCoordenadas(texto));
    this.coordenadas.set(texto);
  }

  protected override salvarAlteracoes(): void {
    // An unreadable text has set the point to null, so the form loses its old position and does
    // not keep a stale one.
    if (diffObjetos(this.ponto(), this.valor())) this.mudar(this.ponto());
  }

  protected async marcarLocalizacaoAtual(): Promise<void> {
    // Disables the button, so that a second tap cannot start another search meanwhile.
    this.buscando.set(true);
    // A browser that was never asked would only ever answer "no".
    await this.geo.solicitarPermissaoLocalizacao();
    const ponto = await this.geo.obterLocalizacaoDispositivo();
    this.buscando.set(false);
    // Without a position the field keeps the point that it had, and only the toast below appears.
    if (ponto) {
      this.marcar(ponto);
      return;
    }
    // Read after the failure, to tell a refusal from a device that could not find its position:
    // only the refusal gets a header.
    const permitida = await this.geo.permissaoConcedida();
    await this.modais.mostrarToast({
      header: permitida ? undefined : 'Sem permissão de localização',
      message: 'Não foi possivel obter a sua localização atual!',
      duration: DURACAO_AVISO,
    });
  }
}
