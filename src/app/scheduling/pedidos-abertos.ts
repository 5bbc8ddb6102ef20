import { inject, Injectable } from '@angular/core';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { LocalStorage } from '../core/device/local-storage';
import type { Agendamento } from './agendamento.model';
import { avisoPedidoRecebido } from './pedido-agendamento.rules';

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
    const aberto = await this.aparelho.get<string>(chave).catch(avisar);
    if (aberto) return aberto;
    const id = this.bancoDados.gerarNovoId();
    await this.aparelho.set(chave, id).catch(avisar);
    return id;
  }

  async encerrar(estabelecimento: string, usuario: string | null): Promise<void> {
    await this.aparelho.remove(chaveDoPedido(estabelecimento, usuario)).catch(avisar);
  }

  /** Who sees the booking among the others needs no answer any more. */
  async encerrarVisto(
    estabelecimento: string | null,
    usuario: string | null,
    vistos: Agendamento[] | null,
  ): Promise<void> {
    if (!estabelecimento || !vistos?.length) return;
    const chave = chaveDoPedido(estabelecimento, usuario);
    const aberto = await this.aparelho.get<string>(chave).catch(avisar);
    if (vistos.some(({ id }) => id === aberto)) await this.encerrar(estabelecimento, usuario);
  }
}

/** Who cannot keep anything on the device books all the same. */
const avisar = (erro: unknown) => void console.error('PedidosAbertos', erro);

const chaveDoPedido = (estabelecimento: string, usuario: string | null) =>
  `pedido-agendamento/${estabelecimento}/${usuario}`;
