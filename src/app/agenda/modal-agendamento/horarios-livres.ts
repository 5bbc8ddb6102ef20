import { inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import {
  BehaviorSubject,
  debounceTime,
  distinctUntilChanged,
  EMPTY,
  filter,
  first,
  firstValueFrom,
  map,
  merge,
  type Observable,
  of,
  startWith,
  Subject,
  switchMap,
  take,
} from 'rxjs';
import { ModaisService } from '../../core/dialogs/modais.service';
import { comLimite } from '../../core/utils/com-limite';
import { diffObjetos } from '../../core/utils/diff-objetos';
import { converterOptionValor } from '../../core/utils/opcoes';
import { horarioDasEtapas, terminarEtapas } from '../../scheduling/etapas.rules';
import type { OpcaoHorario, PeriodoLivre } from '../../scheduling/horario.model';
import type { EtapaAgendamento } from '../../scheduling/agendamento.model';
import { HorariosAgendasService } from '../../scheduling/horarios-agendas.service';
import type { OfertaHorario } from '../../scheduling/visita.rules';
import { FormularioAgendamento } from './formulario-agendamento';
import {
  type Busca,
  duracaoPara,
  mesmaEscolha,
  ofertasDasPartes,
  periodoDigitado,
} from './horarios-livres.rules';
import { ServicosAgendamento } from './servicos-agendamento';

/** Fields that change together, and somebody who types, make one search. */
const PAUSA_BUSCA = 100;
/** Longer than this nobody wonders why "Salvar" does nothing. */
const ESPERA_BUSCA = 2_500;
const PAUSA_AVISO = 500;
/** The person may still be on the way to another time. */
const ESPERA_AVISO = 1_500;

const INDISPONIVEL =
  'Este horário aparenta não estar disponível na agenda, selecione um outro horário de  Início, ou corrija os possíveis conflitos de horários que possam ocorrer!';

/**
 * Looks for the free times of the chosen day and services, and takes end, duration and stages from the chosen one: once
 * for each choice. Others book all day long; what they change makes a new list, and nothing more.
 */
@Injectable()
export class HorariosLivres {
  private readonly horarios = inject(HorariosAgendasService);
  private readonly modais = inject(ModaisService);
  private readonly servicos = inject(ServicosAgendamento);
  private readonly form = inject(FormularioAgendamento);
  private readonly campos = this.form.campos;
  private readonly enviando$ = toObservable(this.form.enviando);

  readonly opcoes = signal<OpcaoHorario[]>([]);
  /** Whether end, duration and stages belong to what is chosen. */
  private readonly respondida$ = new BehaviorSubject<Busca | null>(null);
  /** The chosen start with what follows from it; none where the services do not fit. */
  private escolhido?: OpcaoHorario;
  /** The same, if it was on offer. */
  private oferecido?: OpcaoHorario;
  /**
   * The first times found for a booking that was stored, or could not be saved, or after somebody arranged its stages, leave
   * it as it is.
   */
  private manter: Busca | null = null;
  /** Stages that the search has set, not a person. */
  private etapasAchadas: unknown = null;
  /** The end that is being set is the free time's own. */
  private tomando = false;
  private readonly ocupado$ = new Subject<void>();
  private aviso?: Promise<HTMLIonToastElement>;
  /** For what it stood there. */
  private avisada?: Busca & { termino: string | null };

  constructor() {
    const { servicos, data, inicio, termino, etapas } = this.campos;
    merge(servicos.valueChanges, data.valueChanges, inicio.valueChanges)
      .pipe(
        startWith(null),
        debounceTime(PAUSA_BUSCA),
        map(() => this.busca()),
        distinctUntilChanged((a, b) => !diffObjetos(a, b)),
        switchMap((busca) => this.procurar(busca)),
        takeUntilDestroyed(),
      )
      .subscribe();
    termino.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => {
      if (!this.tomando && !this.servicos.carregando()) this.acertarEtapas();
      this.acertarDuracao();
    });
    etapas.valueChanges
      .pipe(
        filter((atuais) => atuais !== this.etapasAchadas && !this.servicos.carregando()),
        takeUntilDestroyed(),
      )
      .subscribe((etapas) => this.seguirEtapas(etapas));
    this.ocupado$
      .pipe(
        debounceTime(PAUSA_AVISO),
        map(() => this.chaveAviso()),
        distinctUntilChanged(),
        debounceTime(ESPERA_AVISO),
        filter((chave) => chave === this.chaveAviso() && !this.form.enviando()),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.avisar());
    // Else it would stand over the agenda as if the booking had been refused.
    this.enviando$
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(() => void this.aviso?.then((aviso) => aviso.dismiss()).catch(() => undefined));
  }

  /** Call it once the form holds the booking. */
  abrir(): void {
    const { servicos } = this.form.inicial() ?? {};
    if (!servicos?.length || this.form.receita()) return;
    // Its services are looked up first; what somebody adds to them before the times have come is another choice.
    this.campos.servicos.valueChanges
      .pipe(first((achados) => !!achados?.length))
      .subscribe(() => (this.manter = this.busca()));
  }

  /** Waits for the times of the last choice; false when they do not come, or nothing was chosen yet. */
  async pronto(): Promise<boolean> {
    const { data, servicos } = this.busca();
    if (!this.servicos.carregando() && !(data && servicos.length)) return false;
    const chegaram = this.respondida$.pipe(
      filter((respondida) => !diffObjetos(respondida, this.busca())),
      map(() => true),
    );
    return comLimite(firstValueFrom(chegaram), ESPERA_BUSCA, false);
  }

  /** For a time that was chosen as free: what has to be still free when the booking is written. */
  oferta(): OfertaHorario | undefined {
    const { extras } = this.oferecido ?? {};
    const { data, servicos } = this.busca();
    if (!extras || !data || this.outrasEtapas()) return undefined;
    const { inicio, agendas, etapas } = extras;
    const guardada = this.form.inicial() ?? undefined;
    return { data, servicos, guardada, visita: { inicio, agendas, etapas } };
  }

  /** What somebody arranged himself, the stages or a later end: each part has to be free, too. */
  partes(): OfertaHorario[] {
    const { data, inicio, servicos } = this.busca();
    const { duracao } = this.oferecido?.extras ?? {};
    const etapas = this.campos.etapas.value;
    const ateDepois = !etapas && !!duracao && this.campos.duracao.value! > duracao;
    if (!data || !inicio || !(ateDepois || (etapas && this.outrasEtapas()))) return [];
    const visita = { data, inicio, duracao: this.campos.duracao.value!, etapas };
    return ofertasDasPartes(visita, servicos, this.form.inicial() ?? undefined);
  }

  /** Whether the person has read that this very time does not seem to be free. */
  avisado(): boolean {
    return !!this.avisada && !diffObjetos(this.avisada, this.buscaComTermino());
  }

  private outrasEtapas(): boolean {
    return diffObjetos(this.escolhido?.extras?.etapas ?? [], this.campos.etapas.value ?? []);
  }

  /** Who does a stage changes who does its service, and when it is done, when the visit begins and ends. */
  private seguirEtapas(etapas: EtapaAgendamento[] | null): void {
    if (!etapas?.length) return;
    this.servicos.seguirEtapas();
    const { inicio, termino } = horarioDasEtapas(etapas);
    this.campos.inicio.setValue(inicio);
    this.campos.termino.setValue(termino);
    this.manter = this.busca();
  }

  private busca(): Busca {
    const { data, inicio } = this.campos;
    return {
      data: data.value,
      inicio: converterOptionValor(inicio.value) as string | null,
      servicos: this.form.servicos,
    };
  }

  private procurar(busca: Busca): Observable<unknown> {
    const { data, inicio, servicos } = busca;
    this.oferecido = undefined;
    const manter = !!this.manter && mesmaEscolha(this.manter, busca);
    const termino = this.campos.termino.value;
    if (!data || !servicos.length) {
      this.opcoes.set([]);
      return EMPTY;
    }
    const buscar = (digitado?: PeriodoLivre) =>
      this.horarios.obterOpcoesHorarios(
        this.form.inicial()?.estabelecimento,
        data,
        servicos,
        digitado && [digitado],
        !digitado,
        this.form.inicial(),
      );
    return buscar().pipe(
      switchMap((livres) => {
        const achado = livres.find(({ valor }) => valor === inicio);
        if (!inicio || achado) return of({ livres, achado, livre: true });
        // It may be wanted all the same: then its end and stages are needed, too. The day's own slots would cut through it.
        return buscar(periodoDigitado(inicio, servicos)).pipe(
          map((todos) => ({
            livres,
            achado: todos.find(({ valor }) => valor === inicio),
            livre: false,
          })),
        );
      }),
      switchMap((achados) => this.aposEnvio().pipe(map(() => achados))),
      map(({ livres, achado, livre }, vez) => {
        this.opcoes.set(livres);
        // A stored booking stands there itself.
        if (!livre && !(manter && this.form.inicial()?.id)) this.ocupado$.next();
        if (vez) return;
        this.manter = null;
        this.escolhido = achado;
        this.oferecido = livre ? achado : undefined;
        if (inicio && !manter) this.tomarHorario(this.campos.termino.value !== termino);
        this.respondida$.next(busca);
      }),
    );
  }

  /** While the booking is saved its form stays as it is; what has come meanwhile counts when nothing was written. */
  private aposEnvio(): Observable<unknown> {
    return this.form.enviando()
      ? this.enviando$.pipe(
          filter((enviando) => !enviando),
          take(1),
        )
      : of(null);
  }

  /** @param digitado the end was typed while the times were on their way: it stays */
  private tomarHorario(digitado: boolean): void {
    const { termino, duracao, etapas } = this.escolhido?.extras ?? {};
    // The stages of another choice must not be saved with this one.
    this.setarEtapas(etapas ?? null);
    if (digitado || !termino || !duracao) {
      this.acertarEtapas();
      return this.acertarDuracao();
    }
    this.tomando = true;
    this.campos.termino.setValue(termino);
    this.tomando = false;
    this.campos.duracao.setValue(duracao);
  }

  /** Else who does the last stage would be free from its old end on. */
  private acertarEtapas(): void {
    const { etapas, termino } = this.campos;
    // Those of another start are about to be replaced.
    if (!termino.value || etapas.value?.[0]?.inicio !== this.busca().inicio) return;
    const ateOFim = terminarEtapas(etapas.value, termino.value);
    if (diffObjetos(ateOFim, etapas.value)) etapas.setValue(ateOFim);
  }

  private setarEtapas(etapas: NonNullable<OpcaoHorario['extras']>['etapas']): void {
    this.etapasAchadas = etapas;
    this.campos.etapas.setValue(etapas);
  }

  /** An end that is not the free time's own makes another duration. */
  private acertarDuracao(): void {
    const { inicio } = this.busca();
    const termino = this.campos.termino.value;
    const opcao = this.escolhido?.valor === inicio ? this.escolhido : undefined;
    if (inicio && termino) this.campos.duracao.setValue(duracaoPara(inicio, termino, opcao));
  }

  private buscaComTermino() {
    return { ...this.busca(), termino: this.campos.termino.value };
  }

  private chaveAviso(): string {
    const { data, inicio } = this.busca();
    return [data, inicio, this.campos.termino.value].join(' ');
  }

  private avisar(): void {
    this.avisada = this.buscaComTermino();
    this.aviso = this.modais.mostrarToast({
      message: INDISPONIVEL,
      duration: 3_000,
      position: 'top',
      color: 'danger',
      mode: 'ios',
      buttons: ['Entendi'],
    });
    this.aviso.catch(() => undefined);
  }
}
