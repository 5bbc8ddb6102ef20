/*
 * Edits the series of one booking through a form array of pending changes. Stored repetitions come
 * from a query, and the rows are laid over them: a row that deletes a booking hides it from the
 * list, and a row that adds one occupies its day for later repetitions. Additions and deletions
 * both pass through mostrar, which rebuilds the sorted rows. salvar asks about payments and
 * conflicts, hands the rows to the saving service, empties them, waits for the server's list to
 * catch up and then queries again.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormArray, FormControl, FormGroup } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, copyOutline, flash, removeOutline, trashOutline } from 'ionicons/icons';
import { combineLatest, firstValueFrom, map, type Observable, switchMap } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { comLoading } from '../../core/dialogs/com-loading';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { AgendasService } from '../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { ConsultasAgendamentosService } from '../../scheduling/consultas-agendamentos.service';
import {
  NADA_EXCLUIDO,
  PagamentosExcluidosService,
} from '../../scheduling/pagamentos-excluidos.service';
import { CamposSessaoComponent, camposSessao } from '../campos-sessao/campos-sessao.component';
import { ConflitosHorarios } from '../conflitos-horarios';
import { vezesAutomaticas } from '../series.rules';
import { avisoSemSaldo } from '../visitas-pacote';
import {
  type AlteracaoReplica,
  excluirReplica,
  mesmoAtendimento,
  mesmoPacote,
  novasReplicas,
  ordenarAlteracoes,
  originalDaSerie,
} from './alteracoes-replica.rules';
import { GravacaoAlteracoes } from './gravacao-alteracoes';
import { perguntarRepeticao } from './perguntar-repeticao';

/** Milliseconds within which the server's list of a client's bookings follows a change. */
const ESPERA_SINCRONIZAR = 15_000;

/** The repetitions of a booking. What is added or deleted waits in a list, until all of it is saved at once. */
@Component({
  selector: 'app-modal-replicar',
  imports: [
    BotaoIconeDirective,
    CamposSessaoComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    IonIcon,
    NavModalComponent,
    NgTemplateOutlet,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
  ],
  providers: [GravacaoAlteracoes],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-replicar.component.html',
  styleUrls: ['../campos-sessao/linhas-sessoes.css', './modal-replicar.component.css'],
})
export class ModalReplicarComponent {
  readonly agendamento = input.required<Agendamento>();
  readonly fechar = input.required<FecharModal<never>>();

