import { inject, Injectable } from '@angular/core';
import { combineLatest, debounceTime, map, of, switchMap, type Observable } from 'rxjs';
import { BancoDadosService, type Gravado } from '../core/data/banco-dados.service';
import { onde } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { AgendasService } from '../core/establishment/agendas.service';
import { HojeService } from '../core/time/hoje.service';
import { compartilhar, distintos } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { ExcecaoAgenda } from './agendamento.model';
import { idExcecao } from './agendamentos.rules';
import { diaSemVisita, type VisitaGuardada } from './dia-agenda.rules';
import type {
  DiaAgenda,
  HorarioAgenda,
  OcupacaoAgenda,
  OpcaoHorario,
  PeriodoLivre,
  ServicoEscolhido,
} from './horario.model';
import {
  type AgendaDoDia,
  agendasConsideradas,
  buscarHorarios,
  horariosDoDia,
} from './slots.rules';

type Id = string | null | undefined;

/** One value for changes that arrive together. */
const PAUSA = 20;

/** When the agendas are free, and the exceptions of their hours. */
@Injectable({ providedIn: 'root' })
export class HorariosAgendasService {
  private readonly agendas = inject(AgendasService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly hoje = inject(HojeService);

  private readonly dias = new RecordService<DiaAgenda>('agenda/:agenda/dias', { chave: 'data' });
  private readonly ocupacoes = new RecordService<OcupacaoAgenda>('agenda/:agenda/ocupacao', {
    chave: 'data',
  });
  private readonly excecoes = new RecordService<ExcecaoAgenda>('agenda/:agenda/excecoes');

  /**
   * @param lerDias when false, only the given periods count as free
   * @param guardada a stored visit that is being changed: what would be free without it
   */
  @Memoizar()
  obterOpcoesHorarios(
    estabelecimento: Id,
    data: Id,
    servicos: ServicoEscolhido[] | null | undefined,
    periodos: PeriodoLivre[] = [],
    lerDias = true,
    guardada?: VisitaGuardada | null,
  ): Observable<OpcaoHorario[]> {
    const ids = agendasConsideradas(servicos);
    if (!ids.length) return of([]);
    const dias = ids.map((id): Observable<AgendaDoDia> => {
      const fator$ = this.agendas.obterFatorHorariosAgenda(id);
      const horarios$ = lerDias ? this.obterAgendaHorarios(estabelecimento, id, data) : of([]);
      if (!lerDias || !guardada?.id || !data) {
        return combineLatest({ fator: fator$, horarios: horarios$ });
      }
      const ocupacao$ = this.ocupacoes.em(estabelecimento).de(id).obter(data);
      return combineLatest([fator$, horarios$, ocupacao$]).pipe(
        map(([fator, horarios, ocupacao]) => ({
          fator,
          ...diaSemVisita({ data, agenda: id }, guardada, horarios, ocupacao),
        })),
      );
    });
    return combineLatest(dias).pipe(
      debounceTime(PAUSA),
      map((lidos) =>
        buscarHorarios(servicos, Object.fromEntries(ids.map((id, i) => [id, lidos[i]])), periodos),
      ),
      compartilhar(),
    );
  }

  obterAgendaDias(estabelecimento: Id, agenda: Id): Observable<DiaAgenda[]> {
    return this.dias.em(estabelecimento).de(agenda).obterTodos();
  }

  @Memoizar()
  obterAgendaHorarios(estabelecimento: Id, agenda: Id, data: Id): Observable<HorarioAgenda[]> {
    return this.dias
      .em(estabelecimento)
      .de(agenda)
      .obter(data)
      .pipe(map(horariosDoDia), compartilhar());
  }

  /** The same for who turns from day to day, and would wait for each agenda anew: all its days are one read. */
  @Memoizar()
  obterAgendaHorariosFolheando(
    estabelecimento: Id,
    agenda: Id,
    data: string,
  ): Observable<HorarioAgenda[]> {
    return this.obterAgendaDias(estabelecimento, agenda).pipe(
      map((dias) => dias.find((dia) => dia.data === data)),
      distintos(),
      map(horariosDoDia),
      compartilhar(),
    );
  }

  /** One read for all days from today on, and one for each month that is over. */
  @Memoizar()
  obterAgendaExcecoesAgenda(
    estabelecimento: Id,
    agenda: Id,
    data: Id,
  ): Observable<ExcecaoAgenda[] | null> {
    if (!estabelecimento || !agenda || !data) return of(null);
    const hoje = this.hoje.hoje();
    const mes = data.slice(0, 7);
    const periodo =
      data >= hoje
        ? [onde('data', '>=', hoje)]
        : [onde('data', '>=', mes), onde('data', '<=', `${mes}-31`)];
    return this.excecoes
      .em(estabelecimento)
      .de(agenda)
      .obterTodos(...periodo)
      .pipe(
        map((excecoes) => excecoes.filter((excecao) => excecao.data === data)),
        distintos(),
        compartilhar(),
      );
  }

  /** From today on. */
  @Memoizar()
  obterProximasExcecoesAgenda(estabelecimento: Id, agenda: Id): Observable<ExcecaoAgenda[]> {
    const excecoes = this.excecoes.em(estabelecimento).de(agenda);
    return this.hoje.hoje$.pipe(
      switchMap((hoje) => excecoes.obterTodos(onde('data', '>=', hoje))),
      compartilhar(),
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
    const [primeira, ...outras] = excecoes;
    if (!outras.length) {
      return mudada
        ? registros.atualizar(primeira.id, primeira)
        : this.salvarExcecaoAgenda(estabelecimento, agenda, primeira);
    }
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
