/*
 * Joins the current version record with a ticking timer and derives from them what the template
 * shows. A tick recalculates the distance to the expected return, so that text moves on even when
 * the record does not change. Once the record carries no maintenance, the same stream dispatches
 * the navigation home.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { Store } from '@ngxs/store';
import { combineLatest, map, tap, timer } from 'rxjs';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { FormatarDados } from '../../core/format/formatar-dados';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavegarParaTelaInicial } from '../../core/navigation/navegacao.actions';
import { VersaoAppService } from '../../core/version/versao-app.service';

/**
 * In milliseconds, so the text in brackets is at most about ten seconds behind.
 */
const INTERVALO = 10_000;

/** Stands in for the app while the platform is in maintenance, and leads home by itself afterwards. */
@Component({
  selector: 'app-manutencao',
  imports: [IonContent, NavCabecalhoComponent, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho titulo="Em Manutenção" [menu]="false" semAcoesDoApp />
    <ion-content>
      <div class="aviso" role="status">
        <h2>{{ manutencao()?.mensagem }}</h2>
        <p>
          <strong>Previsão Retorno: </strong>
          {{ manutencao()?.previsaoRetorno | utilsFormatarData: "dd / MMM 'as' HH:mm" }}
          @if (manutencao()?.retorno; as retorno) {
            ({{ retorno }})
          }
        </p>
      </div>
    </ion-content>
  `,
  styles: `
    .aviso {
      display: flex;
      flex-direction: column;
      justify-content: center;
      max-width: 480px;
      min-height: 100%;
      margin: 0 auto;
      padding: 24px;
      text-align: center;
    }
    h2 {
      margin: 0 0 var(--espaco);
      font-size: 1.375rem;
      font-weight: 600;
      white-space: pre-line;
    }
    p {
      margin: 0;
      color: var(--ion-color-medium);
    }
  `,
})
export class ManutencaoComponent {
  private readonly store = inject(Store);
  private readonly formatar = inject(FormatarDados);

  /**
   * combineLatest waits for both sources; the timer's first tick comes at once, so the version
   * record decides when the first value appears. Until then the signal is undefined, hence the
   * `?.` in the template. toSignal unsubscribes when the component is destroyed, which also stops
   * the timer.
   */
  protected readonly manutencao = toSignal(
    combineLatest([inject(VersaoAppService).obterVersaoAtual(), timer(0, INTERVALO)]).pipe(
      map(([versao]) => versao?.manutencao),
      tap((manutencao) => {
        // Runs on each emission, ticks included, so the navigation is dispatched again every ten
        // seconds for as long as this screen exists. A missing version record counts as no
        // maintenance too.
        if (!manutencao) this.store.dispatch(new NavegarParaTelaInicial());
      }),
      map(
        (manutencao) =>
          manutencao && {
            ...manutencao,
            retorno: manutencao.previsaoRetorno
              ? this.formatar.formatarDistanciaData(manutencao.previsaoRetorno)
              : 'Em alguns instantes...',
          },
      ),
    ),
  );
}
