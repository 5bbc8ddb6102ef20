/*
 * Lists the clients who have a birthday in the next seven days or in a chosen month. Two form
 * controls feed one stream: the filter decides which days are looked at, the rules match the
 * clients to those days, and the result is flattened to one row per client that carries its day.
 * The list then groups the rows by that day. The stream also listens to the current date, so the
 * coming days move on when the date does.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { combineLatest, map } from 'rxjs';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { FormatarDados } from '../../core/format/formatar-dados';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { HojeService } from '../../core/time/hoje.service';
import { FormUtils } from '../../core/utils/form-utils';
import { mudanca } from '../../core/utils/mudanca';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { aniversariantes, diasDoMes, proximosDias } from './aniversariantes.rules';
import { ClientesService } from '../clientes.service';
import { LinhaClienteComponent } from '../widgets/linha-cliente.component';

const PAUSA = 50;

/** Whose birthday is near, or in a month. */
@Component({
  selector: 'app-aniversariantes',
  imports: [
    AsyncPipe,
    FormCampoMarcarComponent,
    FormCampoSegmentosComponent,
    IonContent,
    IonItem,
    LinhaClienteComponent,
    NavCabecalhoComponent,
    NavLinkDirective,
    ReactiveFormsModule,
    UtilsLinhaDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho titulo="Aniversariantes" />
    <ion-content>
      @if (dados$ | async; as dados) {
        <div class="coluna">
          <form-campo-segmentos [formControl]="cFiltro" [opcoes]="opcoesFiltro" />
          @if (dados.mensal) {
            <form-campo-marcar [formControl]="cMes" [opcoes]="opcoesMeses" />
          }
          <utils-lista vazio="Nenhum aniversariante encontrado para este filtro!">
            <ion-item
              *utilsLinha="let cliente of dados.aniversariantes; chave: 'valor'; grupo: dia"
              button
              [navLink]="'/e/' + dados.e + '/clientes/' + cliente.valor"
            >
              <app-linha-cliente [cliente]="cliente" />
            </ion-item>
          </utils-lista>
        </div>
      }
    </ion-content>
  `,
})
export class AniversariantesComponent {
  private readonly clientes = inject(ClientesService);
  private readonly formatar = inject(FormatarDados);
  private readonly formUtils = inject(FormUtils);
  private readonly dias = inject(HojeService);

  protected readonly opcoesFiltro = [
    { valor: 'proximos', label: 'Próximos 7 dias' },
    { valor: 'mensal', label: 'Mensal' },
  ];
  /**
   * Values run from 0 to 11, as `diasDoMes` and JavaScript dates count months. Each label comes
   * from the first day of its month, so value 2 gives 2000-03-01, of which only the month name is
   * shown.
   */
  protected readonly opcoesMeses = Array.from({ length: 12 }, (_, valor) => ({
    valor,
    label: this.formatar.formatarData(diasDoMes(valor)[0], 'MMMM'),
  }));
  protected readonly cFiltro = new FormControl<unknown>('proximos');
  /**
   * Starts on the current month, shifted to count from 0: for '2026-12-28' the slice is '12',
   * which gives 11. It is read once, when the screen is created, and does not follow a later
   * change of date.
   */
  protected readonly cMes = new FormControl<unknown>(Number(this.dias.hoje().slice(5, 7)) - 1);

  /**
   * Used twice below: to show or hide the choice of month, and to pick the days that are searched.
   */
  private readonly mensal$ = mudanca<string>(this.cFiltro, true, true).pipe(
    map((filtro) => filtro === 'mensal'),
  );

  /**
   * Nothing is listed until the clients, the filter, the month and the date have each given a
   * value. A day with two clients becomes two rows with the same `dia`, and the order of the days
   * is kept, which the grouping relies on. An empty choice of month yields no days and so an empty
   * list.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj(
    {
      mensal: this.mensal$,
      aniversariantes: combineLatest([
        this.clientes.obterOpcoesCliente(),
        this.mensal$,
        mudanca<number | null>(this.cMes, true, true),
        this.dias.hoje$,
      ]).pipe(
        map(([clientes, mensal, mes, hoje]) =>
          aniversariantes(clientes, mensal ? diasDoMes(mes) : proximosDias(hoje)).flatMap(
            ({ dia, clientes }) => clientes.map((cliente) => ({ ...cliente, dia })),
          ),
        ),
      ),
      e: this.clientes.estabelecimento$,
    },
    true,
    PAUSA,
  );

  /**
   * An arrow function, because the template hands it to the list as a value and it must keep its
   * `this`. It leaves out the year, since the days of a whole month carry 2000 and not the current
   * year.
   */
  protected readonly dia = ({ dia }: { dia: string }) =>
    this.formatar.formatarData(dia, 'dd / MMMM');
}
