/*
 * Feeds the booking page from one form: each choice narrows what the other fields offer, and
 * derived values are written back into the same form. The city limits the agendas, the agendas
 * limit the services, and both decide the days. `dados$` gathers all these streams into one view,
 * and most write-backs happen inside them, so they run only while somebody is subscribed. The
 * stages of a time are the exception: the constructor ties them to the field directly. Fields are
 * initialised from top to bottom, so a stream must stand below the ones that it uses.
 */
import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import {
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  map,
  of,
  skip,
  startWith,
  switchMap,
  tap,
  type Observable,
  type ObservedValueOf,
} from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { PetshopService } from '../../clients/petshop.service';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import { AgendasService } from '../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import type { OpcaoServico } from '../../core/establishment/servico.model';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { FormUtils } from '../../core/utils/form-utils';
import { obterTodasOpcoes } from '../../core/utils/opcoes';
import { FinanceiroService, type OpcaoPacote } from '../../finance/financeiro.service';
import { CidadesService } from '../../platform/cidades.service';
import { AgendamentosService } from '../agendamentos.service';
import {
  acompanhar,
  adicionarCampoMeusPets,
  criarCamposTermosServicos,
  criarFormulario,
  exigirCidade,
} from './formulario-agendamento';
import { compartilhar, distintos } from './fluxos';
import { HorariosDisponiveis } from './horarios-disponiveis';
import { observarInformativos } from './informativos-agendamento';
import type { SolicitacaoAgendamento } from './solicitacao-agendamento.model';
import {
  agendasServicos,
  cidadesDasAgendas,
  diasDisponiveis,
  infoEtapas,
  servicosDasAgendas,
  servicosOferecidos,
} from './solicitacao.rules';
import { observarValores } from './valores-agendamento';

/**
 * Milliseconds of quiet before services are looked up again, after a change of establishment or
 * package.
 */
const ESPERA_SERVICOS = 500;
/**
 * One choice can change agendas and services one after the other; the pause turns that into a
 * single search for days.
 */
const PAUSA_DIAS = 50;
const PAUSA_VISAO = 50;

export type VisaoAgendamento = ObservedValueOf<DadosAgendamento['dados$']>;

/**
 * The booking form and everything that it offers. What follows from a choice (agendas, price, points, end) is written
 * into the form on the way, as long as the screen follows `dados$`.
 */
