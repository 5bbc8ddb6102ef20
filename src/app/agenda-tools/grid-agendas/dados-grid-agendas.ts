/*
 * Turns the form's day and choice of agendas into the columns and rows of the grid. The form
 * values meet the establishment and the options in dados$, colunasEscolhidas makes columns of
 * them, obterGrade opens the streams behind those columns, and montarGrade joins the answers into
 * rows. The constructor writes to the same agendas control that escolhidas$ reads, so a choice
 * passes through it again until it is in its normal form. The order of the fields matters: dados$
 * and podeVerFinanceiro() use the streams declared above them while the object is being built.
 */
import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import {
  combineLatest,
  connect,
  debounceTime,
  delay,
  distinctUntilChanged,
  filter,
  map,
  merge,
  of,
  skipUntil,
  startWith,
  switchMap,
  take,
  takeUntil,
  throttleTime,
  type Observable,
} from 'rxjs';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { SituacoesComanda } from '../../core/enums/comanda';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { HojeService } from '../../core/time/hoje.service';
import { iguais } from '../../core/utils/diff-objetos';
import { FormUtils } from '../../core/utils/form-utils';
import { mudanca } from '../../core/utils/mudanca';
import { escolha } from '../../forms/escolha';
import { RegistrosAgendaService } from '../../scheduling/registros-agenda.service';
import type { Comanda } from '../../tabs/comanda.model';
import { GestaoComandasService } from '../../tabs/gestao-comandas.service';
import {
  colunasEscolhidas,
  montarGrade,
  normalizarEscolha,
  type ColunaAgenda,
  type Grade,
  type ItemGrade,
} from './grid-agendas.rules';

/** One grid for what arrives together. */
const PAUSA = 20;
/** Who presses the arrows several times wants the last day only. */
const PAUSA_ESCOLHA = 200;
/** Under somebody's finger the grid changes no more often. */
const JANELA = 5_000;

type Escolhidas = (string | true)[] | null;

