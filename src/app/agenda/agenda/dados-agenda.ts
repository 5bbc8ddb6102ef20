/*
 * Turns the choices in a form into what the agenda shows. The address, the current day and the
 * list of agendas write to the form; its values become a filter, and the filter decides which
 * records are read and which permissions are asked for. All of it leaves as one object through
 * dados$. A new filter drops the reading of the former one, and a failed reading is reported as a
 * state, so the page stays usable.
 */
import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import {
  BehaviorSubject,
  catchError,
  combineLatest,
  distinctUntilChanged,
  map,
  of,
  pairwise,
  startWith,
  switchMap,
  take,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesProfissional } from '../../core/enums/profissional';
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { HojeService } from '../../core/time/hoje.service';
import { compartilhar } from '../../core/utils/fluxos';
import { FormUtils } from '../../core/utils/form-utils';
import { mudanca } from '../../core/utils/mudanca';
import type { Opcao } from '../../core/utils/opcao.model';
import { propor } from '../../forms/escolha';
import type { RegistroAgenda } from '../../scheduling/horario.model';
import { linhasPartidas } from '../../scheduling/registros-agenda.rules';
import { RegistrosAgendaService } from '../../scheduling/registros-agenda.service';
import { montarFiltro, type Filtro } from './filtro-agenda.rules';

const PAUSA = 20;
/** Who taps through the days reads the one where he stops; a single tap waits for nothing. */
const RAJADA = 400;
/**
 * Every tap within 400 ms of the one before waits this long. At 90 ms apart only the last of them
 * is read; at 300 ms apart each is, as its wait ends before the next tap.
 */
const PAUSA_RAJADA = 200;

/** What the agenda lists, and what the person may do with it. */
@Injectable()
export class DadosAgenda {
  private readonly registros = inject(RegistrosAgendaService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly formUtils = inject(FormUtils);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);

  /**
   * Empty until the constructor fills in the kind of list, the day and an agenda. The kind may be
   * a plain string, as from the address, or an option.
   */
  readonly formulario = new FormGroup({
    tipoFiltro: new FormControl<Opcao | string | null>(null),
    agenda: new FormControl<OpcaoAgenda | null>(null),
    data: new FormControl<string | null>(null),
    cliente: new FormControl<Opcao | null>(null),
  });
  /**
   * Has a value from the start, as combineLatest below would otherwise hold back the first list
   * until somebody asks for a retry.
   */
  readonly tentarNovamente$ = new BehaviorSubject(null);

  private readonly e$ = this.permissoes.obterEstabelecimentoTela();
  private readonly hoje$ = inject(HojeService).hoje$;
  private readonly agendas$ = this.profissionais.obterOpcoesAgenda(true);

  /** Not before there is an agenda to choose. */
  private readonly filtro$ = this.agendas$.pipe(
    take(1),
    switchMap(() =>
      combineLatest([this.e$, mudanca<typeof this.formulario.value>(this.formulario, true)]),
    ),
    map(([e, valores]) => montarFiltro(e, valores as Required<typeof valores>)),
    compartilhar(),
  );
  /**
   * So far back that the first choice is never taken for a quick one: even at 0 ms the distance is
   * 400, which is not below RAJADA.
   */
  private ultimaEscolha = -RAJADA;
  /**
   * Null lines without a failure mean that the list is still to come; an empty array means that
   * there is nothing to show. The null goes out at once for each filter, also during the pause, so
   * the lines of another day do not linger. The error is caught inside the outer switchMap: caught
   * outside, it would end the stream, and neither a new filter nor a retry would read again.
   */
  private readonly horarios$ = combineLatest([this.filtro$, this.tentarNovamente$]).pipe(
    switchMap(([filtro]) =>
      this.aoParar().pipe(
        switchMap(() => this.obterHorariosFiltro(filtro)),
        startWith(null),
        map((linhas) => ({ linhas: linhas && linhasPartidas(linhas), falhou: false })),
        catchError((erro) => {
          console.error('horarios$', erro);
          return of({ linhas: null, falhou: true });
        }),
      ),
    ),
  );

  /**
   * Where a permission depends on the agenda, the value true, which names no single agenda, is
   * passed on as null.
   */
  readonly dados$ = this.formUtils.combineLatestObj(
    {
      filtro: this.filtro$,
      agendas: this.agendas$,
      semAgenda: this.agendas$.pipe(map((agendas) => !this.profissionais.primeiraAgenda(agendas))),
      hoje: this.hoje$,
      /** Somebody may be taken off the staff while the page is open. */
      daEquipe: this.permissoes.possuiPermissaoEstabelecimento(),
      horarios: this.horarios$,
      feriado: this.doFiltro(({ estabelecimento, data }) =>
        this.estabelecimentos.obterFeriado(estabelecimento, data),
      ),
      mostrarMesTodoCalendario: this.e$.pipe(
        switchMap((e) => this.estabelecimentos.obterEstabelecimento(e)),
        map((e) => !!e?.mostrarMesTodoCalendario),
      ),
      permissaoAgenda: this.doFiltro(({ agenda }) =>
        this.permissoes.possuiPermissaoAgendas(agenda === true ? null : agenda),
      ),
      permissaoAgendarHorarios: this.doFiltro(({ agenda }) =>
        this.profissionais.possuiPermissaoAgendamento(
          PermissoesProfissional.agendaPodeAgendarHorarios,
          agenda === true ? null : agenda,
        ),
      ),
      permissaoDisponibilizar: this.profissionais.possuiPermissao(
        PermissoesProfissional.agendaPodeIndisponibilizarHorarios,
      ),
      entradasSaidasProfissional: this.profissionais.possuiPermissao(
        PermissoesProfissional.financeiroEntradasSaidasLancamento,
      ),
      pgtoAgendas: this.permissoes.funcionalidadeHabilitada(
        Funcionalidades.financeiroExtratoPgtoAgendas,
      ),
      lancamentoPagamentoAgenda: this.profissionais.possuiPermissao(
        PermissoesProfissional.financeiroLancamentoPagamentoAgenda,
      ),
    },
    false,
    PAUSA,
  );

