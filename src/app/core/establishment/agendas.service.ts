/*
 * Reads and writes the agendas of an establishment and derives from them what screens need:
 * options, visible prices and slot lengths. Active and deactivated agendas are two filtered views
 * of the same collection, and changes go through the active one. The derived streams combine
 * agendas with cities or with the establishment and emit again when one of these changes.
 */
import { inject, Injectable } from '@angular/core';
import { combineLatest, distinctUntilChanged, map, of, switchMap } from 'rxjs';
import type { Observable } from 'rxjs';
import { onde } from '../data/query';
import { RecordService, type Editado } from '../data/record-service';
import { Funcionalidades } from '../enums/estabelecimento';
import { PermissoesService } from '../identity/permissoes.service';
import { compararPor } from '../utils/comparar';
import { compartilhar } from '../utils/fluxos';
import { Memoizar } from '../utils/memoizar';
import type { Agenda, OpcaoAgenda } from './agenda.model';
import { fatorHorarios, opcaoAgenda, type CidadeAgenda } from './agenda.rules';
import { EstabelecimentosService } from './estabelecimentos.service';

/** The agendas of the current establishment. */
@Injectable({ providedIn: 'root' })
export class AgendasService {
  private readonly permissoes = inject(PermissoesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);

  private readonly agendas = new RecordService<Agenda>('agenda', {
    filtro: [onde('ativa', '==', true)],
    ordem: compararPor('ordem', 'nome'),
    imagens: ['foto'],
  });
  /**
   * Only read, for the option list with `ativas` off; deactivating is an update through `agendas`.
   */
  private readonly desativadas = new RecordService<Agenda>('agenda', {
    filtro: [onde('ativa', '==', false)],
    ordem: compararPor('ordem', 'nome'),
  });
  private readonly cidades = new RecordService<CidadeAgenda>('/cidades');

  readonly estabelecimento$ = this.permissoes.estabelecimento$;
  /**
   * `switchMap` drops the former establishment's stream when the id changes, so its late updates
   * can't overwrite the new one.
   */
  readonly objEstabelecimento$ = this.estabelecimento$.pipe(
    switchMap((id) => this.estabelecimentos.obterEstabelecimento(id)),
  );

  obterAgendas(): Observable<Agenda[]> {
    return this.agendas.obterTodos();
  }

  /** None while the establishment takes no bookings. With `ativas` off those that were deactivated. */
  @Memoizar()
  obterOpcoesAgenda(
    comCidade = false,
    incluirOcultas = true,
    ativas = true,
  ): Observable<OpcaoAgenda[]> {
    const agendas = ativas ? this.agendas : this.desativadas;
    // An empty list is answered with `of([])` because `combineLatest` of no streams completes
    // without a value, and subscribers would wait in vain. With agendas, the first list appears
    // only once the city lookup of each one has emitted.
    return this.permissoes.funcionalidadeHabilitada(Funcionalidades.agendamentos).pipe(
      switchMap((habilitada) => (habilitada ? agendas.obterTodos() : of([]))),
      map((agendas) => agendas.filter(({ oculta }) => incluirOcultas || !oculta)),
      switchMap((agendas) =>
        agendas.length
          ? combineLatest(agendas.map((agenda) => this.criarOpcao(agenda, comCidade)))
          : of([]),
      ),
      compartilhar(),
    );
  }

  /** Also of an agenda that is no longer active. */
  obterAgenda(id: string | null | undefined): Observable<Agenda | null> {
    return this.agendas.obter(id);
  }

  /** With the name of its city in place of the id. */
  @Memoizar()
  obterAgendaComCidade(id: string | null | undefined): Observable<Agenda | null> {
    // Returns a copy for display: saving it would put the city's name where the id belongs. An
    // agenda whose city isn't found gets null.
    return this.obterAgenda(id).pipe(
      switchMap((agenda) =>
        agenda
          ? this.cidades
              .obter(agenda.cidade)
              .pipe(map((cidade): Agenda => ({ ...agenda, cidade: cidade?.nome ?? null })))
          : of(null),
      ),
      compartilhar(),
    );
  }

  salvarAgenda(agenda: Editado<Agenda>) {
    return this.agendas.salvar(agenda);
  }

  /**
   * Keeps the record and moves it from the active filter to the deactivated one.
   */
  desativarAgenda(id: string) {
    return this.agendas.atualizar(id, { ativa: false });
  }

  /** Whether customers may see the prices of services: those of the establishment, or of all these agendas. */
  mostrarValorServicos(agendas?: string[] | null): Observable<boolean> {
    // The establishment's flag wins when it is on, and decides alone when no agendas are given.
    // Otherwise each agenda must show its prices: with one that does and one that doesn't, the
    // result is false, as it is when one of them isn't found.
    return this.objEstabelecimento$.pipe(
      switchMap((estabelecimento) =>
        estabelecimento?.mostrarValor || !agendas?.length
          ? of(!!estabelecimento?.mostrarValor)
          : combineLatest(agendas.map((id) => this.obterAgenda(id))).pipe(
              map((registros) => registros.every((agenda) => agenda?.mostrarValor)),
            ),
      ),
      distinctUntilChanged(),
    );
  }

  /** Slot length, "HH:mm". */
  @Memoizar()
  obterFatorHorariosAgenda(id: string | null | undefined): Observable<string> {
    // Waits for both records, then takes the agenda's length, else the establishment's, else
    // '00:15'; '00:00' counts as unset, so an agenda with '00:00' in an establishment with '00:30'
    // gets '00:30'. Changes to other fields of either record are held back by
    // `distinctUntilChanged`.
    return combineLatest([this.obterAgenda(id), this.objEstabelecimento$]).pipe(
      map(([agenda, estabelecimento]) => fatorHorarios(agenda, estabelecimento)),
      distinctUntilChanged(),
    );
  }

  private criarOpcao(agenda: Agenda, comCidade: boolean): Observable<OpcaoAgenda> {
    // The city is looked up even when the label leaves it out, because the option's extras carry
    // its id.
    return this.cidades
      .obter(agenda.cidade)
      .pipe(map((cidade) => opcaoAgenda(agenda, cidade, comCidade)));
  }
}
