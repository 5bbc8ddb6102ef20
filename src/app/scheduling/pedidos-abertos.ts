import { inject, Injectable } from '@angular/core';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { LocalStorage } from '../core/device/local-storage';
import type { Agendamento } from './agendamento.model';
import { avisoPedidoRecebido } from './pedido.rules';

/** An earlier request got booked, not the one that was just sent. */
export class AgendamentoExistente extends Error {
  constructor(readonly agendamento: Agendamento) {
    super(avisoPedidoRecebido(agendamento));
  }
}

/**
 * The id under which a customer asks for a booking. It is the same one until the server is known to have taken the
 * request, also after a reload and in other tabs: so what is sent again for want of an answer is booked once.
 */
@Injectable({ providedIn: 'root' })
export class PedidosAbertos {
  private readonly aparelho = inject(LocalStorage);
  private readonly bancoDados = inject(BancoDadosService);

  /** The id for the next attempt. */
  async abrir(estabelecimento: string, usuario: string | null): Promise<string> {
    const chave = chaveDoPedido(estabelecimento, usuario);
    try {
      const aberto = await this.aparelho.get<string>(chave);
      if (aberto) return aberto;
    } catch (erro) {
      console.error('PedidosAbertos', erro);
    }
    const id = this.bancoDados.gerarNovoId();
    // Who cannot keep it books all the same.
    await this.aparelho.set(chave, id).catch((erro) => console.error('PedidosAbertos', erro));
    return id;
  }

  async encerrar(estabelecimento: string, usuario: string | null): Promise<void> {
    await this.aparelho
      .remove(chaveDoPedido(estabelecimento, usuario))
      .catch((erro) => console.error('PedidosAbertos', erro));
  }
}

const chaveDoPedido = (estabelecimento: string, usuario: string | null) =>
  `pedido-agendamento/${estabelecimento}/${usuario}`;
