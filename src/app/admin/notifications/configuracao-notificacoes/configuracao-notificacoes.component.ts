/*
 * Edits one notification rule: new, loaded by id, or begun from another rule named in the route.
 * What the screen needs runs through dados$, whose streams also act on the form: the approval
 * permission and the chosen kinds are passed to the tipos array, and the marked agendas decide
 * which services are offered. The constructor notes in escolhidos which recipient lists ever had
 * something marked, and salvar uses that to ask before a list emptied since then makes the rule
 * apply to everybody. The field initialisers depend on their order, as dados$ reads the form,
 * periodo, hoje$ and origem while it is being built.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { format } from 'date-fns/format';
import { subMonths } from 'date-fns/subMonths';
import { combineLatest, map, type Observable, of, startWith, switchMap, take, tap } from 'rxjs';
import { CAMPOS_BUSCA_CLIENTE } from '../../../clients/cliente.rules';
import { ClientesService } from '../../../clients/clientes.service';
import {
  MetodoNotificacao,
  OpcoesMetodo,
  OpcoesTiposNotificacao,
  type TipoNotificacaoCliente,
} from '../../../core/enums/notificacao';
import { AgendasService } from '../../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { trocarPorEspecializacoes } from '../../../core/establishment/servico.rules';
import type { Anexo } from '../../../core/files/imagem.model';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { HojeService } from '../../../core/time/hoje.service';
import { mudanca } from '../../../core/utils/mudanca';
import type { Opcao } from '../../../core/utils/opcao.model';
import { escolha } from '../../../forms/escolha';
import { FormCampoHorarioComponent } from '../../../forms/form-campo-horario/form-campo-horario.component';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoSegmentosComponent } from '../../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormCampoTelefoneComponent } from '../../../forms/form-campo-telefone/form-campo-telefone.component';
import { FormCampoTreeviewComponent } from '../../../forms/form-campo-treeview/form-campo-treeview.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ArqCampoAnexoComponent } from '../../../media/files/arq-campo-anexo/arq-campo-anexo.component';
import type { ConfigNotificacao } from '../../../core/notifications/notificacao.model';
import { NotificacoesService } from '../../../core/notifications/notificacoes.service';
import { semAprovacao } from '../tipos-notificacao.rules';
import { CamposTipoComponent } from './campos-tipo.component';
import { FormularioTipos } from './formulario-tipos';

/** Whom a rule is for. Of each, nothing marked stands for all. */
const DESTINATARIOS = { agendas: 'Agendas', servicos: 'Serviços', clientes: 'Clientes' } as const;
/**
 * The keys are also names of controls in formulario, so they can index both the form and its
 * changes; the labels appear in the question asked before saving.
 */
type Destinatarios = keyof typeof DESTINATARIOS;

