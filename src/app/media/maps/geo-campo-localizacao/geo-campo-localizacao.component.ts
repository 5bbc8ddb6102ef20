import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { locateOutline, mapOutline } from 'ionicons/icons';
import type { Localizacao } from '../../../core/location/endereco.model';
import { diffObjetos } from '../../../core/utils/diff-objetos';
import { CampoComMapa } from '../campo-com-mapa';
import { GeoMapaComponent } from '../geo-mapa/geo-mapa.component';
import { Geolocalizacao } from '../geolocalizacao.service';

const DURACAO_AVISO = 3_000;

/** A point on the map: where the device is, or picked by hand. */
@Component({
  selector: 'geo-campo-localizacao',
  imports: [GeoMapaComponent, IonButton, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (ponto(); as ponto) {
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
      <p class="falta">O mapa não está configurado neste aplicativo.</p>
    }
  `,
  styleUrl: '../campo-com-mapa.css',
})
export class GeoCampoLocalizacaoComponent extends CampoComMapa<Localizacao> {
  private readonly geo = inject(Geolocalizacao);
  protected readonly buscando = signal(false);

  constructor() {
    super();
    addIcons({ locateOutline, mapOutline });
  }

  protected override converter(escrito: unknown): Localizacao | null {
    const valor = super.converter(escrito);
    this.ponto.set(valor);
    return valor;
  }

  protected override salvarAlteracoes(): void {
    if (diffObjetos(this.ponto(), this.valor())) this.mudar(this.ponto());
  }

  protected async marcarLocalizacaoAtual(): Promise<void> {
    this.buscando.set(true);
    // A browser that was never asked would only ever answer "no".
    await this.geo.solicitarPermissaoLocalizacao();
    const ponto = await this.geo.obterLocalizacaoDispositivo();
    this.buscando.set(false);
    if (ponto) {
      this.marcar(ponto);
      return;
    }
    const permitida = await this.geo.permissaoConcedida();
    await this.modais.mostrarToast({
      header: permitida ? undefined : 'Sem permissão de localização',
      message: 'Não foi possivel obter a sua localização atual!',
      duration: DURACAO_AVISO,
    });
  }
}
