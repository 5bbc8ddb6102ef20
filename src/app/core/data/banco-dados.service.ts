import { Injectable, inject } from '@angular/core';
import { Store } from '@ngxs/store';
import {
  Observable,
  catchError,
  concatMap,
  defer,
  distinctUntilChanged,
  filter,
  finalize,
  firstValueFrom,
  from,
  ignoreElements,
  map,
  merge,
  of,
  race,
  retry,
  share,
  switchMap,
  take,
  takeUntil,
  tap,
  throwError,
  timer,
} from 'rxjs';
import { ModaisService } from '../dialogs/modais.service';
import { ReportarOcorrencia } from '../errors/reportar-erros.actions';
import { AMBIENTE, BLOQUEAR_BD_SELECTOR } from '../tokens';
import { iguais } from '../utils/diff-objetos';
import { Conexao } from './conexao';
import { EdicoesRecusadas } from './edicoes-recusadas';
import { EnviosGuardados } from './envios-guardados';
import { FirestoreService } from './firestore.service';
import { FunctionsService } from './functions.service';
import type { PassoConsulta } from './query';
import { RenovacaoLogin } from './renovacao-login';
import { requisitarJson } from './request';
import { semToken } from './secrets';
import { WriteLogService, type Operacao } from './write-log.service';
import {
  agruparLotes,
  faltouEspaco,
  mensagemGravacao,
  mensagemRecusa,
  SEM_CONEXAO,
  SEM_ESPACO,
  SEM_RESPOSTA,
  semResposta,
  SemServidor,
  type Escrita,
} from './writes';

export interface OpcoesGravacao {
  /** For writes that no user asked for: a failure is reported, and nothing is shown. */
  silencioso?: boolean;
  /** For a document that comes and goes, such as a cart: what is changed in one that is gone begins the next. */
  recriar?: boolean;
}

export interface OpcoesGravarTudo extends OpcoesGravacao {
  /** For the overlay: how many records are stored by now. */
  aoAvancar?: (feitos: number, total: number) => void;
  /** For how many records each item of the list counts, such as a package with its bookings; one unless given. */
  contagem?: readonly number[];
  /** What is set is new, under ids that were made for it. */
  novos?: boolean;
  /** Looks at what is deleted as it is stored by then; a text refuses, as in `conferirEGravar`. */
  aoExcluir?: (guardado: { id: string }) => string | null;
}

export interface OpcoesConferir extends OpcoesGravacao {
  /** For what the device may keep instead: without a server it rejects with `SemServidor`, and nothing is written. */
  lancarSemServidor?: boolean;
}

export type Gravado<T> = T & { id: string };

const ESPERA_REPETIR_LEITURA = 30_000;
/** How long a save waits for a server that answers nothing else either, and for one that does: as long as it is shown. */
const ESPERA_SEM_SERVIDOR = 3_000;
const ESPERA_REPETIR_PERGUNTA = 5_000;
const ESPERA_GRAVACAO = 15_000;
/** What comes sooner needs no question. */
const DEMORA = 1_500;
const INTERVALO_AVISOS = 3_000;

/**
 * The one door to the back end: documents, server functions and the REST API.
 *
 * Reads never fail: they are tried again until they succeed. Writes never reject: they resolve with what was written,
 * or with null once the failure has been shown. Function calls fail towards the caller, who shows the message.
 *
 * Which write when:
 * - one record: `setarAtualizarValor` (some fields), `atualizarValor` (it must exist), `setarValor` (all of it),
 *   `removerValor`. Offline they are kept on the device.
 * - several records of one press: `gravarTudo`, all or none.
 * - money, a free time, or anything else that two people may take at once: `conferirEGravar`.
 */
@Injectable({ providedIn: 'root' })
export class BancoDadosService {
  private readonly ambiente = inject(AMBIENTE);
  private readonly conexao = inject(Conexao);
  private readonly store = inject(Store);
  private readonly firestore = inject(FirestoreService);
  private readonly functions = inject(FunctionsService);
  private readonly renovacao = inject(RenovacaoLogin);
  private readonly log = inject(WriteLogService);
  private readonly modais = inject(ModaisService);
  private readonly edicoes = inject(EdicoesRecusadas);
  private readonly guardados = inject(EnviosGuardados);
  private readonly seletorBloqueio = inject(BLOQUEAR_BD_SELECTOR);

