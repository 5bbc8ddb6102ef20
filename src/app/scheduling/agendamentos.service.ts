import { inject, Injectable } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { ClientesService } from '../clients/clientes.service';
import {
  BancoDadosService,
  type Gravado,
  type OpcoesGravarTudo,
} from '../core/data/banco-dados.service';
import { RecordService, type Editado } from '../core/data/record-service';
import { SemServidor, type Escrita } from '../core/data/writes';
import type { SituacoesAgendamento } from '../core/enums/agendamento';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { SituacoesPagamento } from '../core/enums/financeiro';
import { AgendasService } from '../core/establishment/agendas.service';
import type { RespostaInformativo } from '../core/establishment/servico.model';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import { I18N } from '../core/tokens';
import { ComprovantesService } from '../finance/comprovantes.service';
import type { Lancamento } from '../finance/lancamento.model';
import { PACOTE_SEM_SALDO, temSaldo } from '../finance/pacotes.rules';
import { caminhoRegistro } from '../finance/registro-financeiro.rules';
import type { Agendamento } from './agendamento.model';
import {
  camposConferidos,
  colecaoAgendamentos,
  historicoComAtual,
  mesmoHorario,
  mudancasEntre,
  mudouDesde,
  respostasPorCliente,
  situacaoInicial,
} from './agendamentos.rules';
import { diaSemVisita } from './dia-agenda.rules';
import type { DiaAgenda, OcupacaoAgenda } from './horario.model';
import { respostasDoTitular } from './informativos.rules';
import { recebido } from './permissoes-agendamento.rules';
import { agendasConsideradas, horariosDoDia } from './slots.rules';
import { HorarioOcupado, visitaLivre, type Conferencia, type OfertaHorario } from './visita.rules';

type Id = string | null | undefined;

/** With an id, only the given fields change. */
export type AgendamentoParaSalvar = Partial<Agendamento> & Pick<Agendamento, 'estabelecimento'>;

/** What is stored together or not at all, such as the bookings of a package and the package. */
export interface GrupoAgendamentos {
  /** New ones. */
  agendamentos: (AgendamentoParaSalvar & Pick<Agendamento, 'id'>)[];
  junto?: readonly Escrita[];
}

const EXCLUIDO = 'Não foi possível salvar: este agendamento foi excluído!';
const ALTERADO =
  'Nada foi salvo, pois este agendamento foi alterado por outra pessoa! Feche e abra novamente.';
const ACABOU_DE_SER_PAGO =
  'Este agendamento acabou de ser pago, nada foi excluído! Exclua novamente, se ainda quiser.';

/**
 * Bookings, as the staff makes and changes them: it writes them itself. What customers do with their own is in
 * `MeusHorariosService`.
 */
