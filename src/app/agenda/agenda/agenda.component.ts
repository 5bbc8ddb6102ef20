/*
 * The page of the staff's agenda, which holds hardly any logic of its own. DadosAgenda owns the
 * form and turns it into the one stream that the page shows, and a retry goes back to it as a
 * signal. The methods that open a dialog take the filter in force, and do not wait for the dialog
 * to close.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { ClientesService } from '../../clients/clientes.service';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { FormCampoAutocompleteComponent } from '../../forms/form-campo-autocomplete/form-campo-autocomplete.component';
import { FormCampoCalendarioComponent } from '../../forms/form-campo-calendario/form-campo-calendario.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { VencimentoBoletoComponent } from '../../platform/widgets/vencimento-boleto.component';
import { AgendaTotalizadorDiarioComponent } from '../../reports/widgets/agenda-totalizador-diario.component';
import type { ExcecaoAgenda } from '../../scheduling/agendamento.model';
import type { HorarioAgenda } from '../../scheduling/horario.model';
import { continua } from '../../scheduling/registros-agenda.rules';
import { abrirAgendamento, abrirExcecao, prepararDialogos } from '../modals';
import { RegistroAgendamentoComponent } from '../widgets/registro-agendamento/registro-agendamento.component';
import { RegistroEntradaSaidaComponent } from '../widgets/registro-entrada-saida/registro-entrada-saida.component';
import { DadosAgenda } from './dados-agenda';
import { LinhaPeriodoComponent } from './linha-periodo.component';
import { tiposFiltro, type Filtro } from './filtro-agenda.rules';

/** The staff's day, and lists of bookings across the days. */
@Component({
  selector: 'app-agenda',
  imports: [
    AgendaTotalizadorDiarioComponent,
    AsyncPipe,
    FormCampoAutocompleteComponent,
    FormCampoCalendarioComponent,
    FormCampoMarcarComponent,
    FormCampoSegmentosComponent,
    IonButton,
    IonContent,
    LinhaPeriodoComponent,
    NavCabecalhoComponent,
    NavLinkDirective,
    ReactiveFormsModule,
    RegistroAgendamentoComponent,
    RegistroEntradaSaidaComponent,
    UtilsLinhaDirective,
    UtilsListaComponent,
    VencimentoBoletoComponent,
  ],
  providers: [DadosAgenda],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './agenda.component.html',
  styleUrl: './agenda.component.css',
})
export class AgendaComponent {
  private readonly modais = inject(ModaisService);
  /**
   * Provided by this component, so each opened page has its own form and streams, and they end
   * with the page.
   */
  private readonly dados = inject(DadosAgenda);

  /**
   * The very form that DadosAgenda listens to: a change of its fields alters the filter, and with
   * it dados$.
   */
  protected readonly formulario = this.dados.formulario;
  protected readonly dados$ = this.dados.dados$;
  protected readonly tiposFiltro = tiposFiltro;
  /**
   * A template reaches only the members of its component, so the imported function is handed on as
   * a field.
   */
  protected readonly continua = continua;
  protected readonly buscarClientes = inject(ClientesService).buscaClientes();

  constructor() {
    // A constructor cannot await, so the page goes on while the dialogs are being prepared.
    void prepararDialogos(this.modais);
  }

  protected tentarNovamente(): void {
    // The value means nothing; its arrival makes the list be read again with the same filter, and
    // the form stays as it is.
    this.dados.tentarNovamente$.next(null);
  }

  /** @param livre without one, the time is still to be chosen */
  protected agendar({ estabelecimento, agenda, data }: Filtro, livre?: HorarioAgenda): void {
    // The filter must already have an establishment and a day, as the assertions check nothing at
    // run time. An agenda that is not a string, such as true, names no single one, so the dialog
    // begins with none chosen.
    void abrirAgendamento(this.modais, {
      estabelecimento: estabelecimento!,
      data: data!,
      inicio: livre?.horario,
      agendas: typeof agenda === 'string' ? [agenda] : [],
    });
  }

  /** Opens more hours; blocks the free one that is given; or changes what was opened or blocked. */
  protected ajustarExcecoes(
    { estabelecimento, agenda, data }: Filtro,
    { excecao, horario }: { excecao?: ExcecaoAgenda; horario?: HorarioAgenda } = {},
  ): void {
    // An exception belongs to a single agenda, so nothing opens while the filter does not name
    // one.
    if (typeof agenda !== 'string') return;
    // An exception that is given keeps its own disponivel, even when that is false. Without one, a
    // given free time leads to false, which blocks it, and no time leads to true, which opens more
    // hours.
    void abrirExcecao(this.modais, {
      e: estabelecimento!,
      agenda,
      data: data!,
      excecao,
      horario,
      disponivel: excecao?.disponivel ?? !horario,
    });
  }
}