  private desconectado = false;
  private ultimoAviso = 0;
  private avisouSemEspaco = false;

  /**
   * The live list; one null without a path. An empty one comes only when the server has said so, now or before. With
   * `cache` off nothing comes before the server has answered.
   */
  obterDocs<T>(
    caminho: string | null | undefined,
    passos: readonly PassoConsulta[] = [],
    cache = true,
  ): Observable<T[] | null> {
    if (!caminho) {
      return this.null();
    }
    return this.firestore
      .obterDocs<T>(caminho, passos, cache)
      .pipe(retry({ delay: (erro) => this.retryWhenAtualizarToken(`obterDocs ${caminho}`, erro) }));
  }

  /** Whether this device has read the whole list before, so that it need not wait for the server. */
  foiLida(caminho: string): Observable<boolean> {
    return this.firestore.foiLida(caminho);
  }

  /**
   * The live record, null while it does not exist; what is equal to the value before is not passed on.
   *
   * @param aguardar what this device has never read is waited for; else it counts as missing while offline
   */
  obterDoc<T>(
    caminho: string | null | undefined,
    cache = true,
    aguardar = false,
  ): Observable<T | null> {
    if (!caminho) {
      return this.null();
    }
    return this.firestore
      .obterDoc<T>(caminho, cache, aguardar)
      .pipe(
        retry({ delay: (erro) => this.retryWhenAtualizarToken(`obterDoc ${caminho}`, erro) }),
        distinctUntilChanged<T | null>(iguais),
      );
  }

  /** The live record as the server has it; as long as nobody can ask the server, as this device knows it. */
  obterDocAtual<T>(caminho: string | null | undefined): Observable<T | null> {
    const doServidor$ = this.obterDoc<T>(caminho, false).pipe(share());
    const demora$ = timer(DEMORA).pipe(
      switchMap(() => this.conexao.responde()),
      ignoreElements(),
    );
    const doAparelho$ = merge(demora$, this.conexao.offline$).pipe(
      take(1),
      switchMap(() => this.obterDoc<T>(caminho)),
      takeUntil(doServidor$),
    );
    return merge(doAparelho$, doServidor$).pipe(distinctUntilChanged<T | null>(iguais));
  }

  obterDocPromise<T>(caminho: string | null | undefined, cache = true): Promise<T | null> {
    return firstValueFrom(this.obterDoc<T>(caminho, cache));
  }

  /** One read from the server, which may fail. */
  async obterDocServer<T>(caminho: string | null | undefined): Promise<T | null> {
    try {
      return caminho ? await this.firestore.obterDocServer<T>(caminho) : null;
    } catch (erro) {
      // The database client says it in English.
      if (semResposta(erro as { code?: string })) throw new Error(SEM_CONEXAO);
      throw erro;
    }
  }

  /** Whether the server keeps the record from who is signed in: live reads of it wait until that changes. */
  leituraNegada(caminho: string | null | undefined): Promise<boolean> {
    return this.obterDocServer(caminho).then(
      () => false,
      (erro: { code?: string }) => erro.code === 'permission-denied',
    );
  }

  null(): Observable<null> {
    return of(null);
  }

  /** Replaces the whole document. */
  setarValor<T extends object>(
    caminho: string,
    valor: T,
    opcoes?: OpcoesGravacao,
  ): Promise<Gravado<T> | null> {
    const gravado = this.removerObservables(valor);
    this.gravarLog('setar', caminho, gravado);
    return this.gravar('setarValor', caminho, comId(gravado, caminho), opcoes, () =>
      this.firestore.setarValor(caminho, gravado),
    );
  }

  /**
   * Writes the given top-level fields, and makes the document when there is none. Null is stored, undefined deletes the
   * field, and a field that is not given stays as it is. A map replaces the stored map whole, unless `comMudancas` says
   * what was changed in it.
   *
   * What somebody sees on this device is only changed: deleted meanwhile, it does not come back as a few fields, and the
   * write is refused.
   */
  setarAtualizarValor<T extends object>(
    caminho: string,
    valor: T,
    opcoes?: OpcoesGravacao,
  ): Promise<Gravado<T> | null> {
    const gravado = this.removerObservables(valor);
    this.gravarLog('setar', caminho, gravado);
    return this.gravar('setarAtualizarValor', caminho, comId(gravado, caminho), opcoes, () =>
      this.firestore.setarCampos(caminho, gravado, opcoes?.recriar),
    );
  }

