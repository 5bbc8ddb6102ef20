import { formatarValor, type TipoValor } from '../core/format/numbers';
import type { TotalizadorDiarioPedidos } from '../restaurant/totalizador-pedidos.model';
import type { SecaoVisao, VisaoFinanceira } from './relatorios.model';

/** Columns on which the tables of totals are drawn; a cell may take several. */
export const NUMERO_COLUNAS = 5;

export interface Celula {
  texto: string;
  colunas?: number;
  /** Stands right. */
  numero?: boolean;
}

/** A part of a table of totals, whose last row sums it up; other rows may do that for those above them. */
export interface BlocoTotais {
  titulo: string;
  /** A colour of the theme. */
  cor?: string;
  cabecalho: Celula[];
  linhas: { celulas: Celula[]; cor?: string; total?: boolean }[];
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
/** Its heading is longer than its figures: it may be parted. */
const PARTES = [direita('PERCEN\u00adTUAL'), direita('VALOR')];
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
      cabecalho: nomes(QTD, 'TIPO REGISTRO', 'FORMA PGTO', ...PARTES),
      linhas: (formasPagamentoTipos ?? []).map((linha, indice, linhas) => ({
        cor: linha.cor,
        total: linha.tipo !== linhas[indice + 1]?.tipo,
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
      cabecalho: nomes(QTD, texto('FORMA RETIRADA', 2), ...PARTES),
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

/** The sections that have a record; the server closes each with its total, that of the items with two rows. */
export function blocosVisaoFinanceira(visao: VisaoFinanceira): BlocoTotais[] {
  const { categorias } = visao;
  if (!categorias) return [];
  const secoes = SECOES.filter(
    ({ lista }) => categorias[lista]?.length > (lista === 'itensPedidos' ? 2 : 1),
  );
  return [
    ...secoes.map(({ lista, titulo, cor }) =>
      lista === 'agendamentosPacotes'
        ? blocoPacotes(titulo, categorias[lista], cor)
        : blocoCategorias(titulo, categorias[lista], cor),
    ),
    {
      titulo: 'TOTALIZADORES',
      cor: 'dark',
      cabecalho: [texto('', 2), ...VALORES],
      linhas: (visao.totalizadores ?? []).map(({ nmCategoria, vlPendente, vlPago, vlTotal }) => ({
        celulas: [texto(nmCategoria, 2), numero(vlPendente), numero(vlPago), numero(vlTotal)],
      })),
    },
    ...(visao.formasPagamentoReceita?.length
      ? [
          {
            titulo: 'Totalizadores p/ Forma de Pagamento',
            cabecalho: nomes(QTD, texto('FORMA PGTO', 2), ...PARTES),
            linhas: visao.formasPagamentoReceita.map((linha) => ({
              celulas: [
                numero(linha.quantidade, 'inteiro'),
                texto(linha.formaPagamento, 2),
                percentual(linha.percentual),
                numero(linha.valor),
              ],
            })),
          },
        ]
      : []),
    ...blocosFormas(visao),
  ];
}

const SECOES: { lista: SecaoVisao; titulo: string; cor: string }[] = [
  { lista: 'entradas', titulo: 'ENTRADAS', cor: 'success' },
  { lista: 'pacotes', titulo: 'PACOTES', cor: 'tertiary' },
  { lista: 'saidas', titulo: 'SAÍDAS', cor: 'danger' },
  { lista: 'pagamentos', titulo: 'PAGAMENTOS', cor: 'facebook' },
  { lista: 'agendamentos', titulo: 'AGENDA', cor: 'dark' },
  { lista: 'agendamentosPacotes', titulo: 'AGENDA PACOTES', cor: 'facebook' },
  { lista: 'itensPedidos', titulo: 'ITENS PEDIDOS', cor: 'dark' },
];

/** Paid by the package: nothing is pending. */
const blocoPacotes = (
  titulo: string,
  categorias: readonly Categoria[],
  cor: string,
): BlocoTotais => ({
  titulo,
  cor,
  cabecalho: nomes(QTD, texto('CATEGORIA', 3), direita('TOTAL')),
  linhas: categorias.map(({ quantidade, nmCategoria, vlTotal }) => ({
    celulas: [numero(quantidade, 'inteiro'), texto(nmCategoria, 3), numero(vlTotal)],
  })),
});

/** Nothing when there is only the summary of the items: the server closes them with two rows. */
export function blocosPedidos(totais: TotalizadorDiarioPedidos): BlocoTotais[] {
  return totais.itensPedidos?.length > 2
    ? [blocoCategorias('ITENS PEDIDOS', totais.itensPedidos), ...blocosFormas(totais)]
    : [];
}
