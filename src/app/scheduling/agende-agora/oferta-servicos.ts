/*
 * Works out what can be chosen and corrects the form when a choice no longer fits. The agendas
 * yield the cities, the chosen city narrows the agendas, and these narrow the services. In the
 * other direction, the chosen services decide which agendas are written into the form. The form is
 * touched only while the streams are subscribed to.
 */
import { inject } from '@angular/core';
import {
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  skip,
  startWith,
  switchMap,
  tap,
  type Observable,
} from 'rxjs';
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import { AgendasService } from '../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import type { OpcaoServico } from '../../core/establishment/servico.model';
import { filtrarOpcoesServicos } from '../../core/establishment/servico.rules';
import { compartilhar, distintos } from '../../core/utils/fluxos';
import { obterTodasOpcoes } from '../../core/utils/opcoes';
import type { OpcaoPacote } from '../../finance/lancamento.model';
import { CidadesService } from '../../platform/cidades.service';
import { acompanhar, exigirCidade } from './formulario-solicitacao';
import type { FormularioSolicitacao } from './solicitacao-agendamento.model';
import {
  agendasServicos,
  cidadesDasAgendas,
  servicosDasAgendas,
  servicosOferecidos,
} from './solicitacao.rules';

/** The cities, agendas and services to choose from, each narrowed by the choices before it. */
export class OfertaServicos {
  private readonly agendas = inject(AgendasService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly todasCidades$ = inject(CidadesService).obterTodasOpcoesCidades();
  /**
   * The unfiltered list: cities are taken from it, and services are compared against it.
   */
  private readonly todasAgendas$ = this.agendas.obterOpcoesAgenda(false, false);

  /** A hidden agenda does its part where customers don't choose who serves them. */
  private readonly atendem$ = this.agendas.objEstabelecimento$.pipe(
    map((estabelecimento) => estabelecimento?.mostrarAgendas === false),
    distinctUntilChanged(),
    switchMap((ocultas) => this.agendas.obterOpcoesAgenda(false, ocultas)),
    map((opcoes) => opcoes.map(({ valor }) => String(valor))),
  );

  /**
   * Passed on only when the set of cities changes, because agendas$ starts over with each new list
   * and decides again whether a city is required.
   */
  private readonly idsCidades$ = this.todasAgendas$.pipe(
    map(cidadesDasAgendas),
    distintos(),
    compartilhar(),
  );
  /**
   * The agendas know just the ids; the options with their labels come from the full list of
   * cities.
   */
  readonly cidades$ = combineLatest([this.idsCidades$, this.todasCidades$]).pipe(
    map(([ids, opcoes]) => opcoes.filter(({ valor }) => ids.includes(valor))),
  );
  /**
   * The method reads the form on subscription, after the constructor has set it.
   */
  readonly agendas$ = this.idsCidades$.pipe(
    switchMap((ids) => this.obterOpcoesAgenda(ids)),
    compartilhar(),
  );
  /** Those that the chosen services are bound to. */
  readonly agendasServicos$: Observable<OpcaoAgenda[]>;
  /**
   * Assigned in the constructor, since it needs the establishment that is passed in there.
   */
  readonly servicos$: Observable<OpcaoServico[]>;

  constructor(
    private readonly formulario: FormularioSolicitacao,
    estabelecimento$: Observable<string | undefined>,
  ) {
    const { agendas, pacote, servicos } = formulario.controls;
    // The null at the start lets this answer before the agendas are known, which may take until a
    // city is chosen. An empty result is written as null, so the form never holds an empty list of
    // agendas.
    this.agendasServicos$ = combineLatest([
      acompanhar(servicos),
      this.agendas$.pipe(startWith(null)),
    ]).pipe(
      map(([escolhidos, oferecidas]) => agendasServicos(escolhidos, oferecidas)),
      distintos(),
      tap((fixas) => agendas.setValue(fixas.length ? fixas : null)),
      compartilhar(),
    );

    // Waits for an establishment id. Another id or another package drops the lookup under way.
    const opcoes$ = combineLatest([
      estabelecimento$.pipe(filter(Boolean)),
      acompanhar(pacote),
    ]).pipe(switchMap(([id, escolhido]) => this.obterOpcoesServico(id, escolhido)));
    // Options are first limited to agendas that serve, then to those offered in the chosen city.
    // As agendas$ takes part, no services come out while a city is still to be chosen.
    this.servicos$ = combineLatest([
      combineLatest([opcoes$, this.atendem$]).pipe(
        map(([opcoes, agendas]) => filtrarOpcoesServicos(opcoes, { agendas, todos: true })),
      ),
      this.todasAgendas$,
      this.agendas$,
    ]).pipe(
      map(([opcoes, todas, oferecidas]) => servicosDasAgendas(opcoes, todas, oferecidas)),
      distintos(),
      tap((opcoes) => {
        // Keeps those chosen services that are still on offer. The comparison below is by
        // reference, so servicosOferecidos has to hand back the same array when nothing dropped
        // out.
        const restantes = servicosOferecidos(servicos.value, opcoes);
        // Written anew, even the same value would close the field in which another one is being chosen.
        if (restantes !== servicos.value) servicos.setValue(restantes);
      }),
    );
  }

  /**
   * Where agendas serve in several cities, there are none before the customer has chosen one. Who takes the choice back
   * is offered all of them.
   */
  private obterOpcoesAgenda(cidades: string[]): Observable<OpcaoAgenda[]> {
    // Take agenda A in city 1 and B in city 2. At first the city is required and nothing is
    // offered; choosing 1 gives A, and clearing the field then gives A and B.
    const { cidade } = this.formulario.controls;
    exigirCidade(this.formulario, !!cidades.length);
    // Without cities there is nothing to narrow by, and the field has just been made optional.
    if (!cidades.length) return this.todasAgendas$;
    // acompanhar reports the present value at once. An empty one is skipped, so that the stream
    // waits for a real choice, but a city chosen earlier counts immediately. The first value let
    // through lifts the requirement, so clearing the city later leaves the form valid in that
    // respect.
    const cidade$ = acompanhar(cidade).pipe(
      skip(cidade.value ? 0 : 1),
      tap(() => exigirCidade(this.formulario, false)),
    );
    return combineLatest([this.todasAgendas$, cidade$]).pipe(
      map(([agendas, escolhida]) =>
        agendas.filter(({ extras }) => !escolhida || extras?.cidade === escolhida.valor),
      ),
    );
  }

  /** What everybody may book; with a package, the service that it is for. */
  private obterOpcoesServico(
    estabelecimento: string,
    pacote: OpcaoPacote | null,
  ): Observable<OpcaoServico[]> {
    // Without a package the chosen services stay; the tap of servicos$ removes those no longer
    // offered.
    if (!pacote) return this.estabelecimentos.obterOpcoesServicos(estabelecimento);
    // Cleared before the lookup, so that services picked without the package, or for another one,
    // can't be sent with it while the list loads.
    this.formulario.controls.servicos.setValue(null);
    return this.estabelecimentos
      .obterTodasOpcoesServicos(estabelecimento)
      .pipe(
        map((opcoes) =>
          obterTodasOpcoes(opcoes).filter(({ valor }) => valor === pacote.extras?.servico),
        ),
      );
  }
}