  /** As `setarAtualizarValor`, for a document that must exist. */
  atualizarValor<T extends object>(
    caminho: string,
    valor: T,
    opcoes?: OpcoesGravacao,
  ): Promise<Gravado<T> | null> {
    const gravado = this.removerObservables(valor);
    this.gravarLog('atualizar', caminho, gravado);
    return this.gravar('atualizarValor', caminho, comId(gravado, caminho), opcoes, () =>
      this.firestore.atualizarValor(caminho, gravado),
    );
  }

  removerValor(caminho: string, opcoes?: OpcoesGravacao): Promise<true | null> {
    this.gravarLog('excluir', caminho);
    return this.gravar('removerValor', caminho, true as const, opcoes, () =>
      this.firestore.removerValor(caminho),
    );
  }

  /**
   * Stores a list of records, all or none. What belongs together of one record (a booking and its entry) is a list in
   * the list. Above 500 writes it takes several commits; a failure then says how many records are missing.
   *
   * Nothing is kept on the device: offline it fails at once. Give new records their id before the first press: pressing
   * again then completes what is missing, and doubles nothing.
   */
  async gravarTudo(
    registros: readonly (Escrita | readonly Escrita[])[],
    { aoAvancar, contagem, novos, aoExcluir, ...opcoes }: OpcoesGravarTudo = {},
  ): Promise<true | null> {
    const ate = (fim: number) =>
      contagem?.slice(0, fim).reduce((soma, quantos) => soma + quantos, 0) ?? fim;
    const total = ate(registros.length);
    let gravados = 0;
    let feitos = 0;
    for (const lote of agruparLotes(registros.map((registro) => [registro].flat()))) {
      const escritas = lote.flat().map((escrita) => this.semObservables(escrita));
      const gravado = await this.gravarJuntas(
        () => this.gravarLote(escritas, novos, aoExcluir),
        () => escritas,
        opcoes,
        ({ message }) => {
          if (total < 2) return '';
          const destino = message === SEM_RESPOSTA ? 'estão sem confirmação' : 'não foram salvos';
          return ` ${total - feitos} de ${total} registros ${destino}.`;
        },
      );
      if (!gravado) return null;
      feitos = ate((gravados += lote.length));
      aoAvancar?.(feitos, total);
    }
    return true;
  }

  /**
   * For what must not happen twice, such as a payment or a taken time: reads stored records (null for a missing one)
   * and writes what `decidir` makes of them, all or none, while nobody else changes them. A text in place of the list
   * refuses: the person reads it, and nothing is written. `decidir` may be asked several times and reads nothing else.
   *
   *     bancoDados.conferirEGravar<[Agendamento]>([caminho], ([agendamento]) =>
   *       agendamento?.situacaoPagamento === 'Pago' ? 'Já foi pago!' : [pagamento, lancamento]);
   */
  conferirEGravar<T extends readonly object[]>(
    caminhos: { readonly [K in keyof T]: string },
    decidir: (registros: { [K in keyof T]: T[K] | null }) => readonly Escrita[] | string,
    opcoes: OpcoesConferir = {},
  ): Promise<true | null> {
    let escritas: readonly Escrita[] = [];
    return this.gravarJuntas(
      () =>
        this.firestore.conferirEGravar(caminhos, (registros) => {
          const decisao = decidir(registros as { [K in keyof T]: T[K] | null });
          if (typeof decisao === 'string') throw new Recusa(decisao);
          return (escritas = decisao.map((escrita) => this.semObservables(escrita)));
        }),
      () => escritas,
      opcoes,
    );
  }

  /** Deletes every matching document. Needs the server, and rejects when it fails. */
  removerDocsColecao(caminho: string, passos: readonly PassoConsulta[] = []): Promise<void> {
    return firstValueFrom(
      this.executarOperacao(() =>
        this.firestore.removerDocsColecao(caminho, passos, (removido) =>
          this.gravarLog('excluir', removido),
        ),
      ),
    );
  }

  /** Calls a server function with each subscription; fails with the server's error, whose `message` is for people. */
  executarFuncao<T = unknown>(funcao: string, params: unknown): Observable<T> {
    return defer(() => {
      this.gravarLog('funcao', funcao, params);
      return this.executarOperacao(() => this.functions.executarFuncao<T>(funcao, params));
    });
  }

