/*
 * Lets the user mark one point on a map and hands the choice back through the `fechar` function it
 * was given. The starting point is copied into a signal of its own, taps overwrite that copy, and
 * only the "salvar" buttons send it out. The map itself appears after a short wait, centred on the
 * given point, on the user or on a default region.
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
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { checkmarkOutline, trashOutline } from 'ionicons/icons';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import type { FecharModal } from '../../../core/dialogs/modais.service';
import type { Localizacao } from '../../../core/location/endereco.model';
import { FN_SELETOR_LOCALIZACAO } from '../../../core/tokens';
import { GeoQuadroMapaComponent, ZOOM_PONTO } from './geo-quadro-mapa.component';

/** The map is drawn in a dialog that already has its size. */
const ESPERA_ABERTURA = 100;

/** Where the map opens while nobody knows where the user is. */
const REGIAO = { latitude: -28.4906675, longitude: -53.0183656, zoom: 9 };

/** Picks a point on the map: a tap marks it. Answers "salvar" with the point, or with null when it was cleared. */
@Component({
  selector: 'geo-modal-campo-endereco',
  imports: [GeoQuadroMapaComponent, IonButton, IonIcon, NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Mapa" fixo (sair)="fechar()({ role: 'fechar' })">
      @if (vista(); as vista) {
        <geo-quadro-mapa
          [centro]="vista"
          [marcador]="escolhida()"
          [zoom]="vista.zoom"
          (tocou)="setarLocalizacao($event)"
        />
      }
      @if (escolhida(); as ponto) {
        <ng-container acao>
          <ion-button
            fill="clear"
            color="danger"
            (click)="fechar()({ role: 'salvar', data: null })"
          >
            <ion-icon slot="start" name="trash-outline" aria-hidden="true" />
            Limpar
          </ion-button>
          <ion-button (click)="fechar()({ role: 'salvar', data: ponto })">
            <ion-icon slot="start" name="checkmark-outline" aria-hidden="true" />
            Concluir
          </ion-button>
        </ng-container>
      }
    </nav-modal>
  `,
})
export class GeoModalCampoEnderecoComponent implements OnInit {
  static readonly classeModal = 'tela-cheia';

  /**
   * Read at the start only: a later change of this input does not replace what the user has
   * marked.
   */
  readonly localizacao = input<Localizacao | null>();
  readonly fechar = input.required<FecharModal<Localizacao | null>>();

  /**
   * Kept apart from the input so that leaving with "fechar" drops the change. While it is null,
   * neither button is shown.
   */
  protected readonly escolhida = signal<Localizacao | null>(null);
  /**
   * Null keeps the map out of the template until the wait is over. It is set once, so a tap moves
   * the marker and leaves the centre alone.
   */
  protected readonly vista = signal<(Localizacao & { zoom: number }) | null>(null);

  private readonly store = inject(Store);
  /**
   * Optional: where no selector is provided this is null, and the store is not asked.
   */
  private readonly seletorUsuario = inject(FN_SELETOR_LOCALIZACAO, { optional: true });
  private readonly destroyRef = inject(DestroyRef);

  constructor() {
    addIcons({ checkmarkOutline, trashOutline });
  }

  ngOnInit(): void {
    // Inputs have no values yet in the constructor, so the copy is made here.
    this.escolhida.set(this.localizacao() ?? null);
    const espera = setTimeout(() => this.vista.set(this.localizacaoAtual()), ESPERA_ABERTURA);
    // A dialog closed within the 100 ms takes its timer with it.
    this.destroyRef.onDestroy(() => clearTimeout(espera));
  }

  protected setarLocalizacao(ponto: Localizacao): void {
    this.escolhida.set(ponto);
  }

  private localizacaoAtual(): Localizacao & { zoom: number } {
    // A snapshot: the map does not follow the user when the store changes later.
    const usuario = this.seletorUsuario && this.store.selectSnapshot(this.seletorUsuario);
    const ponto = this.localizacao() ?? (usuario as Localizacao | null);
    // The zoom depends on what is known: a point, given or the user's, opens at 15, the region at
    // its own 9.
    return ponto ? { ...ponto, zoom: ZOOM_PONTO } : REGIAO;
  }
}
