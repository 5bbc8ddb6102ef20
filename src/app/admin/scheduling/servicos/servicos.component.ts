/*
 * Edits a service, or begins a specialisation with the data of its parent. The chosen steps drive
 * much of the form: a subscription derives the durations and agendas from them, locks what is
 * derived and feeds the signals that check the steps against the agendas. The list of services
 * offers the possible parents and also tells whether this service has specialisations, which locks
 * the agendas too. Much of this happens in taps inside dados$, so it takes place only while
 * something is subscribed to it.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { combineLatest, map, tap } from 'rxjs';
import { fatorHorarios } from '../../../core/establishment/agenda.rules';
import { AgendasService } from '../../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import type { ExtrasEtapa, OpcaoServico, Servico } from '../../../core/establishment/servico.model';
import { etapaSemAgendas } from '../../../core/establishment/servico.rules';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { comLimite } from '../../../core/utils/com-limite';
import type { Opcao } from '../../../core/utils/opcao.model';
import { isNull, isOp, obterTodasOpcoes } from '../../../core/utils/opcoes';
import { FidelizacaoService } from '../../../finance/fidelizacao.service';
import { PacotesService } from '../../../finance/pacotes.service';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoOcultarComponent } from '../../../forms/form-campo-ocultar/form-campo-ocultar.component';
import { FormMascaraDirective } from '../../../forms/form-mascara.directive';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { permitir } from '../../../forms/regras-campos';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { Validadores } from '../../../forms/validadores';
import { DivisaoComissaoComponent } from '../divisao-comissao.component';
import { seExistem } from '../se-existem';
import { LinhaDuracaoComponent } from '../linha-duracao.component';
import {
  especializar,
  etapaSemHorario,
  juntarEtapas,
  perguntaDesativar,
  possiveisPais,
} from './servicos.rules';

const LIMITE_LEITURA = 5_000;

/** What customers book: a service, or a specialisation of one. */
@Component({
  selector: 'app-servicos',
  imports: [
    DivisaoComissaoComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoOcultarComponent,
    FormMascaraDirective,
    IMPORTS_EDICAO,
    LinhaDuracaoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './servicos.component.html',
})
export class ServicosComponent extends TelaEdicao<Servico> {
  private readonly agendas = inject(AgendasService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly pacotes = inject(PacotesService);
  /**
   * Read once: the parameter and the route data do not follow a later navigation that keeps this
   * component alive.
   */
  private readonly endereco = inject(ActivatedRoute).snapshot;
  /** Of the stored service; for a new specialisation, of its parent. */
  private readonly servico = this.endereco.params['servico'] as string | undefined;

  protected readonly especializacao = !!this.endereco.data['especializacao'];

  /**
   * The commission may stay empty, as min and max let null pass; otherwise it lies between 0 and
   * 100. The starting values of atendimentosSimultaneos and publico are the ones paraFormulario
   * gives to records without them, so change them together.
   */
  readonly formulario = new FormGroup({
    idServicoPai: escolha<string>(),
    nome: new FormControl<string | null>(null, Validators.required),
    nomeCompleto: new FormControl<string | null>(null),
    etapas: escolha<string[]>(),
    informativos: escolha<string[]>(),
    agendas: escolha<string[]>(null, Validators.required),
    agendaAmbiente: escolha<string>(),
    duracao: new FormControl('', [Validators.required, Validadores.duracao]),
    duracaoCliente: new FormControl('', Validadores.duracao),
    valor: new FormControl<number | null>(null),
    valorMensal: new FormControl<number | null>(null),
    fidelizacao: new FormGroup({ pontos: new FormControl<number | null>(null) }),
    atendimentosSimultaneos: new FormControl<number | null>(1, Validators.required),
    comissaoEstabelecimento: new FormControl<number | null>(null, [
      Validators.min(0),
      Validators.max(100),
    ]),
    ordem: new FormControl<number | null>(null),
    publico: escolha<boolean>(true, Validators.required),
    ativo: new FormControl(true),
  });

  /**
   * The initial value is needed because valueChanges does not emit what the control holds at the
   * time of subscribing.
   */
  protected readonly comissao = toSignal(
    this.formulario.controls.comissaoEstabelecimento.valueChanges,
    { initialValue: null },
  );
  /**
   * Holds the steps that have arrived as full options. Bare ids are left out, as they lack the
   * extras the checks need.
   */
  protected readonly etapas = signal<Opcao<string, ExtrasEtapa>[]>([]);
  /**
   * From the id of an agenda to the distance between its times. It is undefined until both streams
   * have emitted, and the two signals below treat that differently.
   */
  private readonly passos = toSignal(
    combineLatest([this.agendas.obterAgendas(), this.agendas.objEstabelecimento$]).pipe(
      map(
        ([agendas, e]) => new Map(agendas.map((agenda) => [agenda.id, fatorHorarios(agenda, e)])),
      ),
    ),
  );
  /**
   * Agendas missing from the map are skipped, so while it is still loading the result is null.
   * Example: a step of 00:20 is followed by another on an agenda with times every 00:15; the
   * second begins at minute 20, 20 % 15 leaves 5, and it is reported.
   */
  protected readonly etapaSemHorario = computed(() =>
    etapaSemHorario(this.etapas(), (agenda) => this.passos()?.get(agenda)),
  );
  /**
   * Without the wait for the map, each agenda would look unknown while the data is still on its
   * way.
   */
  protected readonly etapaSemAgendas = computed(() => {
    const passos = this.passos();
    return passos && etapaSemAgendas(this.etapas(), (agenda) => passos.has(agenda));
  });
  /** Who performs it follows from its specialisations. */
  protected readonly temFilhos = signal(false);
  /**
   * Filled when the options arrive and read by desativar, whose question names them.
   */
  private especializacoes: OpcaoServico[] = [];

  private readonly opcoes$ = this.estabelecimentos.obterOpcoesServicos(
    this.estabelecimento,
    null,
    true,
  );
  /**
   * A new specialisation goes through lerPai and not lerRegistro, because the id in the route is
   * that of the parent and not of the record to be saved.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    servico: this.especializacao
      ? this.lerPai()
      : this.lerRegistro('servico', (id) =>
          this.estabelecimentos.obterServico(this.estabelecimento, id),
        ),
    pais: this.opcoes$.pipe(
      tap((opcoes) => {
        // The tree is flattened first, so a service that stands below another is found too.
        const atual = obterTodasOpcoes(opcoes).find(({ valor }) => valor === this.servico);
        // For a new specialisation atual is the parent, and the parent's children say nothing
        // about the new record.
        this.temFilhos.set(!this.especializacao && !!atual?.filhos);
        this.especializacoes = obterTodasOpcoes(atual?.filhos);
        // Has to come after temFilhos is set, since it reads that signal.
        this.travarDerivados();
      }),
      map((opcoes) => possiveisPais(opcoes, this.especializacao ? undefined : this.servico)),
    ),
    etapas: this.estabelecimentos.obterOpcoesEtapasServicos(this.estabelecimento),
    informativos: this.estabelecimentos.obterOpcoesInformativosServicos(this.estabelecimento),
    agendas: this.agendas.obterOpcoesAgenda(true).pipe(map(seExistem)),
    fidelizacao: inject(FidelizacaoService).pontuarCliente(),
    administradorGeral: inject(PermissoesService)
      .possuiPermissaoAdministradorGeral()
      .pipe(tap((sim) => sim || this.bloquear('idServicoPai'))),
  });

  constructor() {
    super();
    this.formulario.controls.etapas.valueChanges.pipe(takeUntilDestroyed()).subscribe((etapas) => {
      // Until the picker has looked them up they are ids.
      const opcoes = (etapas ?? []).filter(isOp) as Opcao<string, ExtrasEtapa>[];
      // Also set when the list is empty, so that removing the steps clears the checks.
      this.etapas.set(opcoes);
      // With no looked-up step the sums would be 00:00 and the agendas empty, and they would
      // replace what the record holds. A step of 00:30 that occupies an agenda and an interval of
      // 00:15 give a duration of 00:30 and 00:45 for the customer.
      if (opcoes.length) this.derivar(juntarEtapas(opcoes));
      // Needed even while there are only ids: the length of the control's value is enough to
      // decide on the lock.
      this.travarDerivados();
    });
  }

  /**
   * Both controls are required, so a record without these values could not be saved. The ??
   * replaces null and undefined only: a stored false for publico stays.
   */
  protected override paraFormulario(servico: Servico) {
    const { atendimentosSimultaneos, publico } = servico;
    return {
      ...servico,
      atendimentosSimultaneos: atendimentosSimultaneos ?? 1,
      publico: publico ?? true,
    };
  }

  /**
   * The nested group makes an object even when its one field is empty. Without points the whole
   * fidelizacao becomes null, instead of an object holding a null.
   */
  protected override registro(): Servico {
    const servico = super.registro();
    const semPontos = isNull(servico.fidelizacao?.pontos);
    return semPontos ? { ...servico, fidelizacao: null } : servico;
  }

  protected salvar() {
    return this.salvarRegistro((servico) =>
      this.estabelecimentos.salvarServico(this.estabelecimento!, servico),
    );
  }

  protected async desativar() {
    // Needs a stored record, as its id is read at once.
    const { id } = this.guardado()!;
    // The balance is looked up before the question is asked, because the wording depends on it. A
    // result of false or undefined leaves out the sentence about packages.
    const comSaldo = await this.comLoading('Verificando...', () =>
      comLimite(this.pacotes.haSaldoDoServico(id), LIMITE_LEITURA, false),
    );
    // The inherited flow for deleting is used with a call that deactivates, hence the message of
    // its own.
    return this.excluirRegistro(
      perguntaDesativar(this.especializacoes, !!comSaldo),
      (id) => this.estabelecimentos.desativarServico(this.estabelecimento!, id),
      'Desativando...',
    );
  }

  /**
   * Loading is switched on when the stream is built, before anyone subscribes, and off when the
   * parent arrives, also if none was found.
   */
  private lerPai() {
    this.carregando.set(true);
    return this.estabelecimentos.obterServico(this.estabelecimento, this.servico).pipe(
      tap((pai) => {
        // The defaults are filled in first; then especializar drops id, name and order and points
        // to the parent. A parent 'p' with a valor of 50 gives idServicoPai 'p' and valor 50.
        if (pai) this.completar(especializar(this.paraFormulario(pai)));
        this.carregando.set(false);
      }),
    );
  }

  /** What follows from steps or specialisations is shown, but not typed. */
  private travarDerivados(): void {
    // Called when the steps change and when the options arrive, so it does not matter which comes
    // first.
    const { etapas, agendas, duracao } = this.formulario.controls;
    const temEtapas = !!etapas.value?.length;
    // Agendas are locked for either reason, the duration for steps alone: a service with
    // specialisations but no steps still has a duration to type.
    permitir(agendas, !temEtapas && !this.temFilhos());
    permitir(duracao, !temEtapas);
  }
}