  /** GET without a body, else POST. A failure gives null, or with `lancarErro` an error with the server's message. */
  consultarApi<T = unknown>(
    caminho: string | null | undefined,
    body?: unknown,
    lancarErro = false,
  ): Observable<T | null> {
    const url = this.obterUrlApi(caminho);
    if (!url) {
      return this.null();
    }
    return requisitarJson<T>(url, body === '' ? undefined : body).pipe(
      catchError(({ corpo, message }: { corpo?: { error?: unknown }; message: string }) => {
        const mensagem = typeof corpo?.error === 'string' ? corpo.error : message;
        if (lancarErro) {
          return throwError(() => new Error(mensagem));
        }
        console.error('consultarApi', semToken(caminho!), semToken(mensagem));
        return this.null();
      }),
    );
  }

  obterUrlApi(caminho: string | null | undefined): string | null {
    return caminho && this.ambiente.api ? `${this.ambiente.api}${caminho}` : null;
  }

  /** A field set to this gets the server's time of the write. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- it is read as a timestamp, but is none yet
  dataServidor(): any {
    return this.firestore.serverTimestamp();
  }

  /** A field set to one of these keeps its stored list, with the item (once) or without it. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- it is read as a list, but is none yet
  comItem(item: unknown): any {
    return this.firestore.comItem(item);
  }

  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  semItem(item: unknown): any {
    return this.firestore.semItem(item);
  }

  gerarNovoId(): string {
    return this.firestore.gerarNovoId();
  }

  /** Resolves once the server has answered all writes that were made so far, also those kept on the device. */
  aguardarEnvio(): Promise<void> {
    return this.firestore.aguardarEnvio();
  }

  /** With true, takes the database offline and keeps failures to the console. */
  async desconectar(desconectado: boolean): Promise<void> {
    this.desconectado = desconectado;
    console.warn('Conexão desconecatada:', desconectado);
    await this.conexao.cortar(desconectado);
  }

  /**
   * For signing out, before the app starts again: the device forgets the documents, unless there are unsent writes.
   * Call it while the person is still signed in: the server takes their writes from nobody else.
   */
  async encerrar(): Promise<void> {
    this.desconectado = true;
    await this.firestore
      .encerrar()
      .catch((erro) => console.error('BancoDadosService.encerrar', erro));
  }

  /** Starts an operation at once, unless the installed version has expired. */
  executarOperacao<T>(operacao: () => Promise<T> | Observable<T>): Observable<T> {
    if (this.store.selectSnapshot(this.seletorBloqueio)) {
      const erro = new Error('Operação não pode ser realizada, atualize seu aplicativo!');
      console.error(erro.message);
      return throwError(() => erro);
    }
    return from(operacao()).pipe(finalize(() => this.firestore.avisarMudanca()));
  }

  /** Emits when a failed read may be tried again; one that was denied, once the sign-in has been renewed. */
  retryWhenAtualizarToken(
    local: string,
    erro: { code?: string; message?: string },
  ): Observable<unknown> {
    if (erro?.code !== 'permission-denied') {
      this.reportarErro(local, erro);
      this.avisarSemEspaco(erro);
      return timer(ESPERA_REPETIR_LEITURA);
    }
    console.warn(local, erro.code);
    if (this.renovacao.repetida) this.reportarErro(local, erro);
    return this.renovacao.renovar();
  }

  gravarLog(operacao: Operacao['operacao'], caminho: string, valor?: unknown): void {
    this.log.registrar({ operacao, caminho, valor });
  }

  reportarErro(local: string, erro: unknown): Observable<null> {
    if (!this.desconectado) {
      this.store.dispatch(new ReportarOcorrencia({ local, erro }));
    }
    console.error(local, erro);
    return this.null();
  }

  /** Fields ending in "$" belong to a screen's view model and are never stored. */
  removerObservables<T extends object>(valor: T): T {
    return Object.fromEntries(Object.entries(valor).filter(([campo]) => !campo.endsWith('$'))) as T;
  }

  private gravarLote(
    escritas: readonly Escrita[],
    novos: boolean | undefined,
    aoExcluir: OpcoesGravarTudo['aoExcluir'],
  ): Promise<void> {
    if (!aoExcluir) return this.firestore.gravarTudo(escritas, novos);
    const excluidos = escritas.flatMap(({ operacao, caminho }) =>
      operacao === 'excluir' && caminho ? caminho : [],
    );
    const conferir = (guardados: unknown[]) => {
      for (const guardado of guardados as ({ id: string } | null)[]) {
        const motivo = guardado && aoExcluir(guardado);
        if (motivo) throw new Recusa(motivo);
      }
      return escritas;
    };
    return this.firestore.conferirEGravar(excluidos, conferir, novos);
  }