  /**
   * These subscriptions are made here because inject and takeUntilDestroyed without an argument
   * need an injection context. They end with the page that provides this class.
   */
  constructor() {
    const { paramMap } = inject(ActivatedRoute);
    // paramMap brings all parameters whenever one changes; comparing the single value keeps a new
    // agenda in the address from resetting the kind of list and the day.
    const daRota = (nome: string) =>
      paramMap.pipe(
        map((parametros) => parametros.get(nome)),
        distinctUntilChanged(),
      );
    const { agenda, data } = this.formulario.controls;

    // The establishment is listened to only for its changes: another one sets the list back to the
    // kind in the address and to today. Just one value of today is taken, since otherwise each
    // midnight would overwrite a day that somebody chose.
    combineLatest([daRota('tipoFiltro'), this.e$])
      .pipe(
        switchMap(([tipo]) =>
          this.hoje$.pipe(
            take(1),
            map((hoje) => ({ tipo, hoje })),
          ),
        ),
        takeUntilDestroyed(),
      )
      .subscribe(({ tipo, hoje }) =>
        this.formulario.patchValue({ tipoFiltro: tipo ?? 'data', data: hoje }),
      );
    // Left on today it shows the new day after midnight; a day that somebody chose stays.
    this.hoje$.pipe(pairwise(), takeUntilDestroyed()).subscribe(([ontem, hoje]) => {
      // At the change from the 10th to the 11th, a form on the 10th moves and one on the 20th does
      // not. pairwise needs two values, so the first day sets nothing here.
      if (data.value === ontem) data.setValue(hoje);
    });
    // The mark of a person's choice is cleared only when the address brings another agenda. A mere
    // change in the list of agendas runs the inner stream again and leaves the mark, so the choice
    // can be kept.
    daRota('agenda')
      .pipe(
        tap(() => agenda.markAsPristine()),
        switchMap((id) => this.agendas$.pipe(map((agendas) => ({ id, agendas })))),
        takeUntilDestroyed(),
      )
      .subscribe(({ id, agendas }) => {
        const com = (procurado: unknown) => agendas.find(({ valor }) => valor === procurado);
        // An id that is missing from the address or not among the options finds nothing, and the
        // first agenda is proposed in its place.
        propor(agenda, agendas, com(id) ?? com(this.profissionais.primeiraAgenda(agendas)));
      });
  }

  /**
   * Notes the time of the call, so it must run once for each choice; a retry counts as one too.
   * What it returns emits a single time, and a newer filter cancels it while it waits.
   */
  private aoParar(): Observable<unknown> {
    const agora = performance.now();
    // Measured from the previous choice, not from the last one that was read, so a long run of
    // taps stays quick to its end.
    const rapida = agora - this.ultimaEscolha < RAJADA;
    this.ultimaEscolha = agora;
    return rapida ? timer(PAUSA_RAJADA) : of(null);
  }

  private obterHorariosFiltro(filtro: Filtro): Observable<RegistroAgenda[] | null> {
    const { estabelecimento: e, agenda, data, cliente } = filtro;
    // An empty list and not null, which the page would take for one that is still loading.
    if (!filtro.completo) return of([]);
    switch (filtro.tipoFiltro) {
      case 'data':
        // The assertions on agenda and day rest on the check of completo above, so it has to stay
        // ahead of the switch.
        return this.registros.obterAgendaData(e, agenda!, data!);
      case 'novasMensagens':
        // This kind and those below take the agenda as the filter has it, without asserting that
        // there is one.
        return this.registros.obterAgendaNovasMensagens(e, agenda);
      case 'maisRecentes':
        return this.registros.obterAgendaAgendamentosMaisRecentes(e, agenda);
      case 'alteracoesClientes':
        return this.registros.obterAgendaAgendamentosAlteracoesClientes(e, agenda);
      case 'proximosAgendamentos':
        return this.registros.obterAgendaProximosAgendamentos(e, agenda);
      case 'cliente':
        return this.registros.obterAgendaCliente(e, agenda, cliente);
      default:
        // A kind without a case of its own shows an empty list, not a failure.
        return of([]);
    }
  }

  /**
   * For values that depend on the filter: a new one drops the stream of the former, so an answer
   * for a day already left cannot arrive late.
   */
  private doFiltro<T>(ler: (filtro: Filtro) => Observable<T>): Observable<T> {
    return this.filtro$.pipe(switchMap(ler));
  }
}
