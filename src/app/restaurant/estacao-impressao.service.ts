/*
 * Prints the queued jobs of the current establishment one after the other. imprimirFila watches
 * the oldest job, realizar turns it into documents and prints them in order, and the job is
 * deleted only after that sequence has ended. The deletion makes the next job the oldest, which is
 * what moves the queue on. Nothing runs without a subscription, and a change of establishment
 * drops the work going on for the former one. An error while composing is reported and gives no
 * documents, whereas a failed print is tried again without limit.
 */
import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import {
  catchError,
  concat,
  concatMap,
  debounceTime,
  defer,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  map,
  type Observable,
  of,
  retry,
  switchMap,
  takeUntil,
  timer,
} from 'rxjs';
import { ClientesService } from '../clients/clientes.service';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { limitar, ordenar } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import { I18N } from '../core/tokens';
import type { DocumentoImpressao } from '../media/printer/documento-impressao.model';
import { Imprimir } from '../media/printer/impressora.actions';
import type { ImpressaoPedido } from './impressao-pedido.model';
import type { Pedido } from './pedido.model';
import { RestaurantesService } from './restaurantes.service';
import { comporTickets } from './ticket.rules';

/** In which a burst of jobs settles. */
const PAUSA_FILA = 1_000;
/** In which the server numbers a new order. */
const ESPERA_NUMERO = 10_000;
/**
 * Milliseconds between two attempts at the same document.
 */
const ESPERA_IMPRESSORA = 30_000;

/** A slow answer must not count as an order that is gone: its ticket would never be printed. */
const ESPERAR = { aguardar: true };

/**
 * The one field a ticket needs of areas, tables, pickup places and combos, so that a single helper
 * can read all four.
 */
interface ComNome {
  nome?: string | null;
}