  private async gravarJuntas(
    operacao: () => Promise<void>,
    escritas: () => readonly Escrita[],
    { silencioso = false, lancarSemServidor = false }: OpcoesConferir,
    complemento: (erro: Error) => string = () => '',
  ): Promise<true | null> {
    try {
      await firstValueFrom(this.executarOperacao(operacao));
      return true;
    } catch (erro) {
      if (lancarSemServidor && erro instanceof SemServidor) throw erro;
      if (!(erro instanceof Recusa)) this.reportarErro('gravarTudo', erro);
      if (!silencioso) {
        this.modais.mostrarErro(
          new Error(mensagemGravacao(erro as Error) + complemento(erro as Error)),
        );
      }
      return null;
    } finally {
      this.log.registrarTodas(escritas());
    }
  }

  private semObservables(escrita: Escrita): Escrita {
    return 'valor' in escrita
      ? { ...escrita, valor: this.removerObservables(escrita.valor) }
      : escrita;
  }

  /**
   * Where the server can't be reached, the write counts as kept on the device, from where the database client sends it. It
   * may still be refused later: then what was entered in an edit screen comes back.
   */
  private gravar<R>(
    nome: string,
    caminho: string,
    resultado: R,
    { silencioso = false }: OpcoesGravacao = {},
    operacao: () => Promise<void>,
  ): Promise<R | null> {
    const edicao = silencioso ? null : this.edicoes.enviando;
    let seguiu = false;
    const enviado = firstValueFrom(this.executarOperacao(operacao)).then(
      () => resultado,
      (erro) => {
        this.reportarErro(`${nome} ${caminho}`, erro);
        const mensagem = seguiu ? mensagemRecusa(erro) : mensagemGravacao(erro);
        const mostrar = () => this.modais.mostrarErro(new Error(mensagem));
        if (seguiu && edicao) this.edicoes.devolver(edicao, mensagem).catch(mostrar);
        else if (!silencioso) mostrar();
        return null;
      },
    );
    const guardado$ = this.semResposta().pipe(
      concatMap(() => this.firestore.aguardarGuardado(caminho)),
      concatMap(async () => silencioso || this.guardados.anotar(caminho, edicao)),
      tap(() => {
        seguiu = true;
        if (!silencioso) this.avisarGuardado();
      }),
      map(() => resultado),
    );
    return firstValueFrom(race(from(enviado), guardado$));
  }

  /**
   * Emits once nobody should wait for the answer to a write any longer. As long as the server answers questions, it is
   * worth waiting for: what it refuses is then still on the screen.
   */
  private semResposta(): Observable<unknown> {
    const semServidor$ = timer(ESPERA_SEM_SERVIDOR, ESPERA_REPETIR_PERGUNTA).pipe(
      switchMap(() => this.conexao.responde()),
      filter((responde) => !responde),
    );
    return merge(semServidor$, timer(ESPERA_GRAVACAO), this.conexao.offline$).pipe(take(1));
  }

  /** Once: all that is opened from now on fails. */
  private avisarSemEspaco(erro: { message?: string }): void {
    if (this.avisouSemEspaco || !faltouEspaco(erro)) return;
    this.avisouSemEspaco = true;
    this.modais.mostrarErro(new Error(SEM_ESPACO));
  }

  /** One toast for all records of a save. */
  private avisarGuardado(): void {
    if (Date.now() - this.ultimoAviso < INTERVALO_AVISOS) {
      return;
    }
    this.ultimoAviso = Date.now();
    this.modais
      .mostrarToast({
        message: 'Salvo neste aparelho, será enviado!',
        duration: INTERVALO_AVISOS,
        position: 'top',
      })
      .catch((erro) => console.error('BancoDadosService.avisarGuardado', erro));
  }
}

/** Why nothing was written, for the person to read. */
class Recusa extends Error {}

const comId = <T extends object>(valor: T, caminho: string): Gravado<T> => ({
  ...valor,
  id: caminho.slice(caminho.lastIndexOf('/') + 1),
});
