import { computed, inject, Injectable } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Subject, switchMap } from 'rxjs';
import { ModaisService } from '../../core/dialogs/modais.service';
import { formatarValor } from '../../core/format/numbers';
import { FidelizacaoService } from '../../finance/fidelizacao.service';
import type { NoItem } from '../../restaurant/cardapio-publicado.model';
import { CardapioService } from '../../restaurant/cardapio.service';
import {
  adicionarItem,
  type ContextoItem,
  linhasPedido,
  type NovoItem,
  removerItem,
} from '../../restaurant/itens-pedido.rules';
import { abrirCardapio, abrirItemPedido } from '../../restaurant/modals';
import type { ItemPedido, Pedido } from '../../restaurant/pedido.model';
import { removidosPagos } from '../../restaurant/correcao-pedido.rules';
import { PedidosService } from '../../restaurant/pedidos.service';
import { montarItem, obterCategoria, pontosItem } from '../../restaurant/precos.rules';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { itensDoCardapio, itemSimples } from './busca-itens.rules';
import { FormularioPedido } from './formulario-pedido';
import { comPagamentosAceitos } from './registro-pedido.rules';

/** How items get into the order, change in it and leave it. */
@Injectable()
export class ProdutosPedido {
  private readonly cardapios = inject(CardapioService);
  private readonly form = inject(FormularioPedido);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);

  private readonly config = toSignal(inject(RestaurantesService).obterConfiguracoes());
  readonly cardapio = toSignal(this.cardapios.obterOpcoesCardapio(), { initialValue: new Map() });
  private readonly pontuar = toSignal(inject(FidelizacaoService).pontuarCliente());

  readonly categorias = toSignal(this.cardapios.obterCategoriasCardapio());
  /** All that is sold. */
  readonly oferecidos = computed(() => itensDoCardapio(this.categorias()));
  readonly linhas = computed(() => linhasPedido(this.form.pedido().itens));

  /** As others have left it meanwhile. */
  private readonly guardado = toSignal(
    toObservable(computed(() => this.form.inicial().id)).pipe(
      switchMap((id) => this.pedidos.obterPedido(id)),
    ),
  );
  /** By item: the payment that the person has agreed to leave to the others. */
  private readonly aceitos = new Map<string, number>();

  /** An item was added: the search for it has ended. */
  readonly adicionado$ = new Subject<void>();

  /** @param abrir the person wants to choose more of it than the menu's list offers */
  async adicionar(no: NoItem, escolhido = itemSimples(no), abrir = false): Promise<void> {
    const categoria = obterCategoria(this.cardapio(), no.extras.categoria);
    const { incompleto, semPreco } = montarItem(escolhido, no, categoria);
    // Whoever takes flavours may want more of them than the item needs.
    if (no.extras.sabores || incompleto || semPreco || abrir) return this.abrirItem(escolhido);
    const pontua = this.pontuar()?.apenasCliente === false;
    const pontos = pontua ? pontosItem(escolhido.quantidade, null, no, null) : null;
    this.incluir({ ...escolhido, ...(pontos && { fidelizacao: { pontos } }) });
    this.adicionado$.next();
  }

  /** From the menu as customers see it, with its pictures. */
  async abrirCardapio(): Promise<void> {
    const { role, data } = await abrirCardapio(this.modais);
    if (role === 'adicionar') await this.adicionar(data!);
  }

  /** All that can be chosen of an item, also of one that is in the order already. */
  async abrirItem(itemPedido: NovoItem): Promise<void> {
    const { role, data } = await abrirItemPedido(this.modais, itemPedido);
    if (role === 'excluir') return this.remover(data as ItemPedido);
    if (role !== 'salvar') return;
    this.incluir(data!);
    this.adicionado$.next();
  }

  /** Also with its parts, when it is a combo. */
  async remover(item: ItemPedido): Promise<void> {
    const guardado = this.guardado()?.itens?.[item.id] ?? item;
    if (!(await this.aceitarRemocao([guardado]))) return;
    this.form.mudarProdutos((produtos) => removerItem(produtos, item.id));
  }

  /**
   * The order as it was opened, for a correction that may lose no payment unasked: somebody may have paid meanwhile. Null
   * when the person would rather keep the item.
   */
  async aberto(): Promise<Partial<Pedido> | null> {
    const { itens } = this.form.pedido();
    const aberto = () => comPagamentosAceitos(this.form.inicial(), itens, this.aceitos);
    const pagos = removidosPagos(this.guardado()?.itens, aberto().itens, itens);
    return (await this.aceitarRemocao(pagos)) ? aberto() : null;
  }

  private async aceitarRemocao(itens: ItemPedido[]): Promise<boolean> {
    for (const { id, nome, valorPago } of itens) {
      if (!valorPago) continue;
      const pago = `R$ ${formatarValor(valorPago, 'valor')}`;
      const aceito = await this.modais.confirmacao(
        `'${nome}' já tem ${pago} pagos. Deseja remover este item e deixar o valor para o resto do pedido?`,
      );
      if (!aceito) return false;
      this.aceitos.set(id, valorPago);
    }
    return true;
  }

  private incluir(item: NovoItem): void {
    try {
      this.form.mudarProdutos((produtos) => adicionarItem(produtos, item, this.contexto()));
    } catch (erro) {
      this.modais.mostrarErro(erro);
    }
  }

  private contexto(): ContextoItem {
    return {
      cardapio: this.cardapio(),
      agrupar: !!this.config()?.agruparItens,
      novoId: this.pedidos.gerarIdItem,
    };
  }
}