@Injectable()
export class DadosAgendamento {
  private readonly permissoes = inject(PermissoesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly agendas = inject(AgendasService);
  private readonly agendamentos = inject(AgendamentosService);
  private readonly clientes = inject(ClientesService);
  private readonly opcoesCidades$ = inject(CidadesService).obterTodasOpcoesCidades();

  readonly formulario = criarFormulario();
  /** Whether the customer wants to spend the cashback. */
  readonly usarCashback = new FormControl(false, { nonNullable: true });

  private readonly campos = this.formulario.controls;
  /**
   * Built on the form control, so values that this class writes itself, such as services that are
   * dropped, run through the same path as the customer's choices.
   */
  private readonly servicos$ = acompanhar(this.campos.servicos);
  private readonly pacote$ = acompanhar(this.campos.pacote);

  /**
   * Also writes the establishment into the form, which the request is later sent with. While there
   * is none, the form is left as it is.
   */
  private readonly estabelecimento$ = this.agendas.objEstabelecimento$.pipe(
    tap((estabelecimento) => {
      if (!estabelecimento) return;
      // Only an explicit `false` hides the agendas; a missing setting counts as true.
      const mostrarAgendas = estabelecimento.mostrarAgendas !== false;
      this.formulario.patchValue({ estabelecimento: estabelecimento.id, mostrarAgendas });
    }),
    compartilhar(),
  );
  /**
   * Changes to other data of the establishment, such as its name, stop here and do not start the
   * lookups by id again.
   */
  private readonly idEstabelecimento$ = this.estabelecimento$.pipe(
    map((estabelecimento) => estabelecimento?.id),
    distinctUntilChanged(),
  );
  /**
   * Reduced to yes or no, so a changed profile of the same user sets nothing off.
   */
  private readonly logado$ = this.permissoes.obterUsuarioLogin().pipe(
    map((perfil) => !!perfil),
    distinctUntilChanged(),
  );
  /**
   * Loads the customer again only when the user changes, not with every change of permissions.
   * `switchMap` drops the customer of the previous user.
   */
  private readonly cliente$ = this.permissoes.permissoes$.pipe(
    map((permissoes) => permissoes?.usuario),
    distinctUntilChanged(),
    switchMap((usuario) => this.clientes.obterCliente(usuario)),
    compartilhar(),
  );
  /**
   * Without an establishment nobody may book, so the answer is `false` instead of none at all.
   */
  private readonly podeAgendar$ = this.estabelecimento$.pipe(
    switchMap((estabelecimento) =>
      estabelecimento ? this.clientes.clientePodeAgendar(estabelecimento) : of(false),
    ),
    distinctUntilChanged(),
    compartilhar(),
  );

  // Agendas

  private readonly todasAgendas$ = this.agendas.obterOpcoesAgenda(false, false);
  /**
   * Each new list of cities makes `obterOpcoesAgenda` start over and ask for the city again, so
   * lists must only pass when they differ.
   */
  private readonly idsCidades$ = this.todasAgendas$.pipe(
    map(cidadesDasAgendas),
    distintos(),
    compartilhar(),
  );
  /**
   * Only cities in which an agenda serves; the order is that of the full list of cities.
   */
  private readonly cidades$ = combineLatest([this.idsCidades$, this.opcoesCidades$]).pipe(
    map(([ids, opcoes]) => opcoes.filter(({ valor }) => ids.includes(valor))),
  );
  /**
   * Emits nothing while a city is still to be chosen, which holds back the services and days that
   * are built on it.
   */
  private readonly agendasOferecidas$ = this.idsCidades$.pipe(
    switchMap((ids) => this.obterOpcoesAgenda(ids)),
    compartilhar(),
  );
  /** Those that the services are bound to. */
  private readonly agendasServicos$ = combineLatest([
    this.servicos$,
    this.agendasOferecidas$.pipe(startWith(null)),
  ]).pipe(
    map(([servicos, oferecidas]) => agendasServicos(servicos, oferecidas)),
    distintos(),
    tap((agendas) => this.campos.agendas.setValue(agendas.length ? agendas : null)),
    compartilhar(),
  );

  /**
   * The pause comes before the lookup, so a package that is chosen and quickly taken back neither
   * clears the services nor loads anything. The result is then cut down to what the offered
   * agendas can do.
   */
  private readonly servicosOferecidos$ = combineLatest([
    combineLatest([this.idEstabelecimento$, this.pacote$]).pipe(
      debounceTime(ESPERA_SERVICOS),
      switchMap(([id, pacote]) => this.obterOpcoesServico(id, pacote)),
    ),
    this.todasAgendas$,
    this.agendasOferecidas$,
  ]).pipe(
    map(([opcoes, todas, oferecidas]) => servicosDasAgendas(opcoes, todas, oferecidas)),
    distinctUntilChanged(),
    tap((opcoes) => {
      const { servicos } = this.campos;
      // Chosen services that are no longer on offer are dropped, for example barba when the chosen
      // city has no agenda for it.
      const restantes = servicosOferecidos(servicos.value, opcoes);
      // Written anew, even the same value would close the field in which another one is being chosen.
      if (restantes !== servicos.value) servicos.setValue(restantes);
    }),
  );

  // Day and time

  private readonly dias$ = combineLatest([
    this.idEstabelecimento$,
    this.agendasServicos$,
    this.agendasOferecidas$,
    this.servicos$,
  ]).pipe(
    debounceTime(PAUSA_DIAS),
    map(([estabelecimento, dosServicos, oferecidas, servicos]) => ({
      estabelecimento,
      agendas: (dosServicos.length ? dosServicos : oferecidas).map(({ valor }) => String(valor)),
      servicos: (servicos ?? []).map(({ valor }) => valor),
    })),
    distintos(),
    switchMap(({ estabelecimento, agendas, servicos }) =>
      this.obterDiasDisponiveis(estabelecimento, agendas, servicos),
    ),
    distintos(),
  );
  /**
   * Gets the form itself, since times depend on several choices at once, and the shared streams,
   * so they are not built a second time.
   */
  private readonly horarios$ = new HorariosDisponiveis(this.formulario, {
    logado$: this.logado$,
    estabelecimento$: this.estabelecimento$,
    podeAgendar$: this.podeAgendar$,
  }).obterHorariosDisponiveis();

  /**
   * With the feature off, the lookup gets null instead of the id. The form fields for the terms
   * follow from whether any terms came back, not from the feature.
   */
  private readonly termos$ = combineLatest([
    this.permissoes.funcionalidadeHabilitada(Funcionalidades.termosServicos),
    this.idEstabelecimento$,
  ]).pipe(
    switchMap(([habilitada, id]) =>
      this.estabelecimentos.obterTermosServicos(habilitada ? id : null),
    ),
    tap((termos) => criarCamposTermosServicos(this.formulario, !!termos)),
  );

  /**
   * `getRawValue` is used because `value` would leave out disabled fields. The `inject` calls work
   * here, as initialisers still run in the injection context.
   */
  readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      escolhas: acompanhar(this.formulario).pipe(
        map(() => this.formulario.getRawValue() as SolicitacaoAgendamento),
      ),
      estabelecimento: this.estabelecimento$,
      logado: this.logado$,
      pets: this.obterPets(inject(PetshopService)),
      paraTerceiros: this.permissoes.funcionalidadeHabilitada(
        Funcionalidades.agendamentosParaTerceiros,
      ),
      cidades: this.cidades$,
      pacotes: this.obterPacotes(inject(FinanceiroService)),
      agendas: this.agendasOferecidas$,
      podeAgendar: this.podeAgendar$,
      servicos: this.servicosOferecidos$,
      agendasServicos: this.agendasServicos$,
      ...observarValores(this.formulario, this.usarCashback, this.cliente$),
      ...observarInformativos(this.formulario, this.cliente$),
      dias: this.dias$,
      horarios: this.horarios$,
      termos: this.termos$,
    },
    true,
    PAUSA_VISAO,
  );

  constructor() {
    // Subscribed for the whole life of the object, not through `dados$`, whose pauses would leave
    // the stages of the old time next to the new one for a while.
    const { horario } = this.campos;
    // At once: what is sent must never mix two times.
    horario.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((valor) =>
        this.formulario.patchValue(infoEtapas(valor, this.campos.mostrarAgendas.value)),
      );
  }

  /**
   * Where agendas serve in several cities, there are none before the customer has chosen one. Who takes the choice back
   * is offered all of them.
   */
  private obterOpcoesAgenda(cidades: string[]): Observable<OpcaoAgenda[]> {
    const { cidade } = this.campos;
    // Decided anew for each list of cities: required if there are any, and no longer required if
    // there are none.
    exigirCidade(this.formulario, !!cidades.length);
    if (!cidades.length) return this.todasAgendas$;
    // Without a city the first value is only the empty starting state and is skipped, so no agenda
    // is offered yet. A city that is already chosen counts at once. After the first real change an
    // empty value means that the choice was taken back, and the field is no longer required.
    const cidade$ = acompanhar(cidade).pipe(
      skip(cidade.value ? 0 : 1),
      tap(() => exigirCidade(this.formulario, false)),
    );
    // With agendas `a` in city `x` and `b` in city `y`, choosing `y` leaves `b`; with the choice
    // taken back, both pass.
    return combineLatest([this.todasAgendas$, cidade$]).pipe(
      map(([agendas, escolhida]) =>
        agendas.filter(({ extras }) => !escolhida || extras?.cidade === escolhida.valor),
      ),
    );
  }

  /** What everybody may book; with a package, the service that it is for. */
  private obterOpcoesServico(
    estabelecimento: string | null | undefined,
    pacote: OpcaoPacote | null,
  ): Observable<OpcaoServico[]> {
    if (!pacote) return this.estabelecimentos.obterOpcoesServicos(estabelecimento);
    // What was chosen before may not belong to the package, so the customer starts from an empty
    // choice and is offered the one service that it covers.
    this.campos.servicos.setValue(null);
    return this.estabelecimentos
      .obterTodasOpcoesServicos(estabelecimento)
      .pipe(
        map((opcoes) =>
          obterTodasOpcoes(opcoes).filter(({ valor }) => valor === pacote.extras?.servico),
        ),
      );
  }

  /**
   * Asks for the days of each agenda separately and works out from all of them together which days
   * suit the services.
   */
  private obterDiasDisponiveis(
    estabelecimento: string | null | undefined,
    agendas: string[],
    servicos: string[],
  ): Observable<string[]> {
    // Gives its first result only when every agenda has answered, so the list does not grow bit by
    // bit. A later change in one agenda works the days out again.
    return combineLatest(
      agendas.map((agenda) => this.agendamentos.obterAgendaDias(estabelecimento, agenda)),
    ).pipe(map((dias) => diasDisponiveis(dias.flat(), servicos)));
  }

  private obterPacotes(financeiro: FinanceiroService): Observable<OpcaoPacote[]> {
    // Stays subscribed to the feature, so switching it off replaces the packages with an empty
    // list.
    return this.permissoes
      .funcionalidadeHabilitada(Funcionalidades.financeiroPacotesCliente)
      .pipe(
        switchMap((habilitada) =>
          habilitada ? financeiro.obterOpcoesPacotesCliente(null, true) : of([]),
        ),
      );
  }

  private obterPets(petshop: PetshopService) {
    // The field for pets is added before the options are loaded, so it exists by the time they
    // arrive. Null says that the feature is off, which an empty list would not.
    return this.permissoes.funcionalidadeHabilitada(Funcionalidades.petshop).pipe(
      tap((habilitada) => habilitada && adicionarCampoMeusPets(this.formulario)),
      switchMap((habilitada) => (habilitada ? petshop.obterOpcoesMeusPets() : of(null))),
    );
  }
}
