import type { Timestamp } from 'firebase/firestore';
import type { SituacoesPedido } from '../core/enums/pedido';
import type {
  ModeloImpressora,
  TamanhoFonteImpressao,
  TipoImpressao,
} from '../core/enums/restaurante';
import type { Opcao } from '../core/utils/opcao.model';

/** A ticket that waits to be printed. */
export interface ImpressaoPedido {
  id: string;
  data: Timestamp;
  pedido: string;
  area?: string | null;
  tipo: TipoImpressao;
  /** Of vouchers: for which item of the order, and how many. */
  info?: { item: string; quantidade: number } | null;
}

/** Document "restaurante/configImpressao" below the establishment. */
export interface ConfigImpressao {
  /** What a new order prints. */
  padraoImpressao?: TipoImpressao | null;
  /** The area whose printer takes complete tickets and vouchers. */
  impressoraPrincipal?: string | null;
  imprimeTelefone?: boolean | null;
  imprimeCategoria?: boolean | null;
  /** Lines at the top and at the bottom, with "|" between them. */
  cabecalho?: string | null;
  rodape?: string | null;

  /** For the print agent on the establishment's machines. */
  impressora?: ModeloImpressora | null;
  tamanhoFonte?: TamanhoFonteImpressao | null;
  /** Printed in place of the printer's own line. */
  strLinha?: string | null;
  situacaoPedidosImpressao?: SituacoesPedido[] | null;
  /** Area and the name of its printer. */
  impressoras?: Opcao<string>[] | null;
}
