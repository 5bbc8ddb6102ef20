import { Injectable, inject } from '@angular/core';
import {
  FieldPath,
  FieldValue,
  arrayRemove,
  arrayUnion,
  clearIndexedDbPersistence,
  collection,
  deleteDoc,
  deleteField,
  doc,
  getDocFromCache,
  getDocFromServer,
  getDocsFromServer,
  onSnapshot,
  runTransaction,
  serverTimestamp,
  setDoc,
  terminate,
  updateDoc,
  waitForPendingWrites,
  writeBatch,
  type DocumentReference,
  type DocumentSnapshot,
  type Query,
  type QuerySnapshot,
  type SnapshotMetadata,
  type Transaction,
} from 'firebase/firestore';
import {
  BehaviorSubject,
  NEVER,
  Observable,
  ReplaySubject,
  debounce,
  defer,
  exhaustMap,
  filter,
  finalize,
  firstValueFrom,
  from,
  map,
  merge,
  of,
  race,
  share,
  switchMap,
  takeWhile,
  tap,
  timer,
  type MonoTypeOperatorFunction,
  type ObservableInput,
} from 'rxjs';
import { comLimite } from '../utils/com-limite';
import { iguais } from '../utils/diff-objetos';
import { Conexao } from './conexao';
import { esquecerAnotacoes, esquecerLidos, estadoCache, foiRespondida } from './device-cache';
import { Firebase } from './firebase';
import type { PassoConsulta } from './query';
import {
  ESCRITAS_POR_LOTE,
  SEM_CONEXAO,
  SEM_RESPOSTA,
  SemServidor,
  camposMudados,
  semResposta,
  type Campo,
  type Escrita,
} from './writes';

const TENTATIVAS = 4;
/** As long as somebody sees that it is being saved; a full commit takes its time. */
const LIMITE_TRANSACAO = 15_000;
const LIMITE_LOTE = 30_000;
const ESPERA_SERVIDOR = 3_000;
const LIMITE_ENVIO = 5_000;
const ABERTA_SEM_LEITOR = 60_000;

const aguardando = new WeakSet<object>();

/**
 * Whether the record, as it was read, holds a write that the server has not taken yet. Lists bring the record anew once
 * it has, if the write had a server time.
 */
export const aguardaServidor = (registro: object): boolean => aguardando.has(registro);

/** A thin layer over the document database: records in, records out. */
@Injectable({ providedIn: 'root' })
export class FirestoreService {
  private readonly firebase = inject(Firebase);
  private readonly db = this.firebase.db;
  private readonly conexao = inject(Conexao);
  private readonly abertas = new Map<string, Observable<unknown>>();
  /** Documents that are read live, and exist as far as this device knows. */
  private readonly existentes = new Set<string>();
  /** How often this device had something changed. */
  private readonly mudancas$ = new BehaviorSubject(0);

  obterDocs<T>(
    caminho: string,
    passos: readonly PassoConsulta[] = [],
    cache = true,
  ): Observable<T[]> {
    const respostas$ = new Observable<QuerySnapshot>((leitor) =>
      onSnapshot(this.consulta(caminho, passos), { includeMetadataChanges: true }, leitor),
    ).pipe(
      aPartirDe(
        cache,
        (lista) => lista.empty || !foiRespondida(lista),
        (lista) => (foiRespondida(lista) ? of(true) : lista.empty ? NEVER : this.semServidor()),
        this.conexao,
      ),
      filter((lista, i) => i === 0 || lista.docChanges().length > 0),
    );
    const ler = (lista: QuerySnapshot) => lista.docs.map((documento) => lerRegistro<T>(documento)!);
    const chaves = passos.map(({ chave }) => chave);
    return cache && chaves.every(Boolean)
      ? this.compartilhar([caminho, ...chaves].join('\n'), respostas$, ler)
      : respostas$.pipe(map(ler));
  }

  /** Whether this device has read the list before. Who begins to read it meanwhile has it at once. */
  foiLida(caminho: string): Observable<boolean> {
    return new Observable<QuerySnapshot>((leitor) =>
      onSnapshot(this.consulta(caminho, []), { source: 'cache' }, leitor),
    ).pipe(
      filter((_, i) => i === 0),
      map((lista) => !lista.metadata.fromCache || foiRespondida(lista)),
    );
  }

