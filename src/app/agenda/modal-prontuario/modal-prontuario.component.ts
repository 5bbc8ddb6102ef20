/*
 * Edits the record of one booking and stores it, optionally for other bookings at the same time.
 * The booking and its stored record arrive as streams; each stored version fills the form until
 * somebody edits the text or the pictures. The version the form began with is remembered, so that
 * saving can weigh three states: what was read, what is stored now and what was written. A save
 * goes through the service for refused edits, together with a callback that reopens this dialog
 * with the same content. An empty record is deleted instead of stored.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { combineLatest, filter, map, switchMap, timer } from 'rxjs';
import type { Prontuario } from '../../clients/prontuario.model';
import { ProntuariosService } from '../../clients/prontuarios.service';
import { InfoClienteComponent } from '../../clients/widgets/info-cliente.component';
import { EdicoesRecusadas } from '../../core/data/edicoes-recusadas';
import { comLoading } from '../../core/dialogs/com-loading';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import type { Arquivo } from '../../core/files/arquivo.model';
import type { Imagem } from '../../core/files/imagem.model';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { FormCampoMarcarItensComponent } from '../../forms/form-campo-marcar-itens/form-campo-marcar-itens.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { perguntaSubstituir } from '../../forms/tela-edicao';
import { ArqCampoImagemComponent } from '../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { AgendamentosService } from '../../scheduling/agendamentos.service';
import { ConsultasAgendamentosService } from '../../scheduling/consultas-agendamentos.service';
import { InfoAgendamentosComponent } from '../../scheduling/widgets/info-agendamentos.component';
import { abrirProntuario } from '../modals';
import { GravacaoProntuario } from './gravacao-prontuario';
import {
  apagariaTexto,
  comModelo,
  comOutrasFotos,
  comOutroTexto,
  estaVazio,
  perguntaGrupo,
  type ProntuarioEditado,
  type ProntuarioEscrito,
  prontuariosDoGrupo,
} from './prontuario.rules';

/** A connection may be there and answer nothing; then the booking tells whether it has a record. */
const ESPERA_SERVIDOR = 5_000;

/** What was done at an appointment, in words and pictures; for a group, the same for everybody who was there. */
@Component({
  selector: 'app-modal-prontuario',
  imports: [
    ArqCampoImagemComponent,
    FormCampoMarcarComponent,
    FormCampoMarcarItensComponent,
    FormCampoTextoComponent,
    IMPORTS_FORMULARIO,
    InfoAgendamentosComponent,
    InfoClienteComponent,
    IonButton,
    NavModalComponent,
    UtilsListaComponent,
  ],
  providers: [GravacaoProntuario],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-prontuario.component.html',
  styleUrl: './modal-prontuario.component.css',
})
export class ModalProntuarioComponent {
  static readonly classeModal = 'modal-prontuario';

  /** The booking's, and its record's. */
  readonly id = input.required<string>();
  /**
   * Content of an earlier save, given when the dialog is reopened. It takes precedence over the
   * stored record.
   */
  readonly escrito = input<ProntuarioEscrito>();
  readonly fechar = input.required<FecharModal<never>>();

