/*
 * Shows the signed-in customer one of four lists for the current establishment, chosen by a
 * segment control. The control's value is resolved to an entry of SEGMENTOS, and dados$ gathers
 * that entry with the establishment, the permitted segments and whether a login is needed. The
 * lists are separate streams built by listar, which read again whenever the customer or the
 * establishment changes. Receiving the upcoming bookings also closes an open booking request that
 * is found among them.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import {
  combineLatest,
  distinctUntilChanged,
  map,
  startWith,
  switchMap,
  tap,
  type Observable,
} from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { ProntuariosService } from '../../clients/prontuarios.service';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { AgendasService } from '../../core/establishment/agendas.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { FormUtils } from '../../core/utils/form-utils';
import type { Opcao } from '../../core/utils/opcao.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { MeusHorariosService } from '../meus-horarios.service';
import { PedidosAbertos } from '../pedidos-abertos';
import { LinhaAvaliacaoComponent } from './linha-avaliacao.component';
import { LinhaHorarioComponent } from './linha-horario.component';
import { LinhaProntuarioComponent } from './linha-prontuario.component';

/**
 * Each valor is also a key of listas, so a new segment needs a list under the same name. The text
 * in vazio is for a list without entries.
 */
const SEGMENTOS = [
  {
    valor: 'horarios',
    label: 'Próximos Horários',
    vazio: 'Nenhuma horário agendado até para hoje e próximos dias!',
  },
  {
    valor: 'historico',
    label: 'Histórico Horários',
    vazio: 'Nenhum horário agendado até o momento!',
  },
  {
    valor: 'prontuarios',
    label: 'Prontuários / Evoluções',
    vazio: 'Nenhum prontuário / evolução cadastrada até o momento!',
  },
  {
    valor: 'avaliacoes',
    label: 'Avaliações',
    vazio: 'Nenhuma avaliação cadastrada até o momento!',
  },
];

const PAUSA = 50;

/** A customer's bookings with one establishment, and what was written down at them. */
@Component({
  selector: 'app-meus-horarios',
  imports: [
    AsyncPipe,
    ConteudoAccordionComponent,
    FormCampoSegmentosComponent,
    IonButton,
    IonContent,
    IonToolbar,
    LinhaAvaliacaoComponent,
    LinhaHorarioComponent,
    LinhaProntuarioComponent,
    NavCabecalhoComponent,
    NavLinkDirective,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './meus-horarios.component.html',
  styleUrl: './meus-horarios.component.css',
})
export class MeusHorariosComponent {
  private readonly meusHorarios = inject(MeusHorariosService);
  private readonly clientes = inject(ClientesService);
  /**
   * Needed by the upcoming list only: once a requested booking is seen there, its request is
   * closed and the next one gets a fresh id.
   */
  private readonly pedidos = inject(PedidosAbertos);
  private readonly permissoes = inject(PermissoesService);
  private readonly prontuarios = inject(ProntuariosService);

  /**
   * The control may hold a whole option or just its value, so read it through
   * converterOptionValor.
   */
  protected readonly segmento = new FormControl<Opcao | string>('horarios');

  /**
   * These two must stay above listas: field initialisers run in order, and listar reads both as
   * soon as it is called.
   */
  private readonly estabelecimento$ = this.permissoes.estabelecimento$;
  private readonly usuario$ = this.permissoes.idUsuario$;
  /**
   * Nothing is emitted until both permissions are known. Upcoming bookings and history always
   * remain; with records allowed and assessments not, three segments are left.
   */
  private readonly segmentos$ = combineLatest([
    this.permissoes.funcionalidadeHabilitada(Funcionalidades.mostrarProntuariosCliente),
    this.permissoes.funcionalidadeHabilitada(Funcionalidades.mostrarAvaliacoesCliente),
  ]).pipe(
    map(([prontuarios, avaliacoes]) =>
      SEGMENTOS.filter(
        ({ valor }) =>
          (valor !== 'prontuarios' || prontuarios) && (valor !== 'avaliacoes' || avaliacoes),
      ),
    ),
  );
  /**
   * valueChanges is silent about the initial value, so startWith supplies it. The lookup returns
   * the same object from SEGMENTOS for the same value, which lets distinctUntilChanged compare by
   * reference; an unknown value gives undefined.
   */
  private readonly segmento$ = this.segmento.valueChanges.pipe(
    startWith(this.segmento.value),
    map((escolhido) => SEGMENTOS.find(({ valor }) => valor === converterOptionValor(escolhido))),
    distinctUntilChanged(),
  );

  /**
   * solicitarLogin is true while there is no user id.
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      estabelecimento: this.estabelecimento$,
      e: inject(AgendasService).objEstabelecimento$,
      segmentos: this.segmentos$,
      segmento: this.segmento$,
      solicitarLogin: this.usuario$.pipe(map((usuario) => !usuario)),
    },
    true,
    PAUSA,
  );

  /** Each is read while it is shown. */
  protected readonly listas: Record<string, Observable<unknown[] | null>> = {
    horarios: this.listar((usuario, e) =>
      this.meusHorarios
        .obterMeusHorarios(false, e)
        .pipe(tap((vistos) => this.pedidos.encerrarVisto(e, usuario, vistos))),
    ),
    historico: this.listar((_, e) => this.meusHorarios.obterMeusHorarios(true, e)),
    prontuarios: this.listar((usuario) => this.prontuarios.obterProntuariosCliente(usuario)),
    avaliacoes: this.listar((usuario) => this.clientes.obterAvaliacoesCliente(usuario)),
  };

  /**
   * Wraps a reader so that it follows the signed-in customer and the establishment. Either may be
   * null and is passed on as such, so the reader has to cope: obterMeusHorarios answers an empty
   * list without an establishment, and null without a customer.
   */
  private listar<T>(
    ler: (usuario: string | null, estabelecimento: string | null) => Observable<T[] | null>,
  ): Observable<T[] | null> {
    // switchMap drops the previous query on a change, so a late result for the former customer or
    // establishment cannot replace the current list.
    return combineLatest([this.usuario$, this.estabelecimento$]).pipe(
      switchMap(([usuario, estabelecimento]) => ler(usuario, estabelecimento)),
    );
  }
}
