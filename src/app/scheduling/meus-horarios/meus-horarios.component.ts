import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import {
  BehaviorSubject,
  combineLatest,
  concat,
  distinctUntilChanged,
  map,
  of,
  startWith,
  switchMap,
  type Observable,
} from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { ProntuariosService } from '../../clients/prontuarios.service';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { ListFrameComponent } from '../../core/display/list-frame/list-frame.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsObjToArrayPipe } from '../../core/display/utils-obj-to-array.pipe';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { AgendasService } from '../../core/establishment/agendas.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { PageHeaderComponent } from '../../core/navigation/page-header/page-header.component';
import { FormUtils } from '../../core/utils/form-utils';
import type { Opcao } from '../../core/utils/opcao.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { AgendamentosService } from '../agendamentos.service';
import { ExibirTextoLinksComponent } from '../widgets/exibir-texto-links/exibir-texto-links.component';
import { ImagemComponent } from '../widgets/imagem/imagem.component';
import { InfoAgendamentosComponent } from '../widgets/info-agendamentos.component';
import { CartaoHorarioComponent } from './cartao-horario.component';

interface Lista<T> {
  /** Null while they are on their way. */
  itens: T[] | null;
  falhou?: boolean;
}

const SEGMENTOS = [
  { valor: 'horarios', label: 'Próximos Horários' },
  { valor: 'historico', label: 'Histórico Horários' },
  { valor: 'prontuarios', label: 'Prontuários / Evoluções' },
  { valor: 'avaliacoes', label: 'Avaliações' },
];

const PAUSA = 50;

/** A customer's bookings with one establishment, and what was written down at them. */
@Component({
  selector: 'app-meus-horarios',
  imports: [
    AsyncPipe,
    CartaoHorarioComponent,
    ExibirTextoLinksComponent,
    FormCampoSegmentosComponent,
    ImagemComponent,
    InfoAgendamentosComponent,
    IonButton,
    IonContent,
    IonToolbar,
    ListFrameComponent,
    NavLinkDirective,
    PageHeaderComponent,
    ReactiveFormsModule,
    UtilsFormatarDataPipe,
    UtilsObjToArrayPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './meus-horarios.component.html',
  styleUrl: './meus-horarios.component.css',
})
export class MeusHorariosComponent {
  private readonly agendamentos = inject(AgendamentosService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly clientes = inject(ClientesService);
  private readonly permissoes = inject(PermissoesService);
  private readonly prontuarios = inject(ProntuariosService);

  protected readonly segmento = new FormControl<Opcao | string>('horarios');

  private readonly tentativas$ = new BehaviorSubject<void>(undefined);
  private readonly estabelecimento$ = this.permissoes.estabelecimento$;
  private readonly usuario$ = this.permissoes.obterUsuarioLogin().pipe(
    map((perfil) => perfil?.id ?? null),
    distinctUntilChanged(),
  );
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
  private readonly segmento$ = this.segmento.valueChanges.pipe(
    startWith(this.segmento.value),
    map((escolhido) => SEGMENTOS.find(({ valor }) => valor === converterOptionValor(escolhido))),
    distinctUntilChanged(),
  );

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

  // Each is read while it is shown.
  protected readonly horarios$ = this.segmento$.pipe(
    switchMap((segmento) =>
      this.listar((_, estabelecimento) =>
        this.agendamentos.obterMeusHorarios(segmento?.valor === 'historico', estabelecimento),
      ),
    ),
  );
  protected readonly prontuarios$ = this.listar((usuario) =>
    this.prontuarios.obterProntuariosCliente(usuario),
  );
  protected readonly avaliacoes$ = this.listar((usuario) =>
    this.clientes.obterAvaliacoesCliente(usuario),
  );

  /** The listeners connect again by themselves, but after a while only now and then. */
  protected async tentarNovamente(): Promise<void> {
    await this.bancoDados.desconectar(true);
    await this.bancoDados.desconectar(false);
    this.tentativas$.next();
  }

  private listar<T>(
    ler: (usuario: string | null, estabelecimento: string | null) => Observable<T[] | null>,
  ): Observable<Lista<T>> {
    return combineLatest([this.usuario$, this.estabelecimento$, this.tentativas$]).pipe(
      switchMap(([usuario, estabelecimento]) =>
        ler(usuario, estabelecimento).pipe(
          switchMap((itens) =>
            itens?.length === 0 ? this.conferirVazia(estabelecimento) : of({ itens }),
          ),
        ),
      ),
      startWith({ itens: null }),
    );
  }

  /** Without a connection every list that the device doesn't know looks empty: the server has to answer. */
  private conferirVazia(estabelecimento: string | null): Observable<Lista<never>> {
    return concat(
      of({ itens: null }),
      this.bancoDados.obterDocServer(`/estabelecimentos/${estabelecimento}`).then(
        () => ({ itens: [] }),
        () => ({ itens: null, falhou: true }),
      ),
    );
  }
}
