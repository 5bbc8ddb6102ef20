/*
 * Prepares the streams that the booking section's template shows, and finds the agendas that have
 * no opening hours. Reads that need the establishment are computed signals that hold a stream, so
 * another establishment gives another stream; agendas$ and modelos$ take no id and are set up
 * once. The opening hours are used twice: as a described list, and together with the agendas in
 * semHorario$.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { combineLatest, map, switchMap } from 'rxjs';
import { ProntuariosService } from '../../../clients/prontuarios.service';
import { AgendasService } from '../../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { FormatarDados } from '../../../core/format/formatar-dados';
import { InfoCidadesComponent } from '../../../platform/widgets/info-cidades.component';
import { InfoAgendasComponent } from '../../../scheduling/widgets/info-agendas.component';
import { InfoServicosComponent } from '../../../scheduling/widgets/info-servicos.component';
import { agendasSemHorario, descreverHorarios } from '../horarios-semana.rules';
import { Secao, SECAO } from '../secao';
import { LinhaServicoComponent } from './linha-servico.component';

/** What is booked, with whom and when. */
@Component({
  selector: 'app-secao-agendamentos',
  imports: [
    AsyncPipe,
    InfoAgendasComponent,
    InfoCidadesComponent,
    InfoServicosComponent,
    LinhaServicoComponent,
    SECAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './secao-agendamentos.component.html',
  styleUrl: '../painel.css',
})
export class SecaoAgendamentosComponent extends Secao {
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly formatar = inject(FormatarDados);

  protected readonly agendas$ = inject(AgendasService).obterAgendas();
  protected readonly modelos$ = inject(ProntuariosService).obterModelos();
  /**
   * The signal holds the stream, not the services, and is worked out again when the id changes,
   * not at every change of dados.
   */
  protected readonly servicos = computed(() =>
    this.estabelecimentos.obterServicos(this.estabelecimento()),
  );
  protected readonly etapas = computed(() =>
    this.estabelecimentos.obterEtapasServicos(this.estabelecimento()),
  );
  /**
   * The names of the days are asked for each time hours arrive, not once at the start.
   */
  protected readonly horarios = computed(() =>
    this.estabelecimentos
      .obterHorariosAtendimento(this.estabelecimento())
      .pipe(map((horarios) => descreverHorarios(horarios, this.formatar.diasSemana()))),
  );
  /**
   * Stands below agendas$ and horarios because it reads both while the fields are being set.
   * toObservable gives a stream of streams, and switchMap follows the newest, so hours of a former
   * establishment no longer count. Nothing comes out until both agendas and hours have arrived, so
   * no agenda is reported early.
   */
  protected readonly semHorario$ = combineLatest([
    this.agendas$,
    toObservable(this.horarios).pipe(switchMap((horarios$) => horarios$)),
  ]).pipe(map(([agendas, horarios]) => agendasSemHorario(agendas, horarios)));

  /** Services whose specialisations are shown, by id. */
  protected readonly mostrar = signal<Record<string, boolean>>({});
}
