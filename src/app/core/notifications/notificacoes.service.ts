/*
 * Reads and writes the inbox, the device tokens, and an establishment's credits and sending rules.
 * Inbox and token calls go straight to BancoDadosService; credits and rules each have a
 * RecordService. Their lists follow `permissoes.estabelecimento$`, so a switch of establishment
 * replaces what an open subscription shows. The saves read that stream once instead and write the
 * current establishment over whatever the record carried. The report comes from an API call that
 * needs the session token.
 */
import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  connect,
  debounceTime,
  delay,
  firstValueFrom,
  map,
  merge,
  of,
  skip,
  switchMap,
  take,
  type Observable,
} from 'rxjs';
import { BancoDadosService, type Gravado } from '../data/banco-dados.service';
import { limitar, onde, ondeUmDe, ordenar } from '../data/query';
import { RecordService, type Editado } from '../data/record-service';
import type { MetodoNotificacao } from '../enums/notificacao';
import { AnexosService } from '../files/anexos.service';
import type { Arquivo } from '../files/arquivo.model';
import { FormatarDados } from '../format/formatar-dados';
import { PermissoesService } from '../identity/permissoes.service';
import { compararPor } from '../utils/comparar';
import { compartilhar } from '../utils/fluxos';
import { Memoizar } from '../utils/memoizar';
import type { RegistroRelatorioNotificacao } from './registro-notificacao.model';
import type {
  ConfigNotificacao,
  CreditoNotificacao,
  Notificacao,
  TokenNotificacao,
} from './notificacao.model';

type Id = string | null | undefined;

/** The device that gets a person's pushes. */
export type RegistroToken = Omit<TokenNotificacao, 'id' | 'data'>;

const INBOX = '/notificacoes/metodos/aplicativo';
const TOKENS = '/notificacoes/info/tokens';
const CONFIGURACOES = '/notificacoes/info/configuracoes';

/**
 * Bounds each query and, where several are merged, the merged list again.
 */
const LIMITE_INBOX = 20;
/** Every change of one notification delivers the list anew; nobody waits for the first one. */
const PAUSA_INBOX = 3_000;