  private readonly agendamentos = inject(AgendamentosService);
  private readonly consultas = inject(ConsultasAgendamentosService);
  private readonly edicoes = inject(EdicoesRecusadas);
  private readonly gravacao = inject(GravacaoProntuario);
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);
  private readonly prontuarios = inject(ProntuariosService);
  private readonly comLoading = comLoading();

  /**
   * Has no validators, as emptying the form is the way to delete a record. Of the template only
   * its text matters: the choice itself is not stored.
   */
  protected readonly formulario = new FormGroup({
    modelo: new FormControl<unknown>(null),
    descricao: new FormControl<string | null>(null),
    imagens: new FormControl<(Imagem | Arquivo)[] | null>(null),
    horariosSimultaneos: new FormControl<Agendamento[] | null>(null),
  });
  private readonly campos = this.formulario.controls;
  protected readonly form = viewChild(FormFormularioDirective);

  private readonly id$ = toObservable(this.id);
  /**
   * A change of establishment or id drops the previous booking. The stream is not shared, so each
   * signal built on it subscribes for itself.
   */
  private readonly agendamento$ = combineLatest([this.permissoes.estabelecimento$, this.id$]).pipe(
    switchMap(([e, id]) => this.agendamentos.obterAgendamento(e, id)),
  );
  protected readonly agendamento = toSignal(this.agendamento$);
  /** What is written about it belongs to its client, also when somebody deletes it meanwhile. */
  private readonly conhecido = toSignal(this.agendamento$.pipe(filter((um) => !!um)));
  /** Undefined until it is known whether there is one. */
  private readonly guardado = toSignal(
    this.id$.pipe(switchMap((id) => this.prontuarios.obterProntuario(id))),
  );
  /** The stored record that the form shows, or began with. */
  private lido: Prontuario | null = null;
  /**
   * Undefined until the time is up, then true for good.
   */
  private readonly esperou = toSignal(timer(ESPERA_SERVIDOR).pipe(map(() => true)));
  /**
   * Tells whether the form must still wait. Without an answer after five seconds, a booking that
   * is not marked as having a record opens an empty form, while one that is marked keeps waiting.
   * Null for the booking means that it does not exist, and that does not hold up the form.
   */
  protected readonly carregando = computed(() => {
    const [agendamento, guardado] = [this.agendamento(), this.guardado()];
    // Undefined is no answer yet; null is the answer that there is no record.
    const semResposta = guardado === undefined;
    if (agendamento === undefined || (semResposta && !this.esperou())) return true;
    // Saving replaces the whole record: not one that this device could not read yet.
    return (
      !guardado && !!agendamento?.prontuarioAtendimento && (semResposta || this.permissoes.cache)
    );
  });
  protected readonly simultaneos = toSignal(
    this.agendamento$.pipe(switchMap((um) => this.consultas.obterHorariosSimultaneos(um))),
  );
  /**
   * Depends on the agendas of the booking, so it is asked again when the booking changes.
   */
  protected readonly podeEditar = toSignal(
    this.agendamento$.pipe(
      map((um) => um?.agendas),
      switchMap((agendas) =>
        this.profissionais.possuiPermissaoAgendamento(
          PermissoesProfissional.agendaPodeAtualizarProntuarioAtendimentos,
          agendas,
        ),
      ),
    ),
  );
  protected readonly modelos = toSignal(this.prontuarios.obterOpcoesModelos());
  protected readonly comFotos = toSignal(
    this.permissoes.funcionalidadeHabilitada(Funcionalidades.amazonS3),
  );
  protected readonly clienteVe = toSignal(
    this.permissoes.funcionalidadeHabilitada(Funcionalidades.mostrarProntuariosCliente),
  );

  constructor() {
    // This effect and the next may run in either order: resuming overwrites what the stored record
    // filled in, and marks the text as edited so that a stored record coming later is turned away.
    effect(() => {
      const escrito = this.escrito();
      if (escrito) untracked(() => this.retomar(escrito));
    });
    // Runs for each stored version that arrives, not only the first; preencher decides whether the
    // form takes it.
    effect(() => {
      const guardado = this.guardado();
      if (guardado) untracked(() => this.preencher(guardado));
    });
    effect(() => {
      // Only a definite no locks the form; undefined means that the permission is not known yet.
      if (this.podeEditar() === false) untracked(() => this.formulario.disable());
    });
    this.campos.modelo.valueChanges.subscribe((modelo) => {
      const texto = (modelo as { extras?: { descricao?: string } } | null)?.extras?.descricao;
      const { descricao } = this.campos;
      // Clearing the template, or resuming with none, leaves the description alone.
      if (!texto) return;
      descricao.setValue(comModelo(descricao.value, texto));
      // Setting a value in code does not mark it as edited. Without this, a stored record arriving
      // later would replace the text of the template.
      descricao.markAsDirty();
    });
  }

  protected async salvar(): Promise<void> {
    // The other bookings that were ticked; with none, only this one's record is written.
    const simultaneos = this.campos.horariosSimultaneos.value ?? [];
    const guardado = this.guardado();
    // The first entry stands for this booking, and the checks below look at that one only.
    const prontuarios = prontuariosDoGrupo(this.prontuario(), simultaneos);
    // Chooses below between deleting and storing, and does so for the whole group.
    const vazio = estaVazio(prontuarios[0]);
    const pergunta = perguntaGrupo(prontuarios[0], simultaneos);
    // Declining either question returns before anything is sent, with the form untouched.
    if (pergunta && !(await this.modais.confirmacao(pergunta))) return;
    // Compares the text stored now, the text the form began with and the text about to be written,
    // since somebody else may have saved in between.
    const apagaria = apagariaTexto(
      this.guardado()?.descricao,
      this.lido?.descricao,
      prontuarios[0].descricao,
    );
    if (apagaria && !(await this.modais.confirmacao(perguntaSubstituir()))) return;
    // Its text is in the description already, and a template that is chosen puts it there.
    const valores = { ...this.formulario.getRawValue(), modelo: null };
    // The record as it was read travels along, so that a reopened dialog still compares with the
    // version this text was based on.
    const escrito = { valores, lido: this.lido };
    // Called only if the edit has to be shown again, possibly long after this dialog is gone; it
    // therefore uses values captured now and not the form.
    const abrir = () => abrirProntuario(this.modais, prontuarios[0].id, escrito);
    // The progress text appears from the second record on, so a single one keeps the plain
    // message.
    const salvo = await this.comLoading('Salvando...', (mudarMensagem) =>
      this.edicoes.enviar({ titulo: 'Prontuário / Evolução', abrir }, () =>
        vazio
          ? this.gravacao.excluir(prontuarios, guardado)
          : this.gravacao.salvar(prontuarios, guardado, this.agendamento(), (feitos, total) => {
              if (feitos > 1) mudarMensagem(`Salvando (${feitos} / ${total})...`);
            }),
      ),
    );
    // Without a result the dialog stays open and keeps what was written.
    if (salvo) await this.fechar()({ role: 'fechar' });
  }

  /**
   * Puts back an earlier edit with the version it was based on, not the one stored now.
   */
  private retomar({ valores, lido }: ProntuarioEscrito): void {
    this.lido = lido;
    this.formulario.patchValue(valores);
    // Marks the text as edited although nobody typed here, because preencher would otherwise
    // replace it with the stored one.
    this.campos.descricao.markAsDirty();
  }

  /** A version that arrives later never takes the place of what somebody is writing. */
  private preencher(prontuario: Prontuario): void {
    // Ticking other bookings does not count as writing, so a newer version may still come in after
    // that.
    if (this.campos.descricao.dirty || this.campos.imagens.dirty) return;
    const { descricao, imagens } = prontuario;
    // Must change together with the form: a form showing one version while this holds another
    // would make saving mistake the difference for an edit.
    this.lido = prontuario;
    // Patching leaves the controls pristine, so the next version can still replace this one.
    // Pictures are stored by key and become a list here.
    this.formulario.patchValue({
      descricao: descricao ?? null,
      imagens: imagens ? Object.values(imagens) : null,
    });
  }

  /**
   * Builds the record to be stored from the form and the stored version. Text and pictures are
   * each worked out from what is written, what was read and what is stored now.
   */
  private prontuario(): ProntuarioEditado {
    const { descricao, imagens } = this.formulario.getRawValue();
    const guardado = this.guardado();
    // Uses the last booking that existed, so the client is still known after the booking was
    // deleted.
    const agendamento = this.conhecido();
    // The client comes from the booking first, but the date from the stored record first: saving
    // again keeps its date even if the booking has moved.
    return {
      id: this.id(),
      cliente: agendamento?.usuario ?? guardado?.cliente ?? null,
      data: guardado?.data ?? agendamento?.dataHoraInicio,
      usuario: guardado?.usuario,
      descricao: comOutroTexto(descricao, this.lido, guardado),
      imagens: comOutrasFotos(
        imagens,
        this.lido,
        guardado,
        this.prontuarios.idsEnviados(imagens ?? []),
      ),
    };
  }
}