  private readonly consultas = inject(ConsultasAgendamentosService);
  private readonly agendas = inject(AgendasService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly conflitos = inject(ConflitosHorarios);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly gravacao = inject(GravacaoAlteracoes);
  private readonly modais = inject(ModaisService);
  private readonly pagamentos = inject(PagamentosExcluidosService);
  private readonly comLoading = comLoading();

  /**
   * The single source of pending changes. The signals below follow its valueChanges, so a change
   * made without an event stays invisible to them until the next one.
   */
  private readonly linhas = new FormArray<FormGroup>([]);
  protected readonly formulario = new FormGroup({ alteracoes: this.linhas });
  protected readonly form = viewChild(FormFormularioDirective);
  /** The rows as they stand in the form. */
  protected readonly alteracoes = toSignal(
    this.linhas.valueChanges.pipe(map(() => [...this.linhas.controls])),
    { initialValue: [] },
  );

  /**
   * Its number has no meaning of its own: raising it makes existentes query again for the same
   * booking.
   */
  private readonly lidas = signal(0);
  /**
   * switchMap drops the running query when the booking or the counter changes, so an older answer
   * can't replace a newer one.
   */
  private readonly existentes = toSignal(
    combineLatest([toObservable(this.agendamento), toObservable(this.lidas)]).pipe(
      switchMap(([agendamento]) => this.obterReplicas(agendamento)),
    ),
    { initialValue: [] },
  );
  /** Those that no change deletes. */
  private readonly mantidos = computed(() => {
    // Rows that add a booking are in here too, but do no harm: their new ids match nothing that is
    // stored.
    const fora = [this.agendamento().id, ...this.alteracoes().map((linha) => valores(linha).id)];
    return this.existentes().filter(({ id }) => !fora.includes(id));
  });
  /**
   * Narrower than mantidos on purpose. A booking under another package isn't shown as a
   * repetition, yet still blocks its day in diasOcupados.
   */
  protected readonly replicas = computed(() =>
    this.mantidos().filter((um) => mesmoPacote(um, this.agendamento())),
  );

  constructor() {
    addIcons({ add, copyOutline, flash, removeOutline, trashOutline });
  }

  /** @param origem a booking, or the row of one that is still to be made */
  protected async replicar(evento: Event, origem: Agendamento | FormGroup): Promise<void> {
    const pedida = await perguntarRepeticao(this.modais, evento);
    if (!pedida) return;
    const { frequencia, quantidade } = pedida;
    const automatico = quantidade === 'automatica';
    // Open-ended repetition still makes a finite number of bookings, worked out from the frequency
    // and the size of the agenda.
    const vezes = automatico
      ? vezesAutomaticas(frequencia, await this.obterTamanhoAgenda())
      : quantidade;
    if (!vezes) return this.modais.alerta('A agenda não informa quantos dias fica aberta!');

    // A row keeps its idBase, since its own id isn't stored yet and could not be read as a base.
    // For a stored booking, excluirReplica would name the original of the series, so idBase is set
    // to the booking that was chosen.
    const modelo: AlteracaoReplica =
      origem instanceof FormGroup
        ? valores(origem)
        : { ...excluirReplica(origem), operacao: 'adicionar', idBase: origem.id };
    // The frequency just chosen replaces the one of the model. The ids are given now and stay with
    // the rows, so a second attempt at saving uses the same ones.
    const novas = novasReplicas(
      { ...modelo, frequencia, automatico },
      vezes,
      await this.diasOcupados(modelo.inicio),
      () => this.bancoDados.gerarNovoId(),
    );
    // The present rows are read back from their controls, so what was typed in them survives the
    // rebuilding.
    if (novas.length) this.mostrar([...this.linhas.controls.map(valores), ...novas]);
    else await this.modais.alerta('Estas datas são feriados ou já possuem este horário!');
  }

  protected excluirAgendamento(agendamento: Agendamento): void {
    this.mostrar([...this.linhas.controls.map(valores), excluirReplica(agendamento)]);
  }

  /**
   * Taking away a deletion brings the booking back into replicas, because mantidos is worked out
   * again from the remaining rows. The position is the one in the form array.
   */
  protected removerAlteracao(posicao: number): void {
    this.linhas.removeAt(posicao);
  }

  protected async descartarAlteracoes(): Promise<void> {
    const pergunta = 'Você tem certeza que deseja descartar estas alterações?';
    if (await this.modais.confirmacao(pergunta)) this.linhas.clear();
  }

  protected async salvar(): Promise<void> {
    // Without deletions there is no payment to look up, and NADA_EXCLUIDO takes the place of the
    // answer.
    const excluidas = this.comOperacao('excluir').map(({ id }) => id);
    const pagos = excluidas.length
      ? await this.comLoading('Consultando pagamentos...', () =>
          this.pagamentos.consultar(excluidas),
        )
      : NADA_EXCLUIDO;
    // The lookup gave nothing, so the question could not tell what becomes of the money; the rows
    // stay for another try.
    if (!pagos) return;
    const pergunta = 'Você tem certeza que deseja realizar estas alterações?' + pagos.aviso;
    // A row has no client, agendas or services. They come from the open booking, while the row's
    // id, day, start and duration win over it.
    const novas = this.comOperacao('adicionar').map((nova) => ({ ...this.agendamento(), ...nova }));
    if (!(await this.conflitos.confirmar(pergunta, novas))) return;
    const gravadas = await this.comLoading('Salvando alterações...', async (mudarMensagem) => {
      const gravadas = await this.gravacao.salvar(
        this.agendamento().estabelecimento,
        this.linhas.controls.map(valores),
        (salvas, total) => mudarMensagem(`Salvando alterações (${salvas} / ${total})...`),
        pagos.aoExcluir,
      );
      // The rows are kept when nothing was saved, so the same changes, with the same ids, can be
      // sent again.
      if (!gravadas) return null;
      // Emptied before the wait, since these changes are stored and must not be sent a second
      // time.
      this.linhas.clear();
      mudarMensagem('Sincronização...');
      // Querying at once could still bring the old list, so the loading message stays up for 15
      // seconds first.
      await new Promise((pronto) => setTimeout(pronto, ESPERA_SINCRONIZAR));
      this.lidas.update((vezes) => vezes + 1);
      return gravadas;
    });
    if (gravadas?.perdidas) {
      await this.modais.alerta(
        `${gravadas.perdidas} repetições não foram criadas: o horário de origem não existe mais!`,
      );
    }
    if (gravadas?.semSaldo) await this.modais.alerta(avisoSemSaldo(gravadas.semSaldo));
  }

  private obterReplicas(agendamento: Agendamento): Observable<Agendamento[]> {
    const { estabelecimento, usuario } = agendamento;
    // A client's bookings are compared by agendas and services, which also finds visits that were
    // never linked as a series. Without a client, just the link to the original is left to go by.
    return usuario
      ? this.consultas
          .consultarAgendamentosClienteReplicar(estabelecimento, usuario)
          .pipe(map((todos) => (todos ?? []).filter((um) => mesmoAtendimento(um, agendamento))))
      : this.consultas.obterReplicasAgendamento(estabelecimento, originalDaSerie(agendamento));
  }

  /** Holidays, and the days that have a booking at this start, or will have one. */
  private async diasOcupados(inicio: string): Promise<(data: string) => boolean> {
    const feriados = await firstValueFrom(
      this.estabelecimentos.obterFeriados(this.agendamento().estabelecimento),
    );
    // Also by a repetition that its package could not pay.
    const ocupados = [
      this.agendamento(),
      ...this.mantidos(),
      ...this.comOperacao('adicionar'),
    ].filter((um) => um.inicio === inicio);
    // The open booking was added by hand above because mantidos leaves it out. A visit at 10:00
    // doesn't block its day for a repetition at 09:00, and a day whose visit is being deleted is
    // free again.
    const dias = new Set([...feriados, ...ocupados].map(({ data }) => data));
    return (data) => dias.has(data);
  }

  private comOperacao(operacao: AlteracaoReplica['operacao']): AlteracaoReplica[] {
    return this.linhas.controls.map(valores).filter((alteracao) => alteracao.operacao === operacao);
  }

  private async obterTamanhoAgenda(): Promise<number | null | undefined> {
    // With several agendas the first one decides how far an automatic repetition reaches.
    const [agenda] = this.agendamento().agendas;
    return (await firstValueFrom(this.agendas.obterAgenda(agenda)))?.tamanhoAgenda;
  }

  /**
   * Replaces every row by a new form group, so a group taken from the list earlier is no longer
   * part of it. Sorting happens here and not while somebody types: an edited row keeps its place
   * until the next rebuilding.
   */
  private mostrar(alteracoes: AlteracaoReplica[]): void {
    this.linhas.clear({ emitEvent: false });
    for (const alteracao of ordenarAlteracoes(alteracoes)) {
      this.linhas.push(criarLinha(alteracao), { emitEvent: false });
    }
    // The one event for the whole rebuilding. With an event per row, the signals would pass
    // through half-filled lists in which deleted bookings show up again.
    this.linhas.updateValueAndValidity();
  }
}

/**
 * The raw value includes disabled controls, which the rows of deletions consist of.
 */
const valores = (linha: FormGroup) => linha.getRawValue() as AlteracaoReplica;

function criarLinha(alteracao: AlteracaoReplica): FormGroup {
  const { operacao, id, idBase, frequencia, automatico } = alteracao;
  // These fields get plain controls beside those of the session, so that valores can read a
  // complete change back from the row.
  const fixos = Object.entries({ operacao, id, idBase, frequencia, automatico });
  const linha = new FormGroup({
    ...camposSessao(alteracao),
    ...Object.fromEntries(fixos.map(([campo, valor]) => [campo, new FormControl(valor)])),
  });
  // A deletion refers to a stored booking, so its day and times are shown but can't be edited.
  if (operacao === 'excluir') linha.disable();
  return linha;
}