/** The person's notifications, which the server writes, and what an establishment sets up for sending its own. */
@Injectable({ providedIn: 'root' })
export class NotificacoesService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly anexos = inject(AnexosService);
  private readonly formatar = inject(FormatarDados);

  private readonly creditos = new RecordService<CreditoNotificacao>('/notificacoes/info/creditos', {
    // Subtracting a from b puts the newest first; a credit without a usable date counts as 0 and
    // goes last.
    ordem: (a, b) => this.momento(b.dataCadastro) - this.momento(a.dataCadastro),
  });
  private readonly configuracoes = new RecordService<ConfigNotificacao>(CONFIGURACOES, {
    ordem: compararPor('nome'),
  });

  // The signed-in person

  /** The latest, newest first; none while nobody is signed in. Without establishments those of all. */
  obterNotificacoes(estabelecimentos: string[] | string | null): Observable<Notificacao[]> {
    // `connect` lets both branches share one subscription to the inbox. The first list passes at
    // once, later ones only after 3 s of quiet: lists at 0, 1 and 2 s give one at 0 s and the last
    // one at 5 s. A change of user drops whatever is still waiting. Signed out, the empty list
    // itself comes 3 s late, and a sign-in before that cancels it.
    return this.permissoes.idUsuario$.pipe(
      switchMap((usuario) =>
        usuario
          ? this.inbox(usuario, estabelecimentos).pipe(
              connect((listas$) =>
                merge(listas$.pipe(take(1)), listas$.pipe(skip(1), debounceTime(PAUSA_INBOX))),
              ),
            )
          : of([]).pipe(delay(PAUSA_INBOX)),
      ),
    );
  }

  obterNotificacao(id: string): Observable<Notificacao | null> {
    return this.bancoDados.obterDoc<Notificacao>(`${INBOX}/${id}`, false);
  }

  /** Marks it as seen. */
  setarVisualizacao({ id }: Pick<Notificacao, 'id'>): Promise<unknown> {
    const dataVisualizacao = this.bancoDados.dataServidor();
    return this.bancoDados.atualizarValor(
      `${INBOX}/${id}`,
      { dataVisualizacao },
      { silencioso: true },
    );
  }

  /** One device a person and app: the last one that was registered. */
  async salvarTokenNotificacoes(registro: RegistroToken): Promise<unknown> {
    const { usuario, estabelecimento } = registro;
    const guardados = await firstValueFrom(
      this.bancoDados.obterDocs<TokenNotificacao>(
        TOKENS,
        [onde('usuario', '==', usuario), onde('estabelecimento', '==', estabelecimento)],
        false,
      ),
    );
    // The first record found is kept and its id used again, the others are deleted: three records
    // become one. The deletions are awaited, so if one fails the new token is not written.
    const [atual, ...repetidos] = guardados ?? [];
    await Promise.all(
      repetidos.map(({ id }) =>
        this.bancoDados.removerValor(`${TOKENS}/${id}`, { silencioso: true }),
      ),
    );
    const id = atual?.id ?? this.bancoDados.gerarNovoId();
    // What follows the spread wins over the registration. A registration without `deviceId` keeps
    // the stored one, and null is written when neither has it.
    return this.bancoDados.setarAtualizarValor(
      `${TOKENS}/${id}`,
      {
        ...registro,
        id,
        data: this.bancoDados.dataServidor(),
        deviceId: registro.deviceId ?? atual?.deviceId ?? null,
      },
      { silencioso: true },
    );
  }

  // Credits and rules of the current establishment

  /** The newest first; inactive ones only for the platform's own people. */
  @Memoizar()
  obterCreditosNotificacoes(): Observable<CreditoNotificacao[]> {
    // Nothing is queried until both the establishment and the permission are known; a change of
    // either starts a new query and drops the old one.
    return combineLatest([
      this.permissoes.estabelecimento$,
      this.permissoes.possuiPermissaoAdministradorGeral(),
    ]).pipe(
      switchMap(([estabelecimento, todos]) => this.creditosDe(estabelecimento, todos)),
      compartilhar(),
    );
  }

  @Memoizar()
  obterCreditoNotificacoes(id: Id): Observable<CreditoNotificacao | false> {
    return this.doEstabelecimento(this.creditos.obter(id));
  }

  async salvarCreditoNotificacoes(
    credito: Partial<CreditoNotificacao>,
  ): Promise<Gravado<Editado<CreditoNotificacao>> | null> {
    // Without a current establishment nothing is written and the caller gets null.
    const estabelecimento = await firstValueFrom(this.permissoes.estabelecimento$);
    if (!estabelecimento) return null;
    // A new credit starts with its whole quantity as balance: 100 bought gives `saldo` 100. An
    // edit adds no balance here, so changing a credit with 40 of 100 left does not fill it up
    // again.
    const saldo = credito.id ? {} : { saldo: credito.quantidade };
    return this.creditos.salvar({ ...credito, ...saldo, estabelecimento });
  }

  excluirCreditoNotificacoes(id: Id): Promise<true | null> {
    return this.creditos.excluir(id);
  }

  @Memoizar()
  obterConfiguracoesNotificacoes(): Observable<ConfigNotificacao[]> {
    return this.permissoes.estabelecimento$.pipe(
      switchMap((estabelecimento) => this.configuracoesDe(estabelecimento)),
      compartilhar(),
    );
  }

  @Memoizar()
  obterConfiguracaoNotificacoes(id: Id): Observable<ConfigNotificacao | false> {
    return this.doEstabelecimento(this.configuracoes.obter(id));
  }

  async salvarConfiguracaoNotificacoes(
    config: Omit<Partial<ConfigNotificacao>, 'anexo'> & {
      anexo?: ConfigNotificacao['anexo'] | Arquivo;
    },
  ): Promise<Gravado<Editado<ConfigNotificacao>> | null> {
    const estabelecimento = await firstValueFrom(this.permissoes.estabelecimento$);
    if (!estabelecimento) return null;
    // The id is settled before saving because the attachment's path contains it; an empty id is
    // replaced too.
    const id = config.id || this.bancoDados.gerarNovoId();
    const gravado = { ...config, id, estabelecimento };
    // One that was not given stays as it is stored.
    if ('anexo' in config) {
      // The key decides, not its value: an `anexo` of null still goes through `salvarAnexo`.
      // Awaited first, so a failed upload rejects before the record is saved.
      gravado.anexo = await this.anexos.salvarAnexo(`${CONFIGURACOES}/${id}`, config.anexo);
    }
    return this.configuracoes.salvar(gravado as Editado<ConfigNotificacao>);
  }

  excluirConfiguracaoNotificacoes(id: Id): Promise<true | null> {
    return this.configuracoes.excluir(id);
  }

  /** What the establishment of the calling screen has sent in this way. Fails with the server's reason. */
  obterDadosRelatorio(
    metodo: MetodoNotificacao | null | undefined,
  ): Observable<RegistroRelatorioNotificacao[] | null> {
    // Emits null, not an empty list, while the establishment, the token or the method is missing.
    // A change of establishment or token asks again and ignores the earlier answer.
    return combineLatest([this.permissoes.obterEstabelecimentoTela(), this.permissoes.token$]).pipe(
      switchMap(([e, token]) =>
        e && token && metodo
          ? this.bancoDados.consultarApi<RegistroRelatorioNotificacao[]>(
              `/n/relatorio/${token}`,
              { e, metodo },
              true,
            )
          : of(null),
      ),
    );
  }

  private inbox(usuario: string, estabelecimentos: string[] | string | null) {
    // One query: this person's notifications, narrowed by the given condition if there is one. A
    // null result becomes an empty list, so that the merge below can flatten it.
    const consultar = (...condicao: ReturnType<typeof onde>[]) =>
      this.bancoDados
        .obterDocs<Notificacao>(
          INBOX,
          [
            onde('usuario', '==', usuario),
            ...condicao,
            ordenar('data', 'desc'),
            limitar(LIMITE_INBOX),
          ],
          false,
        )
        .pipe(map((notificacoes) => notificacoes ?? []));

    // Null and an empty string mean no filter. An empty array is truthy and passes on to the check
    // below, where it means no establishment at all.
    if (!estabelecimentos) return consultar();
    const ids = [estabelecimentos].flat();
    // `combineLatest` over no queries would complete without emitting, and the screen would get no
    // list.
    if (!ids.length) return of([]);
    // `ondeUmDe` may split the ids over several conditions, each with its own query. Each must
    // fetch the full 20, since the newest 20 may all come from one of them: three queries give up
    // to 60, sorted and cut to 20. Nothing is emitted until each query has delivered once.
    return combineLatest(ondeUmDe('estabelecimento', ids).map((um) => consultar(um))).pipe(
      map((listas) =>
        listas
          .flat()
          .sort((a, b) => this.momento(b.data) - this.momento(a.data))
          .slice(0, LIMITE_INBOX),
      ),
    );
  }

  private creditosDe(estabelecimento: string | null, todos: boolean) {
    if (!estabelecimento) return of([]);
    const ativos = todos ? [] : [onde('ativo', '==', true)];
    return this.creditos.obterTodos(onde('estabelecimento', '==', estabelecimento), ...ativos);
  }

  private configuracoesDe(estabelecimento: string | null) {
    if (!estabelecimento) return of([]);
    return this.configuracoes.obterTodos(onde('estabelecimento', '==', estabelecimento));
  }

  /** Ids come out of addresses: an edit screen never shows another establishment's record. */
  private doEstabelecimento<T extends { estabelecimento: string }>(
    registro$: Observable<T | null>,
  ): Observable<T | false> {
    // False stands for a missing record as well as for a foreign one. The current establishment is
    // watched too, so a record already on screen turns into false when the establishment changes.
    return combineLatest([registro$, this.permissoes.estabelecimento$]).pipe(
      map(([registro, atual]) =>
        registro && registro.estabelecimento === atual ? registro : (false as const),
      ),
      compartilhar(),
    );
  }

  /**
   * Milliseconds for sorting; 0 for a missing date keeps NaN out of the comparisons.
   */
  private momento(data: unknown): number {
    return this.formatar.anyToDate(data)?.getTime() ?? 0;
  }
}
