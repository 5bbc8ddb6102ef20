import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { Conexao } from '../core/data/conexao';
import { onde } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import type { Escrita } from '../core/data/writes';
import { TipoImpressao } from '../core/enums/restaurante';
import { comLimite } from '../core/utils/com-limite';
import type { ConfigImpressao, ImpressaoPedido } from './impressao-pedido.model';
import type { Pedido } from './pedido.model';
import { trabalhosImpressao } from './pedido.rules';
import { RestaurantesService } from './restaurantes.service';

const ESPERA_FILA = 5_000;

type NovoTrabalho = Pick<ImpressaoPedido, 'pedido' | 'area' | 'tipo' | 'info'>;

/** The tickets that wait to be printed; `EstacaoImpressaoService` prints them. */
@Injectable({ providedIn: 'root' })
export class FilaImpressaoService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly conexao = inject(Conexao);
  private readonly restaurantes = inject(RestaurantesService);
  private readonly pedidos = new RecordService<Pedido>('restaurante/pedidos/realizados');
  private readonly fila = new RecordService<ImpressaoPedido>('restaurante/pedidos/impressao');

  adicionarFilaImpressao(trabalho: NovoTrabalho): Promise<unknown> {
    return this.fila.salvar({ ...trabalho, data: this.bancoDados.dataServidor() });
  }

  /** The tickets of a new order, which are sent along with it, also from the device once it is online again. */
  imprimirPedido(
    pedido: Pick<Pedido, 'id' | 'areas'>,
    config: ConfigImpressao | null,
  ): Promise<unknown> {
    return Promise.all(
      this.trabalhos(pedido, config).map((trabalho) => this.fila.salvar(trabalho)),
    );
  }

  /** Once more, in one ticket or in one for each area. Without print settings the print agent is told. */
  async reimprimirPedido(
    pedido: Pick<Pedido, 'id' | 'areas'>,
    padraoImpressao: typeof TipoImpressao.Completa | typeof TipoImpressao.Areas,
  ): Promise<unknown> {
    const config = await firstValueFrom(this.restaurantes.obterConfigImpressao());
    return config
      ? this.bancoDados.gravarTudo(this.paraImprimir(pedido, { ...config, padraoImpressao }))
      : this.pedidos.atualizar(pedido.id, {
          dataImpressao: null,
          impressaoCompleta: padraoImpressao === TipoImpressao.Completa,
        });
  }

  /** The tickets of a confirmed order as writes, for who confirms the order in the same transaction. */
  paraImprimir(pedido: Pick<Pedido, 'id' | 'areas'>, config: ConfigImpressao | null): Escrita[] {
    return this.trabalhos(pedido, config).map(({ id, ...trabalho }) =>
      this.fila.paraSalvar(id, trabalho),
    );
  }

  /**
   * Takes what still waits of an order that nobody makes any more out of the queue, in the transaction that ends the order.
   * Null when the server can't say what waits.
   */
  async paraDescartar(pedido: string): Promise<Escrita[] | null> {
    if (!this.conexao.online) return null;
    const esperam = await comLimite(
      this.fila.lerNoServidor(onde('pedido', '==', pedido)),
      ESPERA_FILA,
      null,
    );
    return esperam && esperam.map(({ id }) => this.fila.paraExcluir(id));
  }

  private trabalhos(pedido: Pick<Pedido, 'id' | 'areas'>, config: ConfigImpressao | null) {
    const lote = this.bancoDados.gerarNovoId();
    // All may get the same time; then the ids decide what is printed first.
    return trabalhosImpressao(pedido, config).map((trabalho, i) => ({
      ...trabalho,
      id: `${lote}-${String(i).padStart(3, '0')}`,
      data: this.bancoDados.dataServidor(),
    }));
  }
}
