import { formatarValor, type TipoValor } from '../core/format/numbers';
import type { TotalizadorDiarioPedidos } from '../restaurant/totalizador-pedidos.model';

/** Columns on which the tables of totals are drawn; a cell may take several. */
export const NUMERO_COLUNAS = 5;

export interface Celula {
  texto: string;
  colunas?: number;
  /** Stands right. */
  numero?: boolean;
}

/** A part of a table of totals, whose last row sums it up. */
export interface BlocoTotais {
  titulo: string;
  /** A colour of the theme. */
  cor?: string;
  cabecalho: Celula[];
  linhas: { celulas: Celula[]; cor?: string }[];
}

const texto = (texto: string, colunas = 1): Celula => ({ texto, colunas });
const numero = (valor: unknown, tipo: TipoValor = 'valor'): Celula => ({
  texto: formatarValor(valor, tipo),
  numero: true,
});
const percentual = (valor: unknown): Celula => ({
  texto: `${formatarValor(valor, 'percentual')}%`,
  numero: true,
});
const nomes = (...titulos: (string | Celula)[]): Celula[] =>
  titulos.map((titulo) => (typeof titulo === 'string' ? texto(titulo) : titulo));
const direita = (texto: string): Celula => ({ texto, numero: true });
const QTD = direita('QTD');
const VALORES = [direita('PENDENTES'), direita('PAGOS'), direita('TOTAL')];

type Categoria = TotalizadorDiarioPedidos['itensPedidos'][number];

export const blocoCategorias = (
  titulo: string,
  categorias: readonly Categoria[],
  cor?: string,
): BlocoTotais => ({
  titulo,
  cor,
  cabecalho: nomes(QTD, 'CATEGORIA', ...VALORES),
  linhas: categorias.map(({ quantidade, nmCategoria, vlPendente, vlPago, vlTotal }) => ({
    celulas: [
      numero(quantidade, 'inteiro'),
      texto(nmCategoria),
      numero(vlPendente),
      numero(vlPago),
      numero(vlTotal),
    ],
  })),
});

/** How the records of each kind were paid, and how orders were handed over. */
export function blocosFormas({
  formasPagamentoTipos,
  formasRetirada,
}: Pick<TotalizadorDiarioPedidos, 'formasPagamentoTipos' | 'formasRetirada'>): BlocoTotais[] {
  const blocos: BlocoTotais[] = [
    {
      titulo: 'Totalizadores Tipos Registros p/ Forma de Pagamento',
      cabecalho: nomes(QTD, 'TIPO REGISTRO', 'FORMA PGTO', direita('PERCENTUAL'), direita('VALOR')),
      linhas: (formasPagamentoTipos ?? []).map((linha) => ({
        cor: linha.cor,
        celulas: [
          numero(linha.quantidade, 'inteiro'),
          texto(linha.tipo),
          texto(linha.formaPagamento),
          percentual(linha.percentual),
          numero(linha.valor),
        ],
      })),
    },
    {
      titulo: 'Totalizadores p/ Forma de Retirada',
      cabecalho: nomes(QTD, texto('FORMA RETIRADA', 2), direita('PERCENTUAL'), direita('VALOR')),
      linhas: (formasRetirada ?? []).map((linha) => ({
        celulas: [
          numero(linha.quantidade, 'inteiro'),
          texto(linha.formaRetirada, 2),
          percentual(linha.percentual),
          numero(linha.valor),
        ],
      })),
    },
  ];
  return blocos.filter(({ linhas }) => linhas.length);
}

/** Nothing when there is only the summary of the items: the server closes them with two rows. */
export function blocosPedidos(totais: TotalizadorDiarioPedidos): BlocoTotais[] {
  return totais.itensPedidos?.length > 2
    ? [blocoCategorias('ITENS PEDIDOS', totais.itensPedidos), ...blocosFormas(totais)]
    : [];
}
