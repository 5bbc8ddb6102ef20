/*
 * Edits a period in which chosen agendas take bookings on certain weekdays, with an optional rule
 * about services. The form drives the rest: the times produce a note on what an open end means,
 * the agendas decide which services are offered, and the services decide whether a rule is needed.
 * The constructor sets up the links between fields, and dados$ brings the record and the options.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { map, startWith, switchMap } from 'rxjs';
import { AgendasService } from '../../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import type { HorarioAtendimento } from '../../../core/establishment/servico.model';
import { FormatarDados } from '../../../core/format/formatar-dados';
import { mudanca } from '../../../core/utils/mudanca';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { exigir } from '../../../forms/regras-campos';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { Validadores } from '../../../forms/validadores';
import { seExistem } from '../se-existem';
import { LinhaDuracaoComponent } from '../linha-duracao.component';

/** When agendas take bookings, and for which services. */
@Component({
  selector: 'app-horarios-atendimento',
  imports: [FormCampoMarcarComponent, IMPORTS_EDICAO, LinhaDuracaoComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './horarios-atendimento.component.html',
})
export class HorariosAtendimentoComponent extends TelaEdicao<HorarioAtendimento> {
  private readonly estabelecimentos = inject(EstabelecimentosService);

  protected readonly dias = inject(FormatarDados).opcoesDiasSemana();
  /**
   * True limits the period to the chosen services; false admits the others and leaves these out.
   */
  protected readonly regras = [
    { valor: true, label: 'Só atende' },
    { valor: false, label: 'Não atende' },
  ];

  readonly formulario = new FormGroup({
    agendas: escolha<string[]>(null, Validators.required),
    dias: escolha<number[]>(null, Validators.required),
    inicio: new FormControl('', Validadores.horasMinutos),
    termino: new FormControl('', Validadores.horasMinutos),
    servicos: escolha<string[]>(),
    atendeServicos: escolha<boolean>(),
  });

  /**
   * valueChanges is silent until something changes, so startWith supplies the note for the
   * untouched form.
   */
  protected readonly notaPeriodo = toSignal(
    this.formulario.valueChanges.pipe(
      startWith(this.formulario.value),
      map(({ inicio, termino }) => {
        // An empty text counts as missing. With '08:00' and no end the note says it runs until
        // midnight; with both times set there is no note.
        if (inicio) return termino ? null : 'Sem término, atende até a meia-noite.';
        return termino
          ? 'Sem início, atende desde a meia-noite.'
          : 'Sem início e término, nenhum horário é aberto!';
      }),
    ),
  );
  protected readonly comServicos = signal(false);
  /**
   * The services are read again when the chosen agendas change, and switchMap drops an answer
   * still on its way for the earlier choice. This uses formulario while the fields are being set,
   * so formulario must stay declared above.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    horario: this.lerRegistro('horario', (id) =>
      this.estabelecimentos.obterHorarioAtendimento(this.estabelecimento, id),
    ),
    agendas: inject(AgendasService).obterOpcoesAgenda(true).pipe(map(seExistem)),
    servicos: mudanca<string[] | null>(this.formulario.controls.agendas, true, true).pipe(
      switchMap((agendas) =>
        this.estabelecimentos.obterOpcoesServicos(this.estabelecimento, agendas),
      ),
    ),
  });

  constructor() {
    super();
    const { inicio, termino } = this.formulario.controls;
    // The rule compares two fields but sits on the end time alone. It is given the control and not
    // its value, so it can be checked against the start as it is later.
    termino.addValidators(Validadores.depoisDe(inicio));
    // A new start can make an unchanged end wrong, or right again, and Angular would not check the
    // end by itself.
    inicio.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe(() => termino.updateValueAndValidity());
    this.formulario.controls.servicos.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((servicos) => this.ajustarValidacaoCampoAtendeServicos(!!servicos?.length));
  }

  /** Chosen services need a rule: only these, or all but these. */
  protected ajustarValidacaoCampoAtendeServicos(comServicos: boolean): void {
    const { atendeServicos } = this.formulario.controls;
    this.comServicos.set(comServicos);
    // The ?? keeps a stored false, which || would turn into true. Null with services becomes true,
    // false stays false, and without services the rule goes back to null. A loaded record keeps
    // its rule whichever of the two fields is filled first.
    atendeServicos.setValue(comServicos ? (atendeServicos.value ?? true) : null);
    // The requirement must go along with the services: left on, the null set above would keep the
    // form invalid.
    exigir(atendeServicos, comServicos);
  }

  protected salvar() {
    // Like the other calls that write, this presumes a selected establishment, whereas the reads
    // above accept that there is none.
    return this.salvarRegistro((horario) =>
      this.estabelecimentos.salvarHorarioAtendimento(this.estabelecimento!, horario),
    );
  }

  protected excluir() {
    return this.excluirRegistro('Você tem certeza que desejá excluir este Horário?', (id) =>
      this.estabelecimentos.excluirHorarioAtendimento(this.estabelecimento!, id),
    );
  }
}
