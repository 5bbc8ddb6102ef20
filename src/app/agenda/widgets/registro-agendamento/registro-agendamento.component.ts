/*
 * Shows one line of the agenda, which is either handed in ready by the parent or read from the id
 * of a booking. Both sources meet in one computed signal, so what is drawn need not know where the
 * line came from. Switches given by the parent decide which parts appear.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { of, switchMap } from 'rxjs';
import { InfoComandaComponent } from '../../../tabs/widgets/info-comanda.component';
import { aSuaVez } from '../../../core/display/a-sua-vez';
import { noEstabelecimentoAtual } from '../../../core/display/info-card';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { SituacoesAgendamentoCores } from '../../../core/enums/agendamento';
import { InfoPacoteComponent } from '../../../finance/widgets/info-pacote.component';
import { AgendamentosService } from '../../../scheduling/agendamentos.service';
import type { LinhaAgendamentos } from '../../../scheduling/horario.model';
import { ehEtapa } from '../../../scheduling/etapas.rules';
import { linhasAgendamentos } from '../../../scheduling/registros-agenda.rules';
import { InfoAgendasComponent } from '../../../scheduling/widgets/info-agendas.component';
import { InfoConfirmacaoPresencaComponent } from '../../../scheduling/widgets/info-confirmacao-presenca.component';
import { InfoInformativosAgendamentoComponent } from '../../../scheduling/widgets/info-informativos-agendamento.component';
import { InfoServicosComponent } from '../../../scheduling/widgets/info-servicos.component';
import { DadosLinhasService, juntarNomes } from '../../dados-linhas.service';
import { AcoesAgendamentoComponent } from './acoes-agendamento.component';
import { ClienteAgendamentoComponent } from './cliente-agendamento.component';

/**
 * A booking with all that the staff does with it:
 *
 *     <app-registro-agendamento [agendamento]="id" />
 */
@Component({
  selector: 'app-registro-agendamento',
  imports: [
    AcoesAgendamentoComponent,
    ClienteAgendamentoComponent,
    InfoAgendasComponent,
    InfoComandaComponent,
    InfoConfirmacaoPresencaComponent,
    InfoInformativosAgendamentoComponent,
    InfoPacoteComponent,
    InfoServicosComponent,
    NgTemplateOutlet,
    UtilsFormatarDataPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './registro-agendamento.component.html',
  styleUrls: ['../linhas.css', './registro-agendamento.component.css'],
  host: { '[class.continua]': '(reg()?.parte ?? 1) > 1' },
})
export class RegistroAgendamentoComponent {
  private readonly agendamentos = inject(AgendamentosService);

  /**
   * Used as long as no booking has been read by id. A line whose `parte` is 2 or more gives the
   * host the class `continua`; a missing `parte` counts as 1 and does not.
   */
  readonly registro = input<LinhaAgendamentos | null>();
  /** In place of the row: the id of a booking, which is read. */
  readonly agendamento = input<string | null>();
  /** The day above the start, in place of the end below it. */
  readonly mostrarData = input(true, { transform: booleanAttribute });
  /**
   * The transform lets a parent write the bare attribute for true, and takes the text "false" as
   * false.
   */
  readonly mostrarCliente = input(true, { transform: booleanAttribute });
  readonly mostrarAgenda = input(false, { transform: booleanAttribute });

  /**
   * Supplies the establishment, so that callers pass only the id.
   */
  private readonly obter = noEstabelecimentoAtual((e, id) =>
    this.agendamentos.obterAgendamento(e, id),
  );
  /**
   * Without an id this gives null and reads nothing. When the id changes, `switchMap` drops the
   * earlier read, so an old booking cannot arrive after the new one.
   */
  private readonly lido = toSignal(
    toObservable(this.agendamento).pipe(switchMap((id) => (id ? this.obter(id) : of(null)))),
  );
  /**
   * A booking that was read wins over `registro`. It goes through the same function as the lists
   * do, as a list of one whose first line is taken. Before the first read ends the result is
   * `registro`, which may be missing too, so users of this signal must allow for null and
   * undefined.
   */
  protected readonly reg = computed(() => {
    const lido = this.lido();
    return lido ? linhasAgendamentos([lido])[0] : this.registro();
  });

  protected readonly dados = toSignal(inject(DadosLinhasService).dados$);
  protected readonly mostrarAcoes = aSuaVez();
  /**
   * A template reaches only members of its class, so these imports are repeated as fields.
   */
  protected readonly ehEtapa = ehEtapa;
  protected readonly juntarNomes = juntarNomes;
  protected readonly cores = SituacoesAgendamentoCores;
}