/** A rule by which the establishment's clients are told something: what, when, by which way, and whom. */
@Component({
  selector: 'app-configuracao-notificacoes',
  imports: [
    ArqCampoAnexoComponent,
    CamposTipoComponent,
    FormCampoHorarioComponent,
    FormCampoMarcarComponent,
    FormCampoSegmentosComponent,
    FormCampoTelefoneComponent,
    FormCampoTreeviewComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './configuracao-notificacoes.component.html',
  styles: `
    .horario {
      display: grid;
      grid-template-columns: 1fr 1fr;
      column-gap: var(--espaco);
    }
    form-campo-treeview {
      --conteudo-max-height: 200px;
    }
    form-campo-segmentos {
      margin-bottom: 8px;
    }
  `,
})
export class ConfiguracaoNotificacoesComponent extends TelaEdicao<ConfigNotificacao> {
  private readonly notificacoes = inject(NotificacoesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly clientes = inject(ClientesService);
  private readonly hoje$ = inject(HojeService).hoje$;
  /**
   * Null on routes without a clonar parameter, in which case clonar() copies nothing.
   */
  private readonly origem = inject(ActivatedRoute).snapshot.paramMap.get('clonar');

  protected readonly metodos = OpcoesMetodo;
  protected readonly tiposNotificacao = OpcoesTiposNotificacao;
  protected readonly camposBuscaCliente = CAMPOS_BUSCA_CLIENTE;
  protected readonly semResultado = ', para os critérios de busca selicionados';
  protected readonly anexosAceitos = ['image/jpeg', 'image/png', 'video/mp4', 'application/pdf'];
  /**
   * The value 0 stands for no limit, since obterClientes() returns the whole list for any falsy
   * number of months.
   */
  protected readonly periodos: Opcao<number>[] = [
    { valor: 0, label: 'Todos' },
    ...[3, 6, 12].map((meses) => ({ valor: meses, label: `Últimos ${meses} meses` })),
  ];

  /** Months within which the offered clients have been here. Only for choosing among them. */
  protected readonly periodo = new FormControl<Opcao<number> | null>(this.periodos[0]);

  /**
   * A new rule is invalid until it has a name and at least one kind, as required rejects both null
   * and an empty list. The tipos array has to match tiposNotificacao; dados$ keeps them in step by
   * calling escolher().
   */
  readonly formulario = new FormGroup({
    nome: new FormControl<string | null>(null, Validators.required),
    metodo: escolha<MetodoNotificacao>(MetodoNotificacao.Aplicativo, Validators.required),
    horario: new FormGroup({
      inicio: escolha<string>('07:30', Validators.required),
      termino: escolha<string>('22:30', Validators.required),
    }),
    agendas: escolha<string[]>(),
    servicos: escolha<string[]>(),
    clientes: escolha<string[]>(),
    whatsapp: new FormGroup({
      somenteNaoCadastrados: escolha<boolean>(true),
      contato: new FormControl<string | null>(null),
      telefone: new FormControl<string | null>(null),
    }),
    anexo: new FormControl<Anexo | null>(null),
    tiposNotificacao: escolha<TipoNotificacaoCliente[]>(null, Validators.required),
    tipos: new FormularioTipos(),
  });

  /**
   * The taps change the form only while dados$ is subscribed. A null choice of kinds becomes an
   * empty list, which clears the entries. For the services, switchMap drops a pending answer when
   * the agendas change again, so a late list for the former agendas can't replace the current one.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    regra: this.lerRegistro('id', (id) => this.obterRegra(id)),
    clonada: this.clonar(),
    aprova: inject(PermissoesService)
      .possuiPermissaoAdministradorGeral()
      .pipe(tap((sim) => this.formulario.controls.tipos.permitirAprovar(sim))),
    metodo: mudanca<MetodoNotificacao | null>(this.formulario.controls.metodo, true, true),
    tipos: mudanca<TipoNotificacaoCliente[] | null>(
      this.formulario.controls.tiposNotificacao,
      true,
      true,
      false,
    ).pipe(tap((tipos) => this.formulario.controls.tipos.escolher(tipos ?? []))),
    agendas: inject(AgendasService).obterOpcoesAgenda(),
    servicos: mudanca<string[] | null>(this.formulario.controls.agendas, true, true).pipe(
      switchMap((agendas) =>
        this.estabelecimentos.obterOpcoesServicos(this.estabelecimento, agendas, true),
      ),
    ),
    clientes: this.obterClientes(),
  });

  /** Lists that had something marked while the screen was open. */
  private readonly escolhidos = new Set<Destinatarios>();

  /**
   * The subscriptions are made here because takeUntilDestroyed() without an argument needs an
   * injection context.
   */
  constructor() {
    super();
    for (const campo of Object.keys(DESTINATARIOS) as Destinatarios[]) {
      // Names are added and never taken out: a list that is marked and then emptied stays in the
      // set, which is how confirmarTodos() can tell it from one that nobody touched.
      this.formulario.controls[campo].valueChanges.pipe(takeUntilDestroyed()).subscribe((valor) => {
        if (valor?.length) this.escolhidos.add(campo);
      });
    }
  }

  /**
   * Declining the question leaves the form as it is and saves nothing.
   */
  protected async salvar() {
    if (!(await this.confirmarTodos())) return;
    await this.salvarRegistro((regra) => this.notificacoes.salvarConfiguracaoNotificacoes(regra));
  }

  protected excluir() {
    return this.excluirRegistro('Você tem certeza que deseja excluir esta configuração?', (id) =>
      this.notificacoes.excluirConfiguracaoNotificacoes(id),
    );
  }

  /** Who marked some, and lost them by another agenda or period, is not to write to everybody unawares. */
  private async confirmarTodos(): Promise<boolean> {
    // A list is asked about only if it once had a mark, is among the changes, and is now null or
    // empty. Marking one agenda and unmarking it again gives the question for "Agendas"; a list
    // never marked gives none, since leaving it empty is then taken as meant for all.
    const alteracoes = this.alteracoes();
    const vazios = [...this.escolhidos].filter(
      (campo) => campo in alteracoes && !alteracoes[campo]?.length,
    );
    if (!vazios.length) return true;
    const nomes = vazios.map((campo) => `"${DESTINATARIOS[campo]}"`).join(' e ');
    const pergunta = `Nada está marcado em ${nomes}, assim a regra vale para todos. Deseja salvar assim mesmo?`;
    // An undefined or null answer counts as a no.
    return !!(await this.modais.confirmacao(pergunta));
  }

  /** Only services without specialisations can be marked: what was marked before it had some would seem not to be. */
  private obterRegra(id: string): Observable<ConfigNotificacao | null> {
    // combineLatest waits for a first value from both sides, so the empty object lets the rule
    // appear at once with the services as they can be worked out without the list; it is emitted
    // again once the services arrive. A rule that isn't found gives null.
    return combineLatest([
      this.notificacoes.obterConfiguracaoNotificacoes(id),
      this.estabelecimentos
        .obterObjetoTodasOpcoesServicos(this.estabelecimento)
        // Without a connection they may never come.
        .pipe(startWith({})),
    ]).pipe(
      map(([regra, servicos]) =>
        regra ? { ...regra, servicos: trocarPorEspecializacoes(regra.servicos, servicos) } : null,
      ),
    );
  }

  /** Begins a new rule with the messages of another one, for other people or by another way. */
  private clonar(): Observable<unknown> {
    // Emits null instead of nothing, so that a stream combined with this one isn't kept waiting
    // for it.
    if (!this.origem) return of(null);
    this.carregando.set(true);
    // Only the first value is taken, as a later change to the source rule would otherwise be
    // copied over what the person has typed since.
    return this.notificacoes.obterConfiguracaoNotificacoes(this.origem).pipe(
      take(1),
      tap((regra) => {
        // Name, method, agendas, services and clients are left out on purpose of the copy, so they
        // keep the form's own values. Approval is withdrawn by semAprovacao().
        if (regra) {
          const { horario, whatsapp, anexo, tiposNotificacao, tipos } = regra;
          this.copiar({
            horario,
            whatsapp: whatsapp ?? {},
            anexo,
            tiposNotificacao,
            tipos: semAprovacao(tipos ?? []),
          });
        }
        this.carregando.set(false);
      }),
    );
  }

  /**
   * The day is read once, so the list isn't worked out anew at midnight; it follows the client
   * options and the chosen period.
   */
  private obterClientes() {
    return combineLatest([
      this.clientes.obterOpcoesCliente(),
      mudanca<number | null>(this.periodo, true, true),
      this.hoje$.pipe(take(1)),
    ]).pipe(
      map(([clientes, meses, hoje]) => {
        if (!meses) return clientes;
        // Noon local time keeps the calculation away from the day's edges. From 31 May, 3 months
        // back gives the last day of February, because subMonths stops at the end of a shorter
        // month.
        const desde = format(subMonths(new Date(`${hoje}T12:00`), meses), 'yyyy-MM-dd');
        // Dates written as yyyy-MM-dd sort as text, and the limit day itself is included. Clients
        // without a last record compare as an empty text and drop out as soon as a period is
        // chosen.
        return clientes.filter(({ extras }) => (extras?.dataUltimoRegistro ?? '') >= desde);
      }),
    );
  }
}
