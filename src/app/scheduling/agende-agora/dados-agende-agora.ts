/*
 * Joins the sources of the booking screen into one stream and keeps one form in step with them.
 * Establishment and user feed the offer of cities, agendas and services; the chosen services and
 * the offered agendas lead to the days, and services and day lead to the times. visao$ combines
 * the results, and dados$ holds them back until the upper part of the screen can be drawn at once.
 * The fields build on one another from top to bottom, so a stream has to be declared after those
 * it is made from.
 */
import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import {
  combineLatest,
  debounceTime,
  defaultIfEmpty,
  distinctUntilChanged,
  filter,
  map,
  of,
  startWith,
  Subject,
  switchMap,
  tap,
  timer,
  type Observable,
  type ObservedValueOf,
} from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { PetshopService } from '../../clients/petshop.service';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { AgendasService } from '../../core/establishment/agendas.service';
import { motivoFechado } from '../../core/establishment/estabelecimento.rules';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { compartilhar, distintos } from '../../core/utils/fluxos';
import { FormUtils } from '../../core/utils/form-utils';
import type { OpcaoPacote } from '../../finance/lancamento.model';
import { pacotesParaAgendar } from '../../finance/pacotes.rules';
import { PacotesService } from '../../finance/pacotes.service';
import type { DiaAgenda } from '../horario.model';
import { HorariosAgendasService } from '../horarios-agendas.service';
import { MeusHorariosService } from '../meus-horarios.service';
import { criarCampoTermos } from '../widgets/termos-servicos.component';
import { acompanhar, adicionarCampoMeusPets, criarFormulario } from './formulario-solicitacao';
import { HorariosDisponiveis } from './horarios-disponiveis';
import { observarInformativos } from './observar-informativos';
import { OfertaServicos } from './oferta-servicos';
import type { SolicitacaoAgendamento } from './solicitacao-agendamento.model';
import { buscaDias, type BuscaDias, diasDisponiveis, infoEtapas } from './solicitacao.rules';
import { observarValores } from './observar-valores';

/**
 * One choice can change the services and the agendas shortly after each other; the days are looked
 * up once, after 50 ms of quiet.
 */
const PAUSA_DIAS = 50;
const PAUSA_VISAO = 50;
/**
 * After three seconds the view is let through even if estaCompleta still says no.
 */
const ESPERA_VISAO = 3_000;

export type VisaoAgendeAgora = ObservedValueOf<DadosAgendeAgora['dados$']>;

/** Whether everything above the calendar has arrived. */
const estaCompleta = (visao: {
  /**
   * A missing establishment does not wait for this check: fechado has a text then, and dados$ lets
   * such a view pass.
   */
  estabelecimento: unknown;
  /**
   * Where a city has to be chosen first there are no services yet, so a list with at least one
   * city is enough. An empty list is not, and the services are waited for.
   */
  cidades: unknown[] | null;
  /**
   * Null means still waiting. An empty list counts as arrived, and that is what obterPacotes gives
   * when the feature is off.
   */
  pacotes: unknown;
  /**
   * Undefined counts as arrived: obterPets turns null into it, so that a place without the pet
   * feature does not look like one that is still loading.
   */
  pets: unknown;
  servicos: unknown;
}) =>
  !!visao.estabelecimento &&
  visao.pacotes !== null &&
  visao.pets !== null &&
  !!(visao.servicos || visao.cidades?.length);

/**
 * The booking form and everything that it offers. What follows from a choice (agendas, price, points, end) is written
 * into the form on the way, as long as the screen follows `dados$`.
 */