  /** @param aguardar what this device has never read is waited for, instead of counting as missing */
  obterDoc<T>(caminho: string, cache = true, aguardar = false): Observable<T | null> {
    const ref = doc(this.db, caminho);
    const foiLido = () =>
      getDocFromCache(ref).then(
        () => true,
        () => false,
      );
    const respostas$ = new Observable<DocumentSnapshot>((leitor) =>
      onSnapshot(ref, { includeMetadataChanges: true }, leitor),
    ).pipe(
      tap((documento) => cache && this.existentes[documento.exists() ? 'add' : 'delete'](ref.path)),
      finalize(() => cache && this.existentes.delete(ref.path)),
      aPartirDe(
        cache,
        (documento) => !documento.exists(),
        () => (aguardar || !cache ? foiLido() : of(true)),
        this.conexao,
      ),
    );
    return cache
      ? this.compartilhar(`${caminho}${aguardar ? '?' : ''}`, respostas$, lerRegistro<T>)
      : respostas$.pipe(map(lerRegistro<T>));
  }

  async obterDocServer<T>(caminho: string): Promise<T | null> {
    return lerRegistro<T>(await getDocFromServer(doc(this.db, caminho)));
  }

  async setarValor(caminho: string, valor: object): Promise<void> {
    await setDoc(doc(this.db, caminho), valor);
  }

  /**
   * Writes the given top-level fields and leaves the others, in one step; makes the document when there is none.
   * A map replaces the stored map whole, unless it comes with its changes; a field given as undefined is deleted.
   *
   * What somebody sees on this device must still exist when the write arrives, or it would come back as these few fields.
   *
   * @param recriar for a document that comes and goes, and may begin anew with them
   */
  async setarCampos(caminho: string, valor: object, recriar = false): Promise<void> {
    const ref = doc(this.db, caminho);
    if (recriar || !this.existentes.has(ref.path)) {
      await setDoc(ref, apagarIndefinidos(valor), { mergeFields: camposDe(valor) });
    } else {
      await mudarCampos(
        ref,
        Object.entries(valor).map(([campo, conteudo]) => [[campo], conteudo]),
      );
    }
  }

  /** As `setarCampos`, but fails when there is no document. A field name may be a path into maps: "admin.ativo". */
  async atualizarValor(caminho: string, valor: object): Promise<void> {
    await mudarCampos(
      doc(this.db, caminho),
      Object.entries(valor).map(([campo, conteudo]) => [campo.split('.'), conteudo]),
    );
  }

  async removerValor(caminho: string): Promise<void> {
    await deleteDoc(doc(this.db, caminho));
  }

  /**
   * Commits all or none, past the device's cache, which takes seconds over a long list. Fails at once offline.
   *
   * @param novas what is set is new, under ids that nobody else has: one of them tells that all are stored
   */
  gravarTudo(escritas: readonly Escrita[], novas = false): Promise<void> {
    return this.conferirEGravar([], () => escritas, novas);
  }

  /**
   * As `gravarTudo`, for writes that depend on stored documents (null for a missing one). `decidir` is asked again when
   * somebody changed one of them meanwhile; what it throws ends it, and nothing is written.
   *
   * Without a server it fails with `SemServidor` as long as nothing was sent. When no answer came afterwards, the server is
   * asked what it has stored.
   */
  async conferirEGravar(
    caminhos: readonly string[],
    decidir: (registros: unknown[]) => readonly Escrita[],
    novas = false,
  ): Promise<void> {
    let enviadas: readonly Escrita[] = [];
    try {
      await this.tentarGravar(caminhos, (lidos) => (enviadas = decidir(lidos)), novas);
    } catch (erro) {
      if ((erro as Error).message !== SEM_RESPOSTA) throw erro;
      const lidas = this.estaoGravadas(getDocFromServer, enviadas, novas);
      const gravadas = await comLimite(lidas, ESPERA_SERVIDOR, null);
      if (!gravadas) throw new Error(gravadas === null ? SEM_RESPOSTA : SEM_CONEXAO);
    }
  }

  private async tentarGravar(
    caminhos: readonly string[],
    decidir: (registros: unknown[]) => readonly Escrita[],
    novas: boolean,
  ): Promise<void> {
    let enviadas: readonly Escrita[] = [];
    let desistiu = false;
    const semServidor = () => (enviadas.length ? new Error(SEM_RESPOSTA) : new SemServidor());
    const gravacao = runTransaction(
      this.db,
      async (transacao) => {
        if (!this.conexao.online && !(await this.conexao.responde())) throw semServidor();
        // When only the answer got lost, the own writes must not be taken for somebody else's.
        const ler = (ref: DocumentReference) => transacao.get(ref);
        const repetida = (novas || caminhos.length) && enviadas.length;
        if (repetida && (await this.estaoGravadas(ler, enviadas, novas))) return;
        const lidos = await Promise.all(
          caminhos.map((caminho) => transacao.get(doc(this.db, caminho))),
        );
        // Nothing is written behind the back of somebody who was told to try again.
        if (desistiu) throw semServidor();
        enviadas = decidir(lidos.map((documento) => lerRegistro(documento)));
        for (const escrita of enviadas) this.escrever(transacao, escrita);
      },
      { maxAttempts: TENTATIVAS },
    ).catch((erro: { code?: string }) => {
      throw semResposta(erro) ? semServidor() : erro;
    });
    const inalcancavel$ = timer(ESPERA_SERVIDOR, ESPERA_SERVIDOR).pipe(
      takeWhile(() => !enviadas.length),
      exhaustMap(() => this.conexao.responde()),
      filter((responde) => !responde && !enviadas.length),
    );
    const limite$ = timer(caminhos.length ? LIMITE_TRANSACAO : LIMITE_LOTE);
    const desistencia$ = merge(inalcancavel$, limite$).pipe(
      map(() => {
        desistiu = true;
        throw semServidor();
      }),
    );
    await firstValueFrom(race(from(gravacao), desistencia$));
  }