/** Takes the tickets that wait to be printed, oldest first, and prints them on this phone's printer. */
@Injectable({ providedIn: 'root' })
export class EstacaoImpressaoService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly store = inject(Store);
  private readonly i18n = inject(I18N);
  private readonly formatar = inject(FormatarDados);
  private readonly permissoes = inject(PermissoesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly restaurantes = inject(RestaurantesService);
  private readonly clientes = inject(ClientesService);

  private readonly fila = new RecordService<ImpressaoPedido>(
    'restaurante/pedidos/impressao',
    ESPERAR,
  );
  private readonly pedidos = new RecordService<Pedido>('restaurante/pedidos/realizados', ESPERAR);
  private readonly areas = new RecordService<ComNome>('restaurante/areas/todas', ESPERAR);
  private readonly mesas = new RecordService<ComNome>('restaurante/mesas/todas', ESPERAR);
  private readonly locais = new RecordService<ComNome>('restaurante/locaisRetirada/todas', ESPERAR);
  private readonly combos = new RecordService<ComNome>('restaurante/cardapio/combos', ESPERAR);

  /** Prints while it is subscribed. */
  imprimirFila(): Observable<unknown> {
    // debounceTime starts again with each emission: queue changes at 0, 400 and 900 ms lead to one
    // job, taken at 1900 ms. Comparing ids keeps a job that is emitted again from being printed
    // twice, and concatMap holds the next one back until the current one is done. When the
    // establishment changes, switchMap unsubscribes from a job still being printed, which stays in
    // its queue because its deletion was not reached.
    return this.permissoes.estabelecimento$.pipe(
      switchMap((estabelecimento) =>
        estabelecimento
          ? this.fila.obterTodos(ordenar('data'), limitar(1)).pipe(
              map(([primeiro]) => primeiro),
              debounceTime(PAUSA_FILA),
              filter(Boolean),
              distinctUntilChanged((antes, agora) => antes.id === agora.id),
              concatMap((trabalho) => this.realizar(trabalho, estabelecimento)),
            )
          : of(null),
      ),
    );
  }

  /** The job stays in the queue until all of it is on paper. One that leaves it before is no longer wanted. */
  private realizar(trabalho: ImpressaoPedido, estabelecimento: string): Observable<unknown> {
    // Speaks up only when the job's record is gone. As takeUntil stands last in the pipe below, it
    // also ends a print that is waiting for its next attempt.
    const descartado$ = this.fila.obter(trabalho.id).pipe(filter((ainda) => !ainda));
    // concat subscribes to the deletion after the first part has completed, and defer keeps
    // excluir from being called as soon as the stream is built.
    return concat(
      defer(() => this.compor(trabalho, estabelecimento)).pipe(
        // A damaged order has no ticket; the others do not wait for it.
        catchError((erro) => {
          // The empty list completes just as printed documents do, so the deletion follows.
          this.bancoDados.reportarErro(`compor ${trabalho.pedido}`, erro);
          return of([]);
        }),
        concatMap((documentos) => documentos),
        concatMap((documento) => this.imprimir(documento)),
        takeUntil(descartado$),
      ),
      defer(() => this.fila.excluir(trabalho.id)),
    );
  }

  /** Goes on trying: the paper may have run out. */
  private imprimir(documento: DocumentoImpressao): Observable<unknown> {
    // defer runs the function again for each attempt, so every retry dispatches a fresh action.
    // The result is read from the action object itself, once the dispatch has completed. A print
    // that did not happen has to become an error, because retry reacts to nothing else.
    return defer(async () => {
      const acao = new Imprimir(documento);
      await firstValueFrom(this.store.dispatch(acao));
      if (!acao.imprimiu) throw new Error('not printed');
    }).pipe(retry({ delay: ESPERA_IMPRESSORA }));
  }

  /**
   * Collects all that comporTickets needs. An order that no longer exists gives no documents, and
   * one failed read fails the whole job.
   */
  private async compor(
    trabalho: ImpressaoPedido,
    estabelecimento: string,
  ): Promise<DocumentoImpressao[]> {
    const pedido = await this.lerPedido(trabalho.pedido);
    if (!pedido) return [];
    const agora = this.i18n.obterHorarioAtual();
    console.log(
      `Pedido: ${pedido.numero} ${this.formatar.formatarData(agora, 'dd/MM/yy HH:mm:ss')} (${trabalho.tipo})`,
    );

    const nome = async (registros: RecordService<ComNome>, id?: string | null) =>
      id ? (await firstValueFrom(registros.obter(id)))?.nome : null;
    // Items without a combo add nothing. An id that occurs twice is read twice, but ends up as one
    // key below.
    const combos = Object.values(pedido.itens ?? {}).flatMap(({ combo }) => combo ?? []);
    // Order matters: six fixed reads come first, and the names of the combos take up the rest.
    // With combos x and y, results seven and eight become nomesCombos[0] and nomesCombos[1], and
    // are joined to their ids by index. A further read belongs before the spread, at the same
    // place in both lists.
    const [dono, config, cliente, area, mesa, localRetirada, ...nomesCombos] = await Promise.all([
      firstValueFrom(this.estabelecimentos.obterEstabelecimento(estabelecimento)),
      firstValueFrom(this.restaurantes.obterConfigImpressao()),
      firstValueFrom(this.clientes.obterCliente(pedido.cliente)),
      nome(this.areas, trabalho.area),
      nome(this.mesas, pedido.mesa),
      nome(this.locais, pedido.localRetirada),
      ...combos.map((id) => nome(this.combos, id)),
    ]);
    return comporTickets(
      {
        trabalho,
        pedido,
        config: config ?? {},
        agora,
        estabelecimento: dono?.nome,
        cliente,
        area,
        mesa,
        localRetirada,
        combos: Object.fromEntries(combos.map((id, i) => [id, nomesCombos[i]])),
      },
      this.formatar,
    );
  }

  /**
   * Reads the order at most twice. Without a number it waits once and takes the second reading,
   * numbered or not; if the order has gone by then, the first reading is used.
   */
  private async lerPedido(id: string): Promise<Pedido | null> {
    const ler = () => firstValueFrom(this.pedidos.obter(id));
    const pedido = await ler();
    if (!pedido || typeof pedido.numero === 'number') return pedido;
    await firstValueFrom(timer(ESPERA_NUMERO));
    return (await ler()) ?? pedido;
  }
}
