/*
 * Holds the form in which a booking is repeated: a start, a count, months and weekday rows go in,
 * and one editable row per generated session comes out. abrir supplies the booking whose times
 * prefill new weekday rows. acompanhar passes each valid state of config through gerarSessoes, and
 * mostrar puts the result into sessoes in place of the old rows. The summary is counted from those
 * rows as they stand, hand edits included.
 */
import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormArray, FormControl, FormGroup, Validators } from '@angular/forms';
import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { parseISO } from 'date-fns/parseISO';
import { combineLatest, filter, map, type Observable, startWith } from 'rxjs';
import { FrequenciaAgendamento } from '../../core/enums/agendamento';
import { HojeService } from '../../core/time/hoje.service';
import { mudanca } from '../../core/utils/mudanca';
import { escolha, valoresGravados } from '../../forms/escolha';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { camposSessao, horario } from '../campos-sessao/campos-sessao.component';
import {
  calcularResumo,
  type ConfigRepeticao,
  gerarSessoes,
  type SessaoRepeticao,
} from './sessoes.rules';

type Config = ConfigRepeticao & { prontuario: boolean };

/** What is repeated when, and the sessions that come of it, each of which can be changed or dropped. */
@Injectable()
export class FormularioRepeticao {
  private readonly hoje = toSignal(inject(HojeService).hoje$, { requireSync: true });

  /**
   * meses starts as null and is required, so the group is invalid and generates nothing until a
   * month is chosen. An empty horarios does not make it invalid; it just yields no sessions.
   */
  readonly config = new FormGroup({
    inicio: new FormControl<string | null>(null, Validators.required),
    quantidade: new FormControl<number | null>(1, [Validators.required, Validators.min(0)]),
    prontuario: new FormControl(false),
    frequencia: escolha<FrequenciaAgendamento>(FrequenciaAgendamento.Semanal, Validators.required),
    /** Adds a row with each choice, and is empty again. */
    dias: escolha<number>(),
    horarios: new FormArray<FormGroup>([]),
    meses: escolha<string[]>(null, Validators.required),
  });
  readonly sessoes = new FormArray<FormGroup>([]);
  readonly formulario = new FormGroup({ config: this.config, sessoes: this.sessoes });

  readonly linhasHorarios = toSignal(linhas(this.config.controls.horarios), { initialValue: [] });
  readonly linhasSessoes = toSignal(linhas(this.sessoes), { initialValue: [] });
  /**
   * While a session is half typed and invalid, the last summary stays. It is undefined until a
   * first change passes the filter.
   */
  readonly resumo = toSignal(
    mudanca(this.formulario).pipe(
      filter(() => this.sessoes.length === 0 || this.sessoes.valid),
      map(() => calcularResumo(this.valoresSessoes(), this.valoresConfig().quantidade ?? 0)),
    ),
  );

  private agendamento: Agendamento | null = null;

  constructor() {
    this.config.controls.dias.valueChanges
      .pipe(
        map(() => valoresGravados(this.config)['dias']),
        takeUntilDestroyed(),
      )
      .subscribe((dia) => {
        // Sunday is 0, so the test is for a number and not for truthiness. The reset in
        // adicionarHorario emits once more, and without a number that emission ends here.
        if (typeof dia === 'number') this.adicionarHorario(dia);
      });
  }

  /** The first time it also says from when on it is repeated. */
  abrir(agendamento: Agendamento): void {
    const primeira = !this.agendamento;
    this.agendamento = agendamento;
    if (!primeira) return;
    // The later of the booking's day and today counts, plus one day: a booking of 2024-03-10 seen
    // on 2024-03-04 starts on 2024-03-11, one from the past starts tomorrow. Comparing the strings
    // works because "yyyy-MM-dd" sorts by date.
    const ultimo = agendamento.data > this.hoje() ? agendamento.data : this.hoje();
    this.config.patchValue({ inicio: format(addDays(parseISO(ultimo), 1), 'yyyy-MM-dd') });
  }

  /** Makes the sessions anew with each change; what was changed in one of them is gone then. */
  acompanhar(deixarFora$: Observable<(sessao: SessaoRepeticao) => boolean>): void {
    // Nothing is made before deixarFora$ has emitted; startWith spares waiting for a change of the
    // form as well. takeUntilDestroyed without an argument requires that acompanhar is called in
    // an injection context, such as a constructor.
    combineLatest([deixarFora$, mudanca(this.config, true).pipe(startWith(null))])
      .pipe(
        filter(() => this.config.valid),
        takeUntilDestroyed(),
      )
      .subscribe(([deixarFora]) => this.mostrar(gerarSessoes(this.valoresConfig(), deixarFora)));
  }

  valoresConfig(): Config {
    return valoresGravados(this.config) as unknown as Config;
  }

  valoresSessoes(): SessaoRepeticao[] {
    return this.sessoes.getRawValue() as SessaoRepeticao[];
  }

  private adicionarHorario(dia: number): void {
    const { inicio = null, duracao = null } = this.agendamento ?? {};
    this.config.controls.horarios.push(
      new FormGroup({
        dia: new FormControl(dia),
        horario: horario(inicio),
        duracao: horario(duracao),
      }),
    );
    this.config.controls.dias.reset();
  }

  private mostrar(sessoes: SessaoRepeticao[]): void {
    // The rows are swapped silently and announced once at the end, otherwise the signals would be
    // recomputed for each row.
    this.sessoes.clear({ emitEvent: false });
    for (const sessao of sessoes) {
      const linha = new FormGroup({ mes: new FormControl(sessao.mes), ...camposSessao(sessao) });
      this.sessoes.push(linha, { emitEvent: false });
    }
    this.sessoes.updateValueAndValidity();
  }
}

/**
 * FormArray keeps one and the same controls array, so without the copy the signal would see an
 * equal value and not notify.
 */
const linhas = (lista: FormArray<FormGroup>) =>
  lista.valueChanges.pipe(map(() => [...lista.controls]));
