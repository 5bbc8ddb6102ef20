/*
 * Offers the corrections that fit an order and carries out the one chosen. corrigirPedido gets the
 * list from oferecidas, which weighs the order's condition, the settings and the user's
 * permissions, and then opens a dialog or deletes. Copies are only prepared here and handed to the
 * order dialog.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { FidelizacaoService } from '../../finance/fidelizacao.service';
import { CardapioService } from '../../restaurant/cardapio.service';
import type { ConfigPedidos } from '../../restaurant/config-pedidos.model';
import type { Pedido } from '../../restaurant/pedido.model';
import { perguntaExcluir, SITUACOES_BLOQUEIO } from '../../restaurant/pedido.rules';
import { PedidosService } from '../../restaurant/pedidos.service';
import { abrirPedido, abrirValores } from '../modals';
import { comPontosDeHoje, replicarPedido } from './replicar-pedido.rules';

/**
 * The texts are both the labels on the action sheet and the values the switch compares, so no two
 * may be alike.
 */
const Correcoes = {
  ReplicarComItens: 'Replicar Pedido c/ Ítens',
  ReplicarSemItens: 'Replicar Pedido s/ Ítens',
  Corrigir: 'Corrigir / Alterar Pedido',
  Valores: 'Atualizar Valores',
  Excluir: 'Excluir Pedido',
} as const;

/** What can be put right with an order: its items, their values, or that it was made at all. */
@Injectable({ providedIn: 'root' })
export class CorrecoesPedidoService {
  private readonly cardapios = inject(CardapioService);
  private readonly comLoading = comLoading();
  private readonly fidelizacao = inject(FidelizacaoService);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly profissionais = inject(ProfissionaisService);

  async corrigirPedido(pedido: Pedido, config: ConfigPedidos | null | undefined): Promise<void> {
    // A result that matches no label, as when nothing was chosen, falls through without effect.
    switch (await this.modais.mostrarActionSheet(await this.oferecidas(pedido, config))) {
      case Correcoes.ReplicarComItens:
        await abrirPedido(this.modais, await this.copiar(pedido));
        break;
      case Correcoes.ReplicarSemItens:
        await abrirPedido(this.modais, replicarPedido(pedido));
        break;
      case Correcoes.Corrigir:
        // Passes the order itself, not a copy, so this edits the existing one.
        await abrirPedido(this.modais, pedido);
        break;
      case Correcoes.Valores:
        await abrirValores(this.modais, pedido);
        break;
      case Correcoes.Excluir:
        await this.excluir(pedido);
    }
  }

  private async copiar(pedido: Pedido): Promise<Partial<Pedido>> {
    // gerarIdItem is handed over as a bare function and so has to work without its service as
    // receiver.
    const copia = replicarPedido(pedido, this.pedidos.gerarIdItem);
    const pontua = Object.values(copia.itens ?? {}).some(({ fidelizacao }) => fidelizacao);
    // With no item that has fidelizacao, or no items at all, menu and points rule are not fetched.
    if (!pontua) return copia;
    // Both are read together and only their first value counts; if either fails, no copy is
    // opened.
    const [cardapio, regra] = await Promise.all([
      firstValueFrom(this.cardapios.obterOpcoesCardapio()),
      firstValueFrom(this.fidelizacao.pontuarCliente()),
    ]);
    return comPontosDeHoje(copia, cardapio, regra);
  }

  private async oferecidas(
    { situacao, quitado }: Pedido,
    config: ConfigPedidos | null | undefined,
  ): Promise<string[]> {
    const {
      restaurantesPodeAtualizarPedido,
      restaurantesPodeAtualizarValoresPedido,
      restaurantesPodeExcluirPedido,
    } = PermissoesProfissional;
    // cabe says whether a correction suits the order, permissao who may make it; both must hold. A
    // missing config hides Valores, as does a paid order.
    const condicionais = [
      {
        correcao: Correcoes.Corrigir,
        cabe: !SITUACOES_BLOQUEIO.includes(situacao),
        permissao: restaurantesPodeAtualizarPedido,
      },
      {
        correcao: Correcoes.Valores,
        cabe: !quitado && !!config?.permiteAtualizacaoValores,
        permissao: restaurantesPodeAtualizarValoresPedido,
      },
      { correcao: Correcoes.Excluir, cabe: true, permissao: restaurantesPodeExcluirPedido },
    ];
    // Promise.all keeps the order of condicionais, and the filter below relies on it when it looks
    // up permitidas by index.
    const permitidas = await Promise.all(
      condicionais.map(({ permissao }) =>
        firstValueFrom(this.profissionais.possuiPermissao(permissao)),
      ),
    );
    // Copying is offered to everybody. For a paid order that is not blocked, a user with all three
    // permissions gets both copies, Corrigir and Excluir, but not Valores.
    return [
      Correcoes.ReplicarComItens,
      Correcoes.ReplicarSemItens,
      ...condicionais
        .filter(({ cabe }, i) => cabe && permitidas[i])
        .map(({ correcao }) => correcao),
    ];
  }

  private async excluir(pedido: Pedido): Promise<void> {
    // Without a confirmation nothing is deleted and no loading is shown.
    if (!(await this.modais.confirmacao(perguntaExcluir(pedido)))) return;
    await this.comLoading('Excluíndo pedido...', () => this.pedidos.excluirPedido(pedido));
  }
}
