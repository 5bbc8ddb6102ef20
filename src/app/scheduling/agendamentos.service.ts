import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  defer,
  firstValueFrom,
  map,
  of,
  shareReplay,
  startWith,
  switchMap,
  type Observable,
} from 'rxjs';
import type { Cliente } from '../clients/cliente.model';
import { ClientesService } from '../clients/clientes.service';
import type { Pet } from '../clients/pet.model';
import { PetshopService } from '../clients/petshop.service';
import { BancoDadosService, type Gravado } from '../core/data/banco-dados.service';
import { limitar, onde, ordenar } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import { comLoading } from '../core/dialogs/com-loading';
import { ModaisService } from '../core/dialogs/modais.service';
import { SituacoesAgendamento } from '../core/enums/agendamento';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { SituacoesPagamento } from '../core/enums/financeiro';
import { AgendasService } from '../core/establishment/agendas.service';
import type { Estabelecimento } from '../core/establishment/estabelecimento.model';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ehArquivoNovo } from '../core/files/arquivo.model';
import { ImagensService } from '../core/files/imagens.service';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import { I18N } from '../core/tokens';
import { Memoizar } from '../core/utils/memoizar';
import { FinanceiroService } from '../finance/financeiro.service';
import type { Pagamento } from '../finance/pagamento.model';
import type { AgendamentoDados, AgendamentoDetalhado } from './agendamento-dados.model';
import type { Agendamento, ExcecaoAgenda, RespostaInformativo } from './agendamento.model';
import { AgendamentosListas } from './agendamentos-listas';
import { AgendamentosSlots } from './agendamentos-slots';
import { compararHorarios, historicoComAtual, situacaoInicial } from './agendamentos.rules';

type Id = string | null | undefined;

/** A customer's booking as the form sends it; the server reads the rest of its fields. */
export interface PedidoAgendamento {
  /** Kept by the form until it succeeded: the same id never books twice. */
  id?: string;
  estabelecimento: string;
  informativos?: RespostaInformativo[] | null;
}

/** The question whether the client will be there, as the notification brings it. */
export interface PerguntaPresenca {
  titulo: string;
  conteudo: string;
  estabelecimento: string;
  info: { id: string };
}

export interface ConfirmacaoPresenca {
  id: string;
  estabelecimento: string;
  /** "Cancelado" when the client will not come. */
  situacao?: SituacoesAgendamento;
  motivoCancelamento?: string;
}

const LIMITE_MEUS_HORARIOS = 15;

/**
 * Bookings and the free times of the agendas. Customers book through the server, which checks and writes; the staff
 * writes bookings itself.
 *
 * One service in three files: bookings here, free times and the day view in `AgendamentosSlots`, the staff's lists and
 * reports in `AgendamentosListas`.
 */
