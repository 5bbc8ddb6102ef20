/*
 * Reads and writes stored bookings and the exceptions to an agenda's hours, as the base on which
 * the classes for free times and lists are built. Several reads answer a missing argument with
 * null or an empty list instead of starting a query. Those that depend on the signed-in user or on
 * the current day switch to a new query when `idUsuario$` or `hoje$` emits. The two functions at
 * the end turn an agenda filter into query steps and an establishment into a path, and the
 * subclasses use them as well.
 */
import { inject, Injectable } from '@angular/core';
import { combineLatest, map, of, shareReplay, switchMap, type Observable } from 'rxjs';
import { ClientesService } from '../clients/clientes.service';
import { BancoDadosService, type Gravado } from '../core/data/banco-dados.service';
import { limitar, onde, ordenar } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { AgendasService } from '../core/establishment/agendas.service';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import { HojeService } from '../core/time/hoje.service';
import { I18N } from '../core/tokens';
import { Memoizar } from '../core/utils/memoizar';
import type { Agendamento, ExcecaoAgenda } from './agendamento.model';
import { compararHorarios, idExcecao } from './agendamentos.rules';

export type Id = string | null | undefined;
/** One agenda, or true for all. */
export type FiltroAgenda = string | true | null | undefined;

const LIMITE_MEUS_HORARIOS = 15;

/** The lowest part of `AgendamentosService`: stored bookings, and the exceptions of the agendas' hours. */
@Injectable()
export abstract class AgendamentosRegistros {
  protected readonly bancoDados = inject(BancoDadosService);
  protected readonly permissoes = inject(PermissoesService);
  protected readonly agendas = inject(AgendasService);
  protected readonly clientes = inject(ClientesService);
  protected readonly formatar = inject(FormatarDados);
  protected readonly i18n = inject(I18N);
  protected readonly hoje$ = inject(HojeService).hoje$;

  protected readonly agendamentos = new RecordService<Agendamento>('agendamentos');
  /**
   * The path has a part for the agenda, so each use below names the establishment with `em` and
   * then the agenda with `de`.
   */
  private readonly excecoes = new RecordService<ExcecaoAgenda>('agenda/:agenda/excecoes');

  obterAgendamento(estabelecimento: Id, id: Id): Observable<Agendamento | null> {
    return this.agendamentos.em(estabelecimento).obter(id);
  }

  obterAgendamentosAgenda(
    estabelecimento: Id,
    agenda: FiltroAgenda,
    data: Id,
  ): Observable<Agendamento[] | null> {
    if (!estabelecimento || !agenda || !data) return of(null);
    // For agenda 'a' this asks for the date and for 'a' among the booking's agendas; for true, for
    // the date alone.
    return this.bancoDados.obterDocs<Agendamento>(colecaoAgendamentos(estabelecimento), [
      onde('data', '==', data),
      ...daAgenda(agenda),
    ]);
  }

  /** A booking of the signed-in customer as the server has it; null when it is nobody's, or somebody else's. */
  obterMeuAgendamento(estabelecimento: Id, id: Id): Observable<Agendamento | null> {
    // Asks for user and id together, so a booking of somebody else gives an empty answer and ends
    // as null. When another user signs in, `switchMap` drops the query of the former one.
    return this.permissoes.idUsuario$.pipe(
      switchMap((usuario) =>
        this.bancoDados.obterDocs<Agendamento>(
          usuario && id ? colecaoAgendamentos(estabelecimento) : null,
          [onde('usuario', '==', usuario), onde('id', '==', id)],
          false,
        ),
      ),
      map((achados) => achados?.[0] ?? null),
    );
  }