  /** Asks the server which documents match, so that none is missed for not being on this device. */
  async removerDocsColecao(
    caminho: string,
    passos: readonly PassoConsulta[] = [],
    removendo?: (caminho: string) => void,
  ): Promise<void> {
    const { docs } = await getDocsFromServer(this.consulta(caminho, passos));
    const envios: Promise<void>[] = [];
    for (let inicio = 0; inicio < docs.length; inicio += ESCRITAS_POR_LOTE) {
      const lote = writeBatch(this.db);
      for (const { ref } of docs.slice(inicio, inicio + ESCRITAS_POR_LOTE)) {
        lote.delete(ref);
        removendo?.(`/${ref.path}`);
      }
      envios.push(lote.commit());
    }
    await Promise.all(envios);
  }

  /** Resolves once the writes made so far are kept on the device: reads from its store queue up behind them. */
  async aguardarGuardado(caminho: string): Promise<void> {
    try {
      await getDocFromCache(doc(this.db, caminho));
    } catch {
      // A document that the store doesn't know makes the read fail, which is as good an answer; so is a client at its end.
    }
  }

  async aguardarEnvio(): Promise<void> {
    try {
      await waitForPendingWrites(this.db);
    } catch {
      // Somebody else signs in, for whom they are not sent.
    }
  }

  /** Call it after whatever may have changed stored records, also when its answer was lost. */
  avisarMudanca(): void {
    this.mudancas$.next(this.mudancas$.value + 1);
  }

  serverTimestamp(): FieldValue {
    return serverTimestamp();
  }

  comItem(item: unknown): FieldValue {
    return arrayUnion(item);
  }

  semItem(item: unknown): FieldValue {
    return arrayRemove(item);
  }

  gerarNovoId(): string {
    return doc(collection(this.db, 'id')).id;
  }

  /**
   * Ends the use of the database until the app starts again, and removes what it kept on the device, but for unsent
   * writes. Of several tabs the last one removes it.
   */
  async encerrar(): Promise<void> {
    await comLimite(this.aguardarEnvio(), LIMITE_ENVIO, undefined);
    await terminate(this.db);
    await this.firebase.soltarCache();
    const estado = await estadoCache(this.firebase.cache);
    if (estado === 'dispensavel') {
      await clearIndexedDbPersistence(this.db);
      esquecerAnotacoes(this.firebase.cache);
    }
    if (estado === 'a enviar') await esquecerLidos(this.firebase.cache);
  }

  jsonParse<T>(texto: string): T {
    return JSON.parse(texto) as T;
  }

  /**
   * Equal reads share one listener. It stays a minute after its last reader, so that who comes back sees the list at
   * once; then it closes, or an app that is never closed would listen to all it ever showed. What is missing is asked
   * for anew after a change that this device made: it may be there, and the listener not know it yet. What only counts
   * as missing, for want of an answer, is asked for by the next reader.
   */
  private compartilhar<S extends { metadata: SnapshotMetadata }, T>(
    chave: string,
    respostas$: Observable<S>,
    ler: (resposta: S) => T,
  ): Observable<T> {
    return defer(() => {
      let achou = false;
      let respondida = false;
      const antes = this.mudancas$.value;
      const outraMudanca$ = this.mudancas$.pipe(filter((mudancas) => mudancas !== antes));
      const aberta$ =
        (this.abertas.get(chave) as Observable<T> | undefined) ??
        respostas$.pipe(
          tap(({ metadata }) => (respondida ||= !metadata.fromCache)),
          map(ler),
          tap((lido) => (achou = Array.isArray(lido) ? lido.length > 0 : lido !== null)),
          finalize(() => this.abertas.delete(chave)),
          share({
            connector: () => new ReplaySubject<T>(1),
            resetOnRefCountZero: () =>
              achou || respondida
                ? race(timer(ABERTA_SEM_LEITOR), achou ? NEVER : outraMudanca$)
                : timer(0),
          }),
        );
      this.abertas.set(chave, aberta$);
      return aberta$;
    });
  }

