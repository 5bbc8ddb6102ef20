import { inject, signal } from '@angular/core';
import {
  combineLatest,
  concat,
  ignoreElements,
  map,
  merge,
  of,
  startWith,
  switchMap,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import type { Estabelecimento } from '../../core/establishment/estabelecimento.model';
import { I18N } from '../../core/tokens';
import { distintos } from '../../core/utils/fluxos';
import { HorariosAgendasService } from '../horarios-agendas.service';
import type { OpcaoHorario } from '../horario.model';
import type { FormularioSolicitacao } from './solicitacao-agendamento.model';
import { horariosComAntecedencia } from './solicitacao.rules';

/** The times on offer; null while there is no day or no service to look for. */
export type ListaHorarios = {
  /** The search that they belong to. */
  busca: number;
  carregando: boolean;
  opcoes?: OpcaoHorario[];
} | null;

interface Fontes {
  logado$: Observable<boolean>;
  estabelecimento$: Observable<Estabelecimento | null>;
  podeAgendar$: Observable<boolean>;
}

/** The picker of the new search is there first, and takes the time from its own list. */
const ESPERA_ESCOLHA = 100;

/** Looks for the free times whenever the day or the services change, and keeps the chosen time while it is offered. */
export class HorariosDisponiveis {
  private readonly horarios = inject(HorariosAgendasService);
  private readonly i18n = inject(I18N);

  /** Changes at once with each choice: what an earlier search has found must not be pressed any more. */
  readonly busca = signal(0);
  /** The start that was chosen before the search that is under way. */
  private inicioAnterior: string | null = null;

  constructor(
    private readonly formulario: FormularioSolicitacao,
    private readonly fontes: Fontes,
  ) {}

  obterHorariosDisponiveis(): Observable<ListaHorarios> {
    const { servicos, data } = this.formulario.controls;
    const escolhas$ = merge(servicos.valueChanges, data.valueChanges).pipe(
      startWith(null),
      map(() => [servicos.value, data.value]),
      distintos(),
    );
    return this.fontes.logado$.pipe(
      switchMap((logado) =>
        logado ? escolhas$.pipe(switchMap(() => this.buscar())) : of<ListaHorarios>(null),
      ),
    );
  }

  private buscar(): Observable<ListaHorarios> {
    const { horario, data, servicos } = this.formulario.controls;
    const busca = this.busca() + 1;
    this.busca.set(busca);
    // What was found for other services must not be sent with these.
    this.inicioAnterior = horario.value?.valor ?? this.inicioAnterior;
    if (horario.value) horario.setValue(null);
    if (!data.value || !servicos.value?.length) {
      this.inicioAnterior = null;
      return of(null);
    }
    return concat(
      of({ busca, carregando: true }),
      // One search for choices that change together.
      timer(0).pipe(
        switchMap(() => this.obterLista()),
        switchMap((lista) =>
          concat(
            of({ busca, ...lista }),
            timer(ESPERA_ESCOLHA).pipe(
              tap(() => this.escolherAnterior(lista.opcoes)),
              ignoreElements(),
            ),
          ),
        ),
      ),
    );
  }

  private obterLista(): Observable<{ carregando: boolean; opcoes?: OpcaoHorario[] }> {
    const { data, servicos } = this.formulario.getRawValue();
    const { estabelecimento$, podeAgendar$ } = this.fontes;
    return combineLatest([estabelecimento$, podeAgendar$]).pipe(
      switchMap(([estabelecimento, podeAgendar]) => {
        if (!estabelecimento) return of({ carregando: false });
        if (!podeAgendar) return of({ carregando: false, opcoes: [] });
        const { id, horasAntecedenciaAgendamento } = estabelecimento;
        return this.horarios.obterOpcoesHorarios(id, data, servicos).pipe(
          map((opcoes) => ({
            carregando: false,
            opcoes: horariosComAntecedencia(
              opcoes,
              data!,
              this.i18n.obterHorarioAtual(),
              horasAntecedenciaAgendamento,
              this.i18n.TIMEZONE,
            ),
          })),
        );
      }),
    );
  }

  private escolherAnterior(opcoes: OpcaoHorario[] | undefined): void {
    const { horario } = this.formulario.controls;
    const anterior = opcoes?.find(({ valor }) => valor === this.inicioAnterior);
    this.inicioAnterior = null;
    if (anterior && !horario.value) horario.setValue(anterior);
  }
}