@Injectable({ providedIn: 'root' })
export class AgendamentosService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly agendas = inject(AgendasService);
  private readonly clientes = inject(ClientesService);
  private readonly petshop = inject(PetshopService);
  private readonly financeiro = inject(FinanceiroService);
  private readonly imagens = inject(ImagensService);
  private readonly modais = inject(ModaisService);
  private readonly formatar = inject(FormatarDados);
  private readonly i18n = inject(I18N);
  private readonly comLoading = comLoading();

  private readonly agendamentos = new RecordService<Agendamento>('agendamentos');
  private readonly excecoes = new RecordService<ExcecaoAgenda>('agenda/:agenda/excecoes');

  private readonly slots = new AgendamentosSlots({
    agendamentos: (e, agenda, data) => this.obterAgendamentosAgenda(e, agenda, data),
    excecoes: (e, agenda, data) => this.obterAgendaExcecoesAgenda(e, agenda, data),
    lancamentos: (agenda, data) => this.financeiro.obterLancamentosAgenda(agenda, data),
  });
  readonly obterOpcoesHorarios = this.slots.obterOpcoesHorarios.bind(this.slots);
  readonly obterAgendaDias = this.slots.obterAgendaDias.bind(this.slots);
  readonly obterAgendaHorarios = this.slots.obterAgendaHorarios.bind(this.slots);
  readonly obterAgendaData = this.slots.obterAgendaData.bind(this.slots);
  readonly obterRegistrosAgenda = this.slots.obterRegistrosAgenda.bind(this.slots);
  readonly obterHorariosSimultaneos = this.slots.obterHorariosSimultaneos.bind(this.slots);

  private readonly listas = new AgendamentosListas((agendamentos$, estabelecimento) =>
    this.slots.obterRegistrosAgenda(this.obterDadosAgendamentos(agendamentos$, estabelecimento)),
  );
  readonly obterAgendaNovasMensagens = this.listas.obterAgendaNovasMensagens.bind(this.listas);
  readonly obterAgendaAgendamentosMaisRecentes =
    this.listas.obterAgendaAgendamentosMaisRecentes.bind(this.listas);
  readonly obterAgendaAgendamentosAlteracoesClientes =
    this.listas.obterAgendaAgendamentosAlteracoesClientes.bind(this.listas);
  readonly obterAgendaProximosAgendamentos = this.listas.obterAgendaProximosAgendamentos.bind(
    this.listas,
  );
  readonly obterAgendaCliente = this.listas.obterAgendaCliente.bind(this.listas);
  readonly obterAgendaClienteFinanceiro = this.listas.obterAgendaClienteFinanceiro.bind(
    this.listas,
  );
  readonly registroFinanceirosCliente = this.listas.registroFinanceirosCliente.bind(this.listas);
  readonly obterReplicasAgendamento = this.listas.obterReplicasAgendamento.bind(this.listas);
  readonly obterDadosRelatorioMensal = this.listas.obterDadosRelatorioMensal.bind(this.listas);
  readonly obterAgendamentosContinuos = this.listas.obterAgendamentosContinuos.bind(this.listas);
  readonly consultarAgendamentosFuturosCliente =
    this.listas.consultarAgendamentosFuturosCliente.bind(this.listas);
  readonly consultarAgendamentosClienteReplicar =
    this.listas.consultarAgendamentosClienteReplicar.bind(this.listas);

  // The customer's own bookings

  /** Rejects with the server's reason, to be shown to the customer. */
  async realizarAgendamento<P extends PedidoAgendamento>(pedido: P): Promise<unknown> {
    const usuario = firstValueFrom(this.permissoes.permissoes$).then((p) => p?.usuario);
    this.copiarRespostas(usuario, pedido.informativos);
    const id = pedido.id || this.bancoDados.gerarNovoId();
    return firstValueFrom(this.bancoDados.executarFuncao('realizarAgendamento', { ...pedido, id }));
  }

  cancelarAgendamento(estabelecimento: string, id: string): Promise<unknown> {
    return firstValueFrom(
      this.bancoDados.executarFuncao('cancelarAgendamento', { estabelecimento, id }),
    );
  }

  atualizarAgendamentoConfirmacaoPresenca(confirmacao: ConfirmacaoPresenca): Promise<unknown> {
    return firstValueFrom(
      this.bancoDados.executarFuncao('atualizarAgendamentoConfirmacaoPresenca', confirmacao),
    );
  }

  /** Asks the client and sends the answer. Rejects while there is none that the server has taken. */
  async confirmarPresencaAgendamento(pergunta: PerguntaPresenca): Promise<void> {
    const { titulo, conteudo, estabelecimento, info } = pergunta;
    const vem = await this.modais.confirmacao(
      `${conteudo}\n\nVocê confirma que estará presente?`,
      titulo,
    );
    if (vem === null) throw new Error('Opção inválida');

    const recusa = vem
      ? {}
      : {
          situacao: SituacoesAgendamento.Cancelado,
          motivoCancelamento: await this.perguntarMotivo(),
        };
    const enviada = await this.comLoading('Atualizando confirmação...', async () => {
      const confirmacao = { id: info.id, estabelecimento, ...recusa };
      await this.atualizarAgendamentoConfirmacaoPresenca(confirmacao);
      return true;
    });
    // Without a message: the reason has been shown.
    if (!enviada) throw new Error();
  }

  /** Those of the signed-in customer from today on, or the latest before today. Null while nobody is signed in. */
  obterMeusHorarios(passados = false, estabelecimento?: Id): Observable<Agendamento[] | null> {
    if (!estabelecimento) return of([]);
    return this.permissoes.idUsuario$.pipe(
      switchMap((usuario) =>
        usuario
          ? this.bancoDados.obterDocs<Agendamento>(
              `/estabelecimentos/${estabelecimento}/agendamentos`,
              [
                onde('usuario', '==', usuario),
                onde(
                  'dataHoraInicio',
                  passados ? '<' : '>=',
                  this.formatar.parseDate(this.hoje(), 'yyyy-MM-dd'),
                ),
                ordenar('dataHoraInicio', passados ? 'desc' : 'asc'),
                limitar(LIMITE_MEUS_HORARIOS),
              ],
            )
          : of(null),
      ),
      map((agendamentos) => {
        const ordenados = agendamentos && [...agendamentos].sort(compararHorarios);
        return passados ? (ordenados?.reverse() ?? null) : ordenados;
      }),
    );
  }

  // Any booking

  /** @param expandir with live reads of what the booking refers to */
  obterAgendamento(
    estabelecimento: Id,
    id: Id,
    expandir?: true,
  ): Observable<AgendamentoDetalhado | null>;
  obterAgendamento(estabelecimento: Id, id: Id, expandir: boolean): Observable<Agendamento | null>;
  @Memoizar()
  obterAgendamento(estabelecimento: Id, id: Id, expandir = true): Observable<Agendamento | null> {
    const agendamento$ = this.agendamentos.em(estabelecimento).obter(id);
    if (!expandir) return agendamento$;
    return agendamento$.pipe(
      map((agendamento) => agendamento && this.detalhar(agendamento, estabelecimento)),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  obterDadosAgendamentos(
    agendamentos$: Observable<(Agendamento | null)[] | null>,
    estabelecimento: Id,
  ): Observable<AgendamentoDados[]> {
    return agendamentos$.pipe(
      map((agendamentos) =>
        (agendamentos ?? [])
          .filter((agendamento) => !!agendamento)
          .map((agendamento) => ({
            ...agendamento,
            situacaoPagamento: agendamento.situacaoPagamento ?? SituacoesPagamento.Pendente,
            ...this.dados(
              estabelecimento,
              agendamento.servicos ?? [],
              agendamento.agendas ?? [],
              agendamento.usuario ?? null,
              agendamento.pet ?? null,
            ),
          })),
      ),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  /** @param agenda true for all */
  obterAgendamentosAgenda(
    estabelecimento: Id,
    agenda: string | true | null | undefined,
    data: Id,
  ): Observable<AgendamentoDados[] | null> {
    if (!estabelecimento || !agenda || !data) return of(null);
    const daAgenda = agenda === true ? [] : [onde('agendas', 'array-contains', agenda)];
    const agendamentos$ = this.bancoDados.obterDocs<Agendamento>(
      `/estabelecimentos/${estabelecimento}/agendamentos`,
      [onde('data', '==', data), ...daAgenda],
    );
    return this.obterDadosAgendamentos(agendamentos$, estabelecimento);
  }

  /**
   * The staff makes a booking, or changes the given fields of one that has an id. Resolves with what was written, or
   * with null when it was not saved.
   *
   * @param manterSituacao of a new one; otherwise its time decides
   */
  async salvarAgendamento(
    agendamento: Partial<Agendamento> & Pick<Agendamento, 'estabelecimento'>,
    manterSituacao = false,
  ): Promise<Gravado<Editado<Agendamento>> | null> {
    const { id, estabelecimento } = agendamento;
    const registros = this.agendamentos.em(estabelecimento);
    if (id) {
      const pgto = await this.guardarComprovante(agendamento.pgto, estabelecimento, id);
      this.copiarRespostas(agendamento.usuario, agendamento.informativos);
      return registros.salvar({
        ...agendamento,
        ...this.datarSituacoes(agendamento),
        ...(pgto && { pgto }),
      });
    }

    this.copiarRespostas(agendamento.usuario, agendamento.informativos);
    const inicio = this.formatar.parseDate(`${agendamento.data} ${agendamento.inicio}`);
    const agora = this.bancoDados.dataServidor();
    const novoId = this.bancoDados.gerarNovoId();
    return registros.substituir(novoId, {
      ...agendamento,
      id: novoId,
      dataCadastro: agora,
      usuarioCadastro: await this.permissoes.obterIdUsuarioLogin().catch(() => null),
      situacao:
        (manterSituacao && agendamento.situacao) ||
        situacaoInicial(inicio, this.i18n.obterHorarioAtual()),
      dataSituacao: agora,
      situacaoPagamento: SituacoesPagamento.Pendente,
      dataSituacaoPagamento: agora,
    });
  }

  async atualizarSituacaoAgendamento(
    estabelecimento: string,
    id: string,
    situacao: SituacoesAgendamento,
  ): Promise<unknown> {
    const registros = this.agendamentos.em(estabelecimento);
    const mudancas: Partial<Agendamento> = {
      situacao,
      dataSituacao: this.bancoDados.dataServidor(),
    };
    const comHistorico = await firstValueFrom(
      this.permissoes.funcionalidadeHabilitada(Funcionalidades.agendamentosHistoricoSituacoes),
    );
    const atual =
      comHistorico &&
      (await this.bancoDados.obterDocPromise<Agendamento>(
        `/estabelecimentos/${estabelecimento}/agendamentos/${id}`,
        this.permissoes.cache,
      ));
    if (atual) mudancas.historicoSituacoes = historicoComAtual(atual);
    return registros.atualizar(id, mudancas);
  }

  excluirAgendamento(estabelecimento: string, id: string): Promise<true | null> {
    return this.agendamentos.em(estabelecimento).excluir(id);
  }

  /** Tells the professionals of a booking that another member of the staff has made. */
  enviarNotificacaoProfissionais({
    estabelecimento,
    id,
  }: Pick<Agendamento, 'estabelecimento' | 'id'>): Promise<unknown> {
    return firstValueFrom(
      this.bancoDados.executarFuncao('notificarProfissionaisAgendamentoInternamente', {
        e: estabelecimento,
        id,
      }),
    );
  }

  // Exceptions of an agenda's hours

  @Memoizar()
  obterAgendaExcecoesAgenda(
    estabelecimento: Id,
    agenda: Id,
    data: Id,
  ): Observable<ExcecaoAgenda[] | null> {
    if (!estabelecimento || !agenda || !data) return of(null);
    return this.excecoes
      .em(estabelecimento)
      .de(agenda)
      .obterTodos(onde('data', '==', data));
  }

  /** From today on. */
  @Memoizar()
  obterProximasExcecoesAgenda(estabelecimento: Id, agenda: Id): Observable<ExcecaoAgenda[]> {
    const excecoes = this.excecoes.em(estabelecimento).de(agenda);
    return defer(() => excecoes.obterTodos(onde('data', '>=', this.hoje())));
  }

  /** One a start: saving it again replaces it. */
  salvarExcecaoAgenda(
    estabelecimento: string,
    agenda: string,
    excecao: Omit<ExcecaoAgenda, 'id'> & { id?: string },
  ): Promise<Gravado<Partial<ExcecaoAgenda>> | null> {
    const id = excecao.id || `${excecao.data}T${excecao.inicio}`;
    return this.excecoes
      .em(estabelecimento)
      .de(agenda)
      .substituir(id, { ...excecao, id });
  }

  excluirExcecaoAgenda(estabelecimento: string, agenda: string, id: string): Promise<true | null> {
    return this.excecoes.em(estabelecimento).de(agenda).excluir(id);
  }

  /** At the establishment, "yyyy-MM-dd". */
  private hoje(): string {
    return this.formatar.formatarData(this.i18n.obterHorarioAtual(), 'yyyy-MM-dd');
  }

  private async perguntarMotivo(): Promise<string | undefined> {
    const dialogo = await this.modais.alertCustom({
      header: 'Motivo / Justificativa',
      inputs: [{ name: 'motivo', type: 'text', placeholder: 'Deixe um recado...' }],
      buttons: ['Enviar'],
    });
    const { data } = await dialogo.onDidDismiss<{ values?: { motivo?: string } }>();
    return data?.values?.motivo;
  }

  /** What a client answered keeps the own file up to date. No booking waits for it, nor fails with it. */
  private copiarRespostas(usuario: Id | Promise<Id>, respostas?: RespostaInformativo[] | null) {
    Promise.resolve(usuario)
      .then((id) => this.clientes.atualizarCamposCadastroClienteInformativos(id, respostas))
      .catch((erro) => console.error('atualizarCamposCadastroClienteInformativos', erro));
  }

  private datarSituacoes(agendamento: Partial<Agendamento>): Partial<Agendamento> {
    const { situacao, dataSituacao, situacaoPagamento, dataSituacaoPagamento } = agendamento;
    const agora = this.bancoDados.dataServidor();
    return {
      ...(situacao && !dataSituacao && { dataSituacao: agora }),
      ...(situacaoPagamento && !dataSituacaoPagamento && { dataSituacaoPagamento: agora }),
    };
  }

  /** Proofs are kept in the establishment's own bucket. One that the staff attached counts as checked. */
  private async guardarComprovante(
    pgto: Pagamento | null | undefined,
    estabelecimento: string,
    id: string,
  ): Promise<Pagamento | null> {
    const { arquivo, validacao } = pgto?.comprovante ?? {};
    if (!arquivo || !ehArquivoNovo(arquivo)) return null;

    const { bucketAmazonS3 } =
      (await firstValueFrom(this.estabelecimentos.obterEstabelecimento(estabelecimento))) ?? {};
    if (!bucketAmazonS3) throw new Error('Não foi possível salvar este comprovante!');
    const guardado = await this.imagens.salvarImagem(
      `/estabelecimentos/${estabelecimento}/agendamentos/${id}`,
      { ...arquivo, extras: { bucketAmazonS3 } },
    );
    const usuario = await this.permissoes.obterIdUsuarioLogin();
    const agora = this.bancoDados.dataServidor();
    return {
      ...pgto,
      comprovante: { arquivo: guardado, validacao: validacao ?? { data: agora, usuario } },
    };
  }

  private detalhar(agendamento: Agendamento, estabelecimento: Id): AgendamentoDetalhado {
    const { servicos, agendas, usuario, pet } = agendamento;
    return {
      ...agendamento,
      estabelecimento$: this.estabelecimentos
        .obterEstabelecimento(estabelecimento)
        .pipe(startWith<Estabelecimento | null>(null)),
      agendas$: combineLatest((agendas ?? []).map((id) => this.agendas.obterAgendaComCidade(id))),
      servicos$: combineLatest(
        (servicos ?? []).map((id) => this.estabelecimentos.obterServico(estabelecimento, id)),
      ),
      usuario$: this.clientes.obterCliente(usuario),
      pet$: this.petshop.obterPet(pet),
    };
  }

  /** The same streams for the same ids: a row of a list that was loaded anew need not read them again. */
  @Memoizar()
  private dados(
    estabelecimento: Id,
    servicos: string[],
    agendas: string[],
    usuario: string | null,
    pet: string | null,
  ): Pick<AgendamentoDados, 'servicos$' | 'agendas$' | 'usuario$' | 'pet$'> {
    return {
      servicos$: combineLatest(
        servicos.map((id) =>
          this.estabelecimentos.obterServico(estabelecimento, id).pipe(startWith(null)),
        ),
      ),
      agendas$: combineLatest(
        agendas.map((id) => this.agendas.obterAgenda(id).pipe(startWith(null))),
      ),
      usuario$: this.clientes.obterCliente(usuario).pipe(startWith<Cliente | null>(null)),
      pet$: this.petshop.obterPet(pet).pipe(startWith<Pet | null>(null)),
    };
  }
}