  /** True once the server is known to be out of reach. One that only takes its time is waited for. */
  private semServidor(): Observable<boolean> {
    void this.conexao.responde();
    return merge(this.conexao.offline$, this.conexao.semVolta$).pipe(map(() => true));
  }

  private escrever(transacao: Transaction, escrita: Escrita): void {
    if (!escrita.caminho) throw new Error('Não foi possível salvar: falta o registro!');
    const ref = doc(this.db, escrita.caminho);
    switch (escrita.operacao) {
      case 'setar':
        transacao.set(ref, escrita.valor);
        break;
      case 'setarAtualizar':
        transacao.set(ref, apagarIndefinidos(escrita.valor), {
          mergeFields: camposDe(escrita.valor),
        });
        break;
      case 'atualizar':
        transacao.update(ref, apagarIndefinidos(escrita.valor));
        break;
      case 'excluir':
        transacao.delete(ref);
    }
  }

  /** Null when they exist, but not as they were written: others may have changed them since. */
  private async estaoGravadas(
    ler: (ref: DocumentReference) => Promise<DocumentSnapshot>,
    escritas: readonly Escrita[],
    novas: boolean,
  ): Promise<boolean | null> {
    const nova = novas && escritas.find(({ operacao }) => operacao === 'setar');
    if (nova) return (await ler(doc(this.db, nova.caminho!))).exists();
    const documentos = await Promise.all(
      escritas.map(({ caminho }) => ler(doc(this.db, caminho!))),
    );
    if (escritas.some(({ operacao }, i) => (operacao === 'excluir') === documentos[i].exists())) {
      return false;
    }
    const intactas = escritas.every(
      (escrita, i) => escrita.operacao === 'excluir' || contem(documentos[i], escrita),
    );
    return intactas || null;
  }

  private consulta(caminho: string, passos: readonly PassoConsulta[]): Query {
    return passos.reduce<Query>((consulta, passo) => passo(consulta), collection(this.db, caminho));
  }
}

/**
 * Where a live read begins. Without `cache` nothing is passed on before the server has answered, unless nobody can ask
 * it any more. With it, what the device holds comes at once. But what it remembers as missing may exist by
 * now, and of a list that it never read it may know a few records from elsewhere: then the server is heard first. What it
 * never knew is waited for.
 */
function aPartirDe<S extends { metadata: SnapshotMetadata }>(
  cache: boolean,
  incerto: (resposta: S) => boolean,
  conhecido: (resposta: S) => ObservableInput<boolean>,
  conexao: Conexao,
): MonoTypeOperatorFunction<S> {
  return (respostas$) =>
    defer(() => {
      const limite = new Date(Date.now() + ESPERA_SERVIDOR);
      let comecou = false;
      return respostas$.pipe(
        debounce((resposta) =>
          comecou || !resposta.metadata.fromCache || (cache && !incerto(resposta))
            ? of(true)
            : merge(cache ? semAguardar(limite, conexao) : NEVER, conexao.semVolta$).pipe(
                switchMap(() => conhecido(resposta)),
                filter(Boolean),
              ),
        ),
        tap(() => (comecou = true)),
      );
    });
}

/** Emits when the server took long and was asked whether it is there, or is known not to be. */
const semAguardar = (limite: Date, conexao: Conexao) =>
  merge(timer(limite).pipe(switchMap(() => conexao.responde())), conexao.offline$);

/** A server time that is still on its way reads as the device's estimate. */
function lerRegistro<T>(documento: DocumentSnapshot): T | null {
  const dados = documento.data({ serverTimestamps: 'estimate' });
  if (!dados) return null;
  const registro = { ...dados, id: dados['id'] ?? documento.id };
  if (documento.metadata.hasPendingWrites) aguardando.add(registro);
  return registro as T;
}

const apagarIndefinidos = (valor: object): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(valor).map(([campo, conteudo]) => [
      campo,
      conteudo === undefined ? deleteField() : conteudo,
    ]),
  );

async function mudarCampos(ref: DocumentReference, campos: readonly Campo[]): Promise<void> {
  const [campo, conteudo, ...outros] = campos
    .flatMap(camposMudados)
    .flatMap(([caminho, conteudo]) => [
      new FieldPath(...caminho),
      conteudo === undefined ? deleteField() : conteudo,
    ]);
  if (campo) await updateDoc(ref, campo as FieldPath, conteudo, ...outros);
}

const camposDe = (valor: object) => Object.keys(valor).map((campo) => new FieldPath(campo));

/** What the server fills in by itself is not compared. */
const contem = (
  documento: DocumentSnapshot,
  { operacao, valor }: Extract<Escrita, { valor: object }>,
): boolean =>
  Object.entries(valor).every(
    ([campo, conteudo]) =>
      conteudo instanceof FieldValue ||
      iguais(documento.get(operacao === 'atualizar' ? campo : new FieldPath(campo)), conteudo),
  );