@Injectable({ providedIn: 'root' })
export class AgendamentosService {
  private readonly agendas = inject(AgendasService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly clientes = inject(ClientesService);
  private readonly comprovantes = inject(ComprovantesService);
  private readonly formatar = inject(FormatarDados);
  private readonly i18n = inject(I18N);
  private readonly permissoes = inject(PermissoesService);

  private readonly agendamentos = new RecordService<Agendamento>('agendamentos');
  /** Of new records that may be stored although nobody has heard so: what was sent with each press, by their path. */
  private readonly incertos = new Map<string, object[]>();

  obterAgendamento(estabelecimento: Id, id: Id): Observable<Agendamento | null> {
    return this.agendamentos.em(estabelecimento).obter(id);
  }

  /**
   * Makes a booking, or changes the given fields of one that has an id. Resolves with what was written, or with null
   * when it was not saved.
   *
   * @param manterSituacao of a new one; otherwise its time decides
   * @param conferencia rejects with `HorarioOcupado`, and writes nothing, when somebody has taken the offered time since.
   *   Without a connection nobody can tell, and the booking is kept as it is; but not one that a press before may have
   *   stored: it would undo what happened to it since, such as its payment.
   */
  async salvarAgendamento(
    agendamento: AgendamentoParaSalvar,
    manterSituacao = false,
    conferencia: Conferencia = {},
  ): Promise<Gravado<Editado<Agendamento>> | null> {
    const { estabelecimento } = agendamento;
    const novo = !agendamento.id;
    const id = agendamento.id || conferencia.novoId || this.bancoDados.gerarNovoId();
    const registro = novo
      ? this.completarNovo(agendamento, manterSituacao, await this.quemCadastra())
      : await this.datarMudancas(agendamento, id);
    const { ofertas = [], visto, repetido } = conferencia;
    const antigas = visto?.usuario === agendamento.usuario ? visto?.informativos : null;
    this.copiarRespostas(agendamento.usuario, respostasDoTitular(agendamento), antigas);
    const disputado =
      ofertas.length > 0 ||
      repetido ||
      agendamento.pacote ||
      (visto && camposConferidos(agendamento).length > 0);
    const incerto = novo && this.incertos.has(caminhoAgendamento(estabelecimento, id));
    if (incerto || (disputado && !this.permissoes.cache)) {
      const conferido = { ...registro, id };
      try {
        const dados = novo ? agendamento : null;
        return await this.conferirEGravar(conferido, dados, conferencia, !incerto);
      } catch (erro) {
        if (!(erro instanceof SemServidor)) throw erro;
      }
    }
    const registros = this.agendamentos.em(estabelecimento);
    return novo
      ? registros.substituir(id, { ...registro, id })
      : // Somebody may have deleted it meanwhile: it must not come back as a few fields.
        registros.atualizar(id, { ...registro, id });
  }

  /**
   * Makes many bookings with one press, above 500 writes in several steps. Each has its id from before the first press:
   * pressing again completes what is missing, doubles nothing, and keeps what has happened to the others since. A situation
   * that is given is kept.
   */
  async criarAgendamentos(
    grupos: readonly GrupoAgendamentos[],
    aoAvancar?: OpcoesGravarTudo['aoAvancar'],
    aoExcluir?: OpcoesGravarTudo['aoExcluir'],
  ): Promise<true | null> {
    const usuarioCadastro = await this.quemCadastra();
    const registros = grupos.map(({ agendamentos, junto = [] }) => [
      ...junto,
      ...agendamentos.map((agendamento) =>
        this.agendamentos
          .em(agendamento.estabelecimento)
          .paraSubstituir(
            agendamento.id,
            this.completarNovo(agendamento, true, usuarioCadastro) as Agendamento,
          ),
      ),
    ]);
    const contagem = grupos.map(({ agendamentos }) => agendamentos.length || 1);
    const criados = await this.bancoDados.gravarTudo(await this.semRepetir(registros), {
      aoAvancar,
      aoExcluir,
      contagem,
      novos: true,
    });
    if (criados) {
      for (const { caminho } of registros.flat()) this.incertos.delete(caminho!);
      const respostas = respostasPorCliente(grupos.flatMap(({ agendamentos }) => agendamentos));
      for (const [cliente, dadas] of respostas) this.copiarRespostas(cliente, dadas);
    }
    return criados;
  }

  async atualizarSituacaoAgendamento(
    estabelecimento: string,
    id: string,
    situacao: SituacoesAgendamento,
  ): Promise<unknown> {
    const registros = this.agendamentos.em(estabelecimento);
    const mudancas: Partial<Agendamento> = {
      situacao,
      // Sent later, it counts as of now: the client may cancel meanwhile.
      dataSituacao: this.permissoes.cache
        ? this.i18n.obterHorarioAtual()
        : this.bancoDados.dataServidor(),
    };
    const comHistorico = await firstValueFrom(
      this.permissoes.funcionalidadeHabilitada(Funcionalidades.agendamentosHistoricoSituacoes),
    );
    const atual =
      comHistorico &&
      (await firstValueFrom(
        this.bancoDados.obterDocAtual<Agendamento>(caminhoAgendamento(estabelecimento, id)),
      ));
    if (atual) mudancas.historicoSituacoes = historicoComAtual(atual);
    return registros.atualizar(id, mudancas);
  }

  /** The same as `salvarAgendamento` of a situation, among other writes of one press. */
  paraSalvarSituacao({
    estabelecimento,
    id,
    situacao,
  }: Pick<Agendamento, 'estabelecimento' | 'id' | 'situacao'>): Escrita {
    const dataSituacao = this.bancoDados.dataServidor();
    return this.agendamentos.em(estabelecimento).paraAtualizar(id, { situacao, dataSituacao });
  }

  /** What was received for it goes along: only what somebody saw when asked. */
  excluirAgendamento(
    visto: Pick<Agendamento, 'estabelecimento' | 'id' | 'pacote' | 'situacaoPagamento'>,
  ): Promise<true | null> {
    const { estabelecimento, id } = visto;
    return this.bancoDados.conferirEGravar<[Agendamento]>(
      [caminhoAgendamento(estabelecimento, id)],
      ([guardado]) =>
        guardado && recebido(guardado) && !recebido(visto)
          ? ACABOU_DE_SER_PAGO
          : [this.agendamentos.em(estabelecimento).paraExcluir(id)],
    );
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

  /** What a client answered keeps the own file up to date. No booking waits for it, nor fails with it. */
  private copiarRespostas(
    cliente: Id,
    respostas?: RespostaInformativo[] | null,
    antigas?: RespostaInformativo[] | null,
  ): void {
    this.clientes
      .atualizarCamposCadastroClienteInformativos(cliente, respostas, antigas)
      .catch((erro) => console.error('atualizarCamposCadastroClienteInformativos', erro));
  }

  /**
   * Of a new record that an earlier press has stored, only what this one sends otherwise: all else may have changed since,
   * such as its payment.
   */
  private async semRepetir(grupos: readonly (readonly Escrita[])[]): Promise<Escrita[][]> {
    const repetidos = grupos.flat().filter(({ caminho }) => this.incertos.has(caminho!));
    const lidos = await Promise.all(
      repetidos.map(({ caminho }) => this.bancoDados.obterDocServer(caminho)),
    );
    const guardados = new Set(repetidos.filter((_, i) => lidos[i]));
    return grupos.map((grupo) =>
      grupo.flatMap((escrita): Escrita | Escrita[] => {
        if (escrita.operacao === 'atualizar' || escrita.operacao === 'excluir') return escrita;
        const { caminho, valor } = escrita;
        const versoes = [...(this.incertos.get(caminho!) ?? []), valor];
        this.incertos.set(caminho!, versoes);
        if (!guardados.has(escrita)) return escrita;
        const mudancas = mudancasEntre(versoes);
        return Object.keys(mudancas).length
          ? { operacao: 'atualizar', caminho, valor: mudancas }
          : [];
      }),
    );
  }

  private quemCadastra(): Promise<string | null> {
    return this.permissoes.obterIdUsuarioLogin().catch(() => null);
  }

  private completarNovo(
    agendamento: AgendamentoParaSalvar,
    manterSituacao: boolean,
    usuarioCadastro: string | null,
  ): AgendamentoParaSalvar {
    const inicio = this.formatar.parseDate(`${agendamento.data} ${agendamento.inicio}`);
    const agora = this.bancoDados.dataServidor();
    return {
      ...agendamento,
      dataCadastro: agora,
      usuarioCadastro,
      situacao:
        (manterSituacao && agendamento.situacao) ||
        situacaoInicial(inicio, this.i18n.obterHorarioAtual()),
      dataSituacao: agora,
      situacaoPagamento: SituacoesPagamento.Pendente,
      dataSituacaoPagamento: agora,
    };
  }

  /** A situation is dated with its change, and a new proof of payment is put where proofs are kept. */
  private async datarMudancas(
    agendamento: AgendamentoParaSalvar,
    id: string,
  ): Promise<AgendamentoParaSalvar> {
    const { estabelecimento, pgto, situacao, dataSituacao } = agendamento;
    const { situacaoPagamento, dataSituacaoPagamento } = agendamento;
    const agora = this.bancoDados.dataServidor();
    const registro = { tipo: 'agendamento' as const, id };
    return {
      ...agendamento,
      ...(situacao && !dataSituacao && { dataSituacao: agora }),
      ...(situacaoPagamento && !dataSituacaoPagamento && { dataSituacaoPagamento: agora }),
      ...(pgto && {
        pgto: await this.comprovantes.guardarComprovante(pgto, estabelecimento, registro),
      }),
    };
  }

  /**
   * Looks at the free times, the package and the stored booking, and writes while nobody else can change them.
   *
   * @param novo the fields of a new one as they were given
   * @param lancarSemServidor rejects with `SemServidor` when nobody can be asked
   */
  private async conferirEGravar(
    registro: AgendamentoParaSalvar & { id: string },
    novo: AgendamentoParaSalvar | null,
    { ofertas = [], visto }: Conferencia,
    lancarSemServidor: boolean,
  ): Promise<Gravado<Editado<Agendamento>> | null> {
    const { estabelecimento, id, pacote } = registro;
    const agendas = agendasConsideradas(ofertas.flatMap(({ servicos }) => servicos));
    const fatores = await Promise.all(
      agendas.map((agenda) => firstValueFrom(this.agendas.obterFatorHorariosAgenda(agenda))),
    );
    const caminho = caminhoAgendamento(estabelecimento, id);
    const dias = ['dias', 'ocupacao'].flatMap((tipo) =>
      agendas.map(
        (agenda) =>
          `/estabelecimentos/${estabelecimento}/agenda/${agenda}/${tipo}/${ofertas[0].data}`,
      ),
    );
    const pacotes = pacote
      ? [caminhoRegistro(estabelecimento, { tipo: 'lancamento', id: pacote })]
      : [];
    const aindaLivre = (
      { data, visita, servicos, guardada = {} }: OfertaHorario,
      lidos: (object | null)[],
    ) => {
      const abertos = agendas.map((agenda, i) => {
        const horarios = horariosDoDia(lidos[i] as DiaAgenda | null);
        const ocupacao = lidos[agendas.length + i] as OcupacaoAgenda | null;
        const dia = diaSemVisita({ data, agenda }, guardada, horarios, ocupacao);
        return [agenda, { fator: fatores[i], ...dia }];
      });
      return !!visitaLivre(visita, servicos, Object.fromEntries(abertos));
    };
    let ocupada = undefined as OfertaHorario | undefined;
    const gravado = await this.bancoDados.conferirEGravar<object[]>(
      [caminho, ...dias, ...pacotes],
      ([guardado, ...lidos]) => {
        const existente = guardado as Partial<Agendamento> | null;
        if (!novo && !existente) return EXCLUIDO;
        if (visto && existente && mudouDesde(visto, existente, registro)) return ALTERADO;
        const usado = pacote && existente?.pacote !== pacote;
        if (usado && !temSaldo((lidos.at(-1) ?? {}) as Lancamento)) return PACOTE_SEM_SALDO;

        // Where it stands already, it was put by the press before, whose answer was lost.
        const noLugar = existente && mesmoHorario(registro, existente);
        ocupada = noLugar ? undefined : ofertas.find((oferta) => !aindaLivre(oferta, lidos));
        if (ocupada) return [];
        if (novo) this.incertos.set(caminho, [novo]);
        return existente
          ? // What happened to a new one since that press stays.
            [{ operacao: 'atualizar', caminho, valor: novo ?? registro }]
          : [{ operacao: 'setar', caminho, valor: registro }];
      },
      { lancarSemServidor },
    );
    if (gravado && ocupada) throw new HorarioOcupado(ocupada);
    if (gravado) this.incertos.delete(caminho);
    return gravado && registro;
  }
}

const caminhoAgendamento = (estabelecimento: Id, id: string): string =>
  `${colecaoAgendamentos(estabelecimento)}/${id}`;