@Injectable()
export class DadosAgendeAgora {
  private readonly permissoes = inject(PermissoesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly agendas = inject(AgendasService);
  private readonly horariosAgendas = inject(HorariosAgendasService);
  private readonly meusHorarios = inject(MeusHorariosService);
  private readonly clientes = inject(ClientesService);

  /**
   * Shared by reference with the offer, the times and the observers below, which read choices from
   * it and write results back.
   */
  readonly formulario = criarFormulario();
  /** Whether the customer wants to spend the cashback. */
  readonly usarCashback = new FormControl(false, { nonNullable: true });
  /** Emits when the server has refused the booking: the cashback may have been spent elsewhere, or be allowed no more. */
  readonly recusado$ = new Subject<void>();

  private readonly campos = this.formulario.controls;

  private readonly estabelecimento$ = this.agendas.objEstabelecimento$.pipe(
    tap((estabelecimento) => {
      // Null leaves the form as it was; visao$ reports the missing establishment through fechado.
      if (!estabelecimento) return;
      // Only an explicit false hides the agendas; a missing setting counts as true. OfertaServicos
      // tests for the same false.
      const mostrarAgendas = estabelecimento.mostrarAgendas !== false;
      this.formulario.patchValue({ estabelecimento: estabelecimento.id, mostrarAgendas });
    }),
    compartilhar(),
  );
  /**
   * A new establishment object with the same id does not restart what hangs on the id alone, such
   * as the terms.
   */
  private readonly idEstabelecimento$ = this.estabelecimento$.pipe(
    map((estabelecimento) => estabelecimento?.id),
    distinctUntilChanged(),
  );
  private readonly logado$ = this.permissoes.idUsuario$.pipe(map((id) => !!id));
  /**
   * Permissions may change while the user stays the same, and the client is not looked up again
   * then. For another user, switchMap drops the lookup that is still under way.
   */
  private readonly cliente$ = this.permissoes.permissoes$.pipe(
    map((permissoes) => permissoes?.usuario),
    distinctUntilChanged(),
    switchMap((usuario) => this.clientes.obterCliente(usuario)),
    compartilhar(),
  );
  /**
   * Without an establishment the answer is false at once, with no question to the clients service.
   */
  private readonly podeAgendar$ = this.estabelecimento$.pipe(
    switchMap((estabelecimento) =>
      estabelecimento ? this.clientes.clientePodeAgendar(estabelecimento) : of(false),
    ),
    distinctUntilChanged(),
    compartilhar(),
  );

  /**
   * OfertaServicos calls inject, so it has to be created while the fields are initialised, and
   * before dias$, which takes its agendas$.
   */
  private readonly oferta = new OfertaServicos(this.formulario, this.idEstabelecimento$);

  // Day and time

  private readonly dias$ = combineLatest([
    this.idEstabelecimento$,
    this.oferta.agendas$,
    acompanhar(this.campos.servicos),
  ]).pipe(
    debounceTime(PAUSA_DIAS),
    map(([estabelecimento, oferecidas, servicos]) => ({
      estabelecimento,
      busca: buscaDias(servicos, oferecidas),
    })),
    distintos(),
    switchMap(({ estabelecimento, busca }) => this.obterDiasDisponiveis(estabelecimento, busca)),
    distintos(),
  );
  private readonly horarios = new HorariosDisponiveis(this.formulario, {
    logado$: this.logado$,
    estabelecimento$: this.estabelecimento$,
    podeAgendar$: this.podeAgendar$,
  });
  /**
   * Number of the latest search, read-only for the outside. A list of times with another number
   * belongs to an earlier choice.
   */
  readonly busca = this.horarios.busca.asReadonly();

  private readonly termos$ = combineLatest([
    this.permissoes.funcionalidadeHabilitada(Funcionalidades.termosServicos),
    this.idEstabelecimento$,
  ]).pipe(
    switchMap(([habilitada, id]) =>
      this.estabelecimentos.obterTermosServicos(habilitada ? id : null),
    ),
    criarCampoTermos(this.formulario),
  );

  /**
   * Several of these sources also write into the form, and they do so only while subscribed to.
   * Removing a key that the screen doesn't show, such as valorPago, would therefore leave its
   * field unwritten. getRawValue is used for escolhas because it includes disabled fields. Each
   * refusal subscribes to cliente$ anew, and the client that comes out makes observarValores ask
   * for the cashback balance again; startWith does the same for the first time.
   */
  private readonly visao$ = inject(FormUtils).combineLatestObj(
    {
      escolhas: acompanhar(this.formulario).pipe(
        map(() => this.formulario.getRawValue() as SolicitacaoAgendamento),
      ),
      estabelecimento: this.estabelecimento$,
      fechado: this.estabelecimento$.pipe(
        map((estabelecimento) =>
          estabelecimento
            ? motivoFechado(estabelecimento, Funcionalidades.agendamentos)
            : 'Estabelecimento não encontrado!',
        ),
      ),
      logado: this.logado$,
      pets: this.obterPets(inject(PetshopService)),
      paraTerceiros: this.permissoes.funcionalidadeHabilitada(
        Funcionalidades.agendamentosParaTerceiros,
      ),
      cidades: this.oferta.cidades$,
      pacotes: this.obterPacotes(inject(PacotesService)),
      agendas: this.oferta.agendas$,
      podeAgendar: this.podeAgendar$,
      servicos: this.oferta.servicos$,
      agendasServicos: this.oferta.agendasServicos$,
      ...observarValores(
        this.formulario,
        this.usarCashback,
        this.recusado$.pipe(
          startWith(null),
          switchMap(() => this.cliente$),
        ),
      ),
      ...observarInformativos(this.formulario, this.cliente$),
      dias: this.dias$,
      horarios: this.horarios.obterHorariosDisponiveis(),
      termos: this.termos$,
    },
    true,
    PAUSA_VISAO,
  );
  /** All at once, so that nothing moves under the finger; but a source that hangs does not hold the others back. */
  readonly dados$ = combineLatest([
    this.visao$,
    timer(ESPERA_VISAO).pipe(
      map(() => true),
      startWith(false),
    ),
  ]).pipe(
    filter(([visao, demorou]) => demorou || !!visao.fechado || estaCompleta(visao)),
    map(([visao]) => visao),
    compartilhar(),
  );

  /**
   * Subscribed to directly and not through dados$, so these fields follow the time even while
   * nobody watches the view. It uses valueChanges itself because acompanhar would lag 50 ms
   * behind, and takeUntilDestroyed without an argument needs the injection context of a
   * constructor.
   */
  constructor() {
    const { horario } = this.campos;
    // At once: what is sent must never mix two times.
    horario.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((valor) =>
        this.formulario.patchValue(infoEtapas(valor, this.campos.mostrarAgendas.value)),
      );
  }

  /**
   * Reads the days of the agendas that matter to the search and leaves it to diasDisponiveis to
   * combine them. No result comes before each of those agendas has answered once.
   */
  private obterDiasDisponiveis(
    estabelecimento: string | null | undefined,
    busca: BuscaDias,
  ): Observable<string[]> {
    // The same agenda may be named by the search and by several services. With agendas a, and
    // services on a and b, this gives a, a, b, and the Set below leaves a and b, so that a is read
    // once.
    const agendas = [...busca.agendas, ...busca.servicos.flatMap((servico) => servico.agendas)];
    const dias = [...new Set(agendas)].map((id) => [
      id,
      this.horariosAgendas.obterAgendaDias(estabelecimento, id),
    ]);
    // With no agenda at all combineLatest completes without a value. The empty default still
    // yields a result, so days from an earlier search don't stay on the screen.
    return combineLatest(Object.fromEntries(dias) as Record<string, Observable<DiaAgenda[]>>).pipe(
      defaultIfEmpty({}),
      map((lidos) => diasDisponiveis(lidos, busca)),
    );
  }

  /**
   * Packages need both the options and the customer's visits at this establishment, so nothing
   * comes out before both are there. Visits that are null count as none. Another establishment id
   * replaces the visits but keeps the options.
   */
  private obterPacotes(pacotes: PacotesService): Observable<OpcaoPacote[]> {
    return this.permissoes
      .funcionalidadeHabilitada(Funcionalidades.financeiroPacotesCliente)
      .pipe(
        switchMap((habilitada) =>
          habilitada
            ? combineLatest([
                pacotes.obterOpcoesPacotesCliente(null, true),
                this.idEstabelecimento$.pipe(
                  switchMap((id) => this.meusHorarios.obterMeusHorarios(false, id)),
                ),
              ]).pipe(map(([opcoes, visitas]) => pacotesParaAgendar(opcoes, visitas ?? [])))
            : of([]),
        ),
      );
  }

  /**
   * The required pet field is added before the pets are loaded, so the form can't be valid without
   * a pet in the meantime. With the feature off the result is undefined, not null, as estaCompleta
   * expects.
   */
  private obterPets(petshop: PetshopService) {
    return this.permissoes.funcionalidadeHabilitada(Funcionalidades.petshop).pipe(
      tap((habilitada) => habilitada && adicionarCampoMeusPets(this.formulario)),
      switchMap((habilitada) => (habilitada ? petshop.obterOpcoesMeusPets() : of(null))),
      map((pets) => pets ?? undefined),
    );
  }
}