  /** Those of the signed-in customer from today on, or the latest before today. Null while nobody is signed in. */
  obterMeusHorarios(passados = false, estabelecimento?: Id): Observable<Agendamento[] | null> {
    // No establishment gives an empty list at once, which callers can tell from the null for
    // nobody signed in.
    if (!estabelecimento) return of([]);
    // For past bookings the query runs backwards, so that the limit keeps the 15 nearest to today
    // and not the 15 oldest.
    return combineLatest([this.permissoes.idUsuario$, this.hoje$]).pipe(
      switchMap(([usuario, hoje]) =>
        usuario
          ? this.bancoDados.obterDocs<Agendamento>(colecaoAgendamentos(estabelecimento), [
              onde('usuario', '==', usuario),
              onde('dataHoraInicio', passados ? '<' : '>=', this.formatar.anyToDate(hoje)),
              ordenar('dataHoraInicio', passados ? 'desc' : 'asc'),
              limitar(LIMITE_MEUS_HORARIOS),
            ])
          : of(null),
      ),
      map((agendamentos) => {
        // Sorts a copy by date, start and end, which also settles bookings with the same start.
        // Past ones are then turned round: those of the 8th and the 9th come as 9th, 8th. The
        // reversal changes just the copy, and null stays null.
        const ordenados = agendamentos && [...agendamentos].sort(compararHorarios);
        return passados ? (ordenados?.reverse() ?? null) : ordenados;
      }),
    );
  }

  // Exceptions of an agenda's hours

  @Memoizar()
  obterAgendaExcecoesAgenda(
    estabelecimento: Id,
    agenda: Id,
    data: Id,
  ): Observable<ExcecaoAgenda[] | null> {
    if (!estabelecimento || !agenda || !data) return of(null);
    return this.excecoes
      .em(estabelecimento)
      .de(agenda)
      .obterTodos(onde('data', '==', data));
  }

  /** From today on. */
  @Memoizar()
  obterProximasExcecoesAgenda(estabelecimento: Id, agenda: Id): Observable<ExcecaoAgenda[]> {
    const excecoes = this.excecoes.em(estabelecimento).de(agenda);
    // A new day replaces the query, so yesterday's exceptions drop out of a list that stays open.
    return this.hoje$.pipe(
      switchMap((hoje) => excecoes.obterTodos(onde('data', '>=', hoje))),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  /**
   * Several of one press: all of them or none. A single one is kept on the device while there is no connection.
   *
   * @param mudada the first one was stored before: it does not come back when somebody has deleted it since
   */
  salvarExcecoesAgenda(
    estabelecimento: string,
    agenda: string,
    excecoes: readonly ExcecaoAgenda[],
    mudada: boolean,
    aoAvancar?: (feitas: number, total: number) => void,
  ): Promise<unknown> {
    const registros = this.excecoes.em(estabelecimento).de(agenda);
    // Needs at least one exception, since `primeira` is used without a check.
    const [primeira, ...outras] = excecoes;
    if (!outras.length) {
      return mudada
        ? registros.atualizar(primeira.id, primeira)
        : this.salvarExcecaoAgenda(estabelecimento, agenda, primeira);
    }
    // Just the first one can be an update; the others are replaced under their own ids, so writing
    // them twice leaves one record each. The ids must be set beforehand, as none is derived on
    // this path.
    return this.bancoDados.gravarTudo(
      [
        mudada
          ? registros.paraAtualizar(primeira.id, primeira)
          : registros.paraSubstituir(primeira.id, primeira),
        ...outras.map((excecao) => registros.paraSubstituir(excecao.id, excecao)),
      ],
      { aoAvancar },
    );
  }

  salvarExcecaoAgenda(
    estabelecimento: string,
    agenda: string,
    excecao: Omit<ExcecaoAgenda, 'id'> & { id?: string },
  ): Promise<Gravado<Partial<ExcecaoAgenda>> | null> {
    // Without an id, date and start make one: '2026-03-10' and '12:00' give '2026-03-10T12:00'.
    // `||` treats an empty id as missing as well. The id is also written into the record, so both
    // have to agree.
    const id = excecao.id || idExcecao(excecao);
    return this.excecoes
      .em(estabelecimento)
      .de(agenda)
      .substituir(id, { ...excecao, id });
  }

  excluirExcecaoAgenda(estabelecimento: string, agenda: string, id: string): Promise<true | null> {
    return this.excecoes.em(estabelecimento).de(agenda).excluir(id);
  }
}

/**
 * Only true lifts the restriction. Null would go into the condition as it is, so callers have to
 * stop it before: `obterAgendamentosAgenda` returns early, and `listar` passes a null path.
 */
export const daAgenda = (agenda: FiltroAgenda) =>
  agenda === true ? [] : [onde('agendas', 'array-contains', agenda)];

/**
 * Null keeps a missing establishment from ending up as text inside the path.
 */
export const colecaoAgendamentos = (estabelecimento: Id) =>
  estabelecimento ? `/estabelecimentos/${estabelecimento}/agendamentos` : null;
