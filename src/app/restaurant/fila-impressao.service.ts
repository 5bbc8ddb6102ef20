import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { RecordService } from '../core/data/record-service';
import type { Escrita } from '../core/data/writes';
import { TipoImpressao } from '../core/enums/restaurante';
import type { ConfigImpressao, ImpressaoPedido } from './impressao-pedido.model';
import type { Pedido } from './pedido.model';
import { trabalhosImpressao } from './pedido.rules';
import { RestaurantesService } from './restaurantes.service';

type NovoTrabalho = Pick<ImpressaoPedido, 'pedido' | 'area' | 'tipo' | 'info'>;

/** The tickets that wait to be printed; `EstacaoImpressaoService` prints them. */
@Injectable({ providedIn: 'root' })
export class FilaImpressaoService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly restaurantes = inject(RestaurantesService);
  private readonly pedidos = new RecordService<Pedido>('restaurante/pedidos/realizados');
  private readonly fila = new RecordService<ImpressaoPedido>('restaurante/pedidos/impressao');

  adicionarFilaImpressao(trabalho: NovoTrabalho): Promise<unknown> {
    return this.fila.salvar({ ...trabalho, data: this.bancoDados.dataServidor() });
  }

  /** The tickets of a confirmed order, one after the other. */
  async imprimirPedido(pedido: Pick<Pedido, 'id' | 'areas'>): Promise<void> {
    const config = await firstValueFrom(this.restaurantes.obterConfigImpressao());
    for (const trabalho of trabalhosImpressao(pedido, config)) {
      await this.adicionarFilaImpressao(trabalho);
    }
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
    const lote = this.bancoDados.gerarNovoId();
    // All get the same time; then the ids decide what is printed first.
    return trabalhosImpressao(pedido, config).map((trabalho, i) =>
      this.fila.paraSalvar(`${lote}-${String(i).padStart(3, '0')}`, {
        ...trabalho,
        data: this.bancoDados.dataServidor(),
      }),
    );
  }
}
