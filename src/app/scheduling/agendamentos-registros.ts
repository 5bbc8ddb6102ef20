import { inject, Injectable } from '@angular/core';
import { combineLatest, map, of, shareReplay, startWith, switchMap, type Observable } from 'rxjs';
import type { Cliente } from '../clients/cliente.model';
import { ClientesService } from '../clients/clientes.service';
import type { Pet } from '../clients/pet.model';
import { PetshopService } from '../clients/petshop.service';
import { BancoDadosService, type Gravado } from '../core/data/banco-dados.service';
import { limitar, onde, ordenar } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { SituacoesPagamento } from '../core/enums/financeiro';
import { AgendasService } from '../core/establishment/agendas.service';
import type { Estabelecimento } from '../core/establishment/estabelecimento.model';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import { HojeService } from '../core/time/hoje.service';
import { I18N } from '../core/tokens';
import { Memoizar } from '../core/utils/memoizar';
import type { AgendamentoDados, AgendamentoDetalhado } from './agendamento-dados.model';
import type { Agendamento, ExcecaoAgenda } from './agendamento.model';
import { compararHorarios } from './agendamentos.rules';

export type Id = string | null | undefined;
/** One agenda, or true for all. */
export type FiltroAgenda = string | true | null | undefined;

const LIMITE_MEUS_HORARIOS = 15;

/** The lowest part of `AgendamentosService`: stored bookings, and the exceptions of the agendas' hours. */
@Injectable()
export abstract class AgendamentosRegistros {
  protected readonly bancoDados = inject(BancoDadosService);
  protected readonly permissoes = inject(PermissoesService);
  protected readonly estabelecimentos = inject(EstabelecimentosService);
  protected readonly agendas = inject(AgendasService);
  protected readonly clientes = inject(ClientesService);
  protected readonly formatar = inject(FormatarDados);
  protected readonly i18n = inject(I18N);
  protected readonly hoje$ = inject(HojeService).hoje$;
  private readonly petshop = inject(PetshopService);

  protected readonly agendamentos = new RecordService<Agendamento>('agendamentos');
  private readonly excecoes = new RecordService<ExcecaoAgenda>('agenda/:agenda/excecoes');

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
      colecaoAgendamentos(estabelecimento),
      [onde('data', '==', data), ...daAgenda],
    );
    return this.obterDadosAgendamentos(agendamentos$, estabelecimento);
  }

  /** A booking of the signed-in customer as the server has it; null when it is nobody's, or somebody else's. */
  obterMeuAgendamento(estabelecimento: Id, id: Id): Observable<Agendamento | null> {
    return this.permissoes.idUsuario$.pipe(
      switchMap((usuario) =>
        this.bancoDados.obterDocs<Agendamento>(
          usuario && id ? colecaoAgendamentos(estabelecimento) : null,
          [onde('usuario', '==', usuario), onde('id', '==', id)],
          false,
        ),
      ),
      map((achados) => achados?.[0] ?? null),
    );
  }

  /** Those of the signed-in customer from today on, or the latest before today. Null while nobody is signed in. */
  obterMeusHorarios(passados = false, estabelecimento?: Id): Observable<Agendamento[] | null> {
    if (!estabelecimento) return of([]);
    return combineLatest([this.permissoes.idUsuario$, this.hoje$]).pipe(
      switchMap(([usuario, hoje]) =>
        usuario
          ? this.bancoDados.obterDocs<Agendamento>(colecaoAgendamentos(estabelecimento), [
              onde('usuario', '==', usuario),
              onde('dataHoraInicio', passados ? '<' : '>=', this.formatar.anyToDate(hoje)),
              ordenar('dataHoraInicio', passados ? 'desc' : 'asc'),
              limitar(LIMITE_MEUS_HORARIOS),
            ])
          : of(null),
      ),
      map((agendamentos) => {
        const ordenados = agendamentos && [...agendamentos].sort(compararHorarios);
        return passados ? (ordenados?.reverse() ?? null) : ordenados;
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
    return this.hoje$.pipe(
      switchMap((hoje) => excecoes.obterTodos(onde('data', '>=', hoje))),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  /** Several of one press: all of them or none. A single one is kept on the device while there is no connection. */
  salvarExcecoesAgenda(
    estabelecimento: string,
    agenda: string,
    excecoes: readonly ExcecaoAgenda[],
    aoAvancar?: (feitas: number, total: number) => void,
  ): Promise<unknown> {
    if (excecoes.length === 1)
      return this.salvarExcecaoAgenda(estabelecimento, agenda, excecoes[0]);
    const registros = this.excecoes.em(estabelecimento).de(agenda);
    return this.bancoDados.gravarTudo(
      excecoes.map((excecao) => registros.paraSubstituir(excecao.id, excecao)),
      { aoAvancar },
    );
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

export const colecaoAgendamentos = (estabelecimento: Id) =>
  estabelecimento ? `/estabelecimentos/${estabelecimento}/agendamentos` : null;
