import {
  FormaRetirada,
  SituacoesCores,
  SituacoesIcones,
  SituacoesPedido,
} from '../../core/enums/pedido';
import type { Opcao } from '../../core/utils/opcao.model';
import type { Pedido } from '../../restaurant/pedido.model';

/** What else the button with an order's situation offers. */
export const AcoesPedido = {
  Destacar: 'Colocar em Destaque',
  NaoDestacar: 'Remover Destaque',
  ReimprimirAreas: 'Reimprimir tickets separados',
  ReimprimirCompleto: 'Reimprimir em apenas 1 ticket',
  Vales: 'Imprimir Vales / Fichas',
} as const;
export type AcoesPedido = (typeof AcoesPedido)[keyof typeof AcoesPedido];

/** The staff types the minutes. */
export const OUTRA_PREVISAO = 'outra';

/** With a situation, in how many minutes the customer can expect the order. */
export interface EscolhaSituacao {
  escolha: SituacoesPedido | AcoesPedido;
  previsao?: number | typeof OUTRA_PREVISAO;
}

const PREVISOES = [undefined, 15, 30, 45, 60, OUTRA_PREVISAO] as const;

/** @param imprime the establishment has print settings */
export function opcoesSituacao(
  { formaRetirada, emDestaque }: Pick<Pedido, 'formaRetirada' | 'emDestaque'>,
  imprime: boolean,
): Opcao<EscolhaSituacao>[] {
  const { Cancelado, Confirmado, SaiuEntrega, Realizado } = SituacoesPedido;
  const { Destacar, NaoDestacar, ReimprimirAreas, ReimprimirCompleto, Vales } = AcoesPedido;
  return [
    opcao(Cancelado),
    ...PREVISOES.map((previsao) => opcao(Confirmado, previsao)),
    ...(formaRetirada === FormaRetirada.TeleEntrega ? [opcao(SaiuEntrega)] : []),
    opcao(Realizado),
    opcao(emDestaque ? NaoDestacar : Destacar),
    opcao(ReimprimirAreas),
    opcao(ReimprimirCompleto),
    ...(imprime ? [opcao(Vales)] : []),
  ];
}

function opcao(
  escolha: EscolhaSituacao['escolha'],
  previsao?: EscolhaSituacao['previsao'],
): Opcao<EscolhaSituacao> {
  const extras = {
    icone: SituacoesIcones[escolha],
    cor: SituacoesCores[escolha],
    previsao:
      previsao === OUTRA_PREVISAO ? 'Outra previsão' : previsao && `Previsão ${previsao} min`,
  };
  return { valor: { escolha, previsao }, label: escolha, extras };
}

/** When an order is expected that was promised in so many minutes; nothing for what is no number from 0 on. */
export function dataPrevista(minutos: unknown, agora: Date): Date | null {
  return typeof minutos === 'number' && minutos >= 0
    ? new Date(agora.getTime() + minutos * 60_000)
    : null;
}
