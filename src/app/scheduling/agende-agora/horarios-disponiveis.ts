import { inject } from '@angular/core';
import {
  combineLatest,
  concat,
  ignoreElements,
  map,
  merge,
  of,
  switchMap,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import type { Estabelecimento } from '../../core/establishment/estabelecimento.model';
import { I18N } from '../../core/tokens';
import { AgendamentosService } from '../agendamentos.service';
import type { OpcaoHorario } from '../horario.model';
import { acompanhar } from './formulario-agendamento';
import type { FormularioAgendamento } from './solicitacao-agendamento.model';
import { horariosComAntecedencia } from './solicitacao.rules';

/** The times on offer; null while there is no day or no service to look for. */
export type ListaHorarios = { carregando: boolean; opcoes?: OpcaoHorario[] } | null;

interface Fontes {
  logado$: Observable<boolean>;
  estabelecimento$: Observable<Estabelecimento | null>;
  podeAgendar$: Observable<boolean>;
}

/** One search for a burst of choices. */
const ESPERA_BUSCA = 500;
/** The picker takes the new times first. */
const ESPERA_ESCOLHA = 500;

/** Looks for the free times whenever the day or the services change, and keeps the chosen time while it is offered. */
export class HorariosDisponiveis {
  private readonly agendamentos = inject(AgendamentosService);
  private readonly i18n = inject(I18N);

  /** The start that was chosen before the search that is under way. */
  private inicioAnterior: string | null = null;

  constructor(
    private readonly formulario: FormularioAgendamento,
    private readonly fontes: Fontes,
  ) {}

  obterHorariosDisponiveis(): Observable<ListaHorarios> {
    const { servicos, data } = this.formulario.controls;
    return this.fontes.logado$.pipe(
      switchMap((logado) =>
        logado ? merge(acompanhar(servicos), acompanhar(data)).pipe(map(() => true)) : of(false),
      ),
      switchMap((buscar) => (buscar ? this.buscar() : of(null))),
    );
  }

  private buscar(): Observable<ListaHorarios> {
    const { horario, data, servicos } = this.formulario.controls;
    // What was found for other services must not be sent with these.
    this.inicioAnterior = horario.value?.valor ?? this.inicioAnterior;
    if (horario.value) horario.setValue(null);
    if (!data.value || !servicos.value?.length) {
      this.inicioAnterior = null;
      return of(null);
    }
    return concat(
      of({ carregando: true }),
      timer(ESPERA_BUSCA).pipe(
        switchMap(() => this.obterLista()),
        switchMap((lista) =>
          concat(
            of(lista),
            timer(ESPERA_ESCOLHA).pipe(
              tap(() => this.escolherAnterior(lista.opcoes)),
              ignoreElements(),
            ),
          ),
        ),
      ),
    );
  }

  private obterLista(): Observable<NonNullable<ListaHorarios>> {
    const { data, servicos } = this.formulario.getRawValue();
    const { estabelecimento$, podeAgendar$ } = this.fontes;
    return combineLatest([estabelecimento$, podeAgendar$]).pipe(
      switchMap(([estabelecimento, podeAgendar]) => {
        if (!estabelecimento) return of({ carregando: false });
        if (!podeAgendar) return of({ carregando: false, opcoes: [] });
        const { id, horasAntecedenciaAgendamento } = estabelecimento;
        return this.agendamentos.obterOpcoesHorarios(id, data, servicos).pipe(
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