/** What the grid shows, and what the person may do with it. */
@Injectable()
export class DadosGridAgendas {
  private readonly registros = inject(RegistrosAgendaService);
  private readonly comandas = inject(GestaoComandasService);
  private readonly formatar = inject(FormatarDados);
  private readonly formUtils = inject(FormUtils);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);

  readonly formulario = new FormGroup({
    data: new FormControl<string | null>(inject(HojeService).hoje()),
    agendas: escolha<(string | true)[]>([true]),
  });

  private readonly e$ = this.permissoes.obterEstabelecimentoTela();
  private readonly opcoes$ = this.profissionais.obterOpcoesAgenda(true);
  private readonly comComandas$ = this.permissoes.funcionalidadeHabilitada(
    Funcionalidades.comandas,
  );
  /** In the order of the columns. */
  private readonly escolhidas$ = mudanca<Escolhidas>(
    this.formulario.controls.agendas,
    true,
    true,
    false,
  ).pipe(distinctUntilChanged<Escolhidas>(iguais));
  private readonly data$ = mudanca<string | null>(this.formulario.controls.data, true);

  readonly dados$ = this.formUtils.combineLatestObj(
    {
      e: this.e$,
      completo: combineLatest([this.opcoes$, this.data$]).pipe(
        map(([opcoes, data]) => !!opcoes.length && !!data),
      ),
      semAgenda: this.opcoes$.pipe(map((opcoes) => !this.profissionais.primeiraAgenda(opcoes))),
      grade: combineLatest([
        this.e$,
        this.opcoes$,
        this.escolhidas$,
        this.data$,
        this.comComandas$,
      ]).pipe(
        debounceTime(PAUSA_ESCOLHA),
        switchMap(([e, opcoes, escolhidas, data, comComandas]) => {
          // Without an establishment or a day there is nothing to ask for. Because this runs
          // inside switchMap, the streams of the former choice have been left by then.
          if (!e || !data) return of(null);
          // The weekday is put into the label for the week of a single agenda; several agendas
          // side by side carry just their names.
          const colunas = colunasEscolhidas(opcoes, escolhidas, data, (dia) =>
            this.formatar.formatarData(dia, 'EEE - dd / MMM'),
          );
          // obterGrade lets no null through, so without this first null the columns of the former
          // day or choice would stay on screen until the new ones have answered.
          return this.obterGrade(e, colunas, comComandas).pipe(startWith(null));
        }),
      ),
      financeiro: this.podeVerFinanceiro(),
    },
    true,
    PAUSA,
  );

  constructor() {
    const { agendas } = this.formulario.controls;
    // New options put the choice back to all: colunasEscolhidas does not check chosen ids against
    // the options, and one that is gone would get a column without a name.
    this.opcoes$.pipe(takeUntilDestroyed()).subscribe(() => agendas.setValue([true]));
    this.escolhidas$.pipe(takeUntilDestroyed()).subscribe((escolhidas) => {
      const normal = normalizarEscolha(escolhidas);
      // Writing back makes escolhidas$ emit again, and this comparison ends the loop: [true, 'a']
      // becomes ['a'], and on the second pass "a" equals "a". Null gives undefined here, which
      // differs from "true", so it is replaced by [true].
      if (normal.join() !== escolhidas?.join()) agendas.setValue(normal);
    });
  }

  private obterGrade(
    e: string,
    colunas: ColunaAgenda[],
    comComandas: boolean,
  ): Observable<Grade | null> {
    // The week of one agenda has seven different dates, several agendas side by side share one.
    // That decides which of the two queries fits.
    const variosDias = new Set(colunas.map(({ data }) => data)).size > 1;
    // A null list of records stays null, so that montarGrade holds back the grid. Tabs are asked
    // for by day and not by agenda, hence the filter; a tab with two agendas stands in both
    // columns.
    const itens = colunas.map(({ agenda, data }) =>
      combineLatest([
        variosDias
          ? this.registros.obterAgendaData(e, agenda, data, false)
          : this.registros.obterAgendaDataEntreOutras(e, agenda, data),
        comComandas
          ? this.comandas.obterComandasDia({ data, situacao: SituacoesComanda.Aberta })
          : of([]),
      ]).pipe(
        map(
          ([linhas, comandas]): ItemGrade[] | null =>
            linhas && [
              ...linhas,
              ...comandas
                .filter(({ agendas }) => agendas?.includes(agenda))
                .map((comanda) => this.itemComanda(comanda)),
            ],
        ),
      ),
    );
    // combineLatest of an empty list would complete without a value and leave the grid at null;
    // of([]) gives a grid with no columns instead.
    return (itens.length ? combineLatest(itens) : of([])).pipe(
      debounceTime(PAUSA),
      map((prontos) => montarGrade(colunas, prontos)),
      filter((grade) => !!grade),
      connect((grade$) => {
        // What the device kept comes first, and the server's answers right after it.
        const aberta$ = grade$.pipe(take(1), delay(JANELA));
        // For five seconds after the first grid changes pass at once, later ones are gathered.
        // Grids at 0, 1 and 3 s are shown as they come; of those at 6, 7 and 9 s the last one is
        // shown at 11 s. connect gives these branches one shared subscription to the source.
        return merge(
          grade$.pipe(takeUntil(aberta$)),
          grade$.pipe(
            skipUntil(aberta$),
            throttleTime(JANELA, undefined, { leading: false, trailing: true }),
          ),
        );
      }),
    );
  }

  /**
   * The tab takes the row of its dataCadastro. The format must be "HH:mm" with leading zeros, as
   * montarGrade sorts times as text.
   */
  private itemComanda(comanda: Comanda): ItemGrade {
    const horario = this.formatar.formatarData(comanda.dataCadastro, 'HH:mm');
    return { id: comanda.id, tipo: 'comanda', horario, registro: comanda };
  }

  /** Of one agenda also its professional may see them, of several only administrators. */
  private podeVerFinanceiro(): Observable<boolean> {
    return combineLatest([
      this.permissoes.funcionalidadeHabilitada(Funcionalidades.financeiroTotalDiarioAgenda),
      this.profissionais.possuiPermissao(PermissoesProfissional.agendaPodeVisualizarSuaComissao),
      this.escolhidas$.pipe(
        switchMap((escolhidas) => {
          // ['a'] asks for 'a'; ['a', 'b'], [true] and null ask with null. switchMap drops an
          // answer that belongs to the former choice.
          const [agenda, outra] = escolhidas ?? [];
          return this.permissoes.possuiPermissaoAgendas(
            !outra && typeof agenda === 'string' ? agenda : null,
          );
        }),
      ),
    ]).pipe(map((todas) => todas.every(Boolean)));
  }
}
