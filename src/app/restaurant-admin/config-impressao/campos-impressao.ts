import { OpcoesSituacoes, SituacoesPedido } from '../../core/enums/pedido';
import {
  ModeloImpressora,
  OpcoesModeloImpressora,
  OpcoesTamanhosFonteImpressao,
  OpcoesTiposImpressao,
  TamanhoFonteImpressao,
  TipoImpressao,
} from '../../core/enums/restaurante';
import type { ConfigImpressao } from '../../restaurant/impressao-pedido.model';
import { type CampoConfig, exigido, simNao } from '../widgets/campo-config';

/** How tickets are printed; the printers of the areas come on top. */
export const CAMPOS_IMPRESSAO: CampoConfig<ConfigImpressao>[] = [
  {
    campo: 'impressora',
    rotulo: 'Impressora',
    tipo: 'uma',
    opcoes: OpcoesModeloImpressora,
    inicial: ModeloImpressora.EPSON,
    validador: exigido,
  },
  {
    campo: 'padraoImpressao',
    rotulo: 'Padrão Impressão',
    tipo: 'uma',
    opcoes: OpcoesTiposImpressao,
    inicial: TipoImpressao.Completa,
    validador: exigido,
  },
  {
    campo: 'tamanhoFonte',
    rotulo: 'Tamanho da Fonte',
    tipo: 'uma',
    opcoes: OpcoesTamanhosFonteImpressao,
    inicial: TamanhoFonteImpressao.Normal,
    validador: exigido,
  },
  {
    campo: 'strLinha',
    rotulo: 'Linha separação na impressao!',
    dica: 'Caso a impressão de linhas no cupom fique quebrada, preencha neste campo com caractéres: ., - ou _, uma quantidade de caractéres que serão impressos ao invés da linha padrão da impressora!',
    tipo: 'linha',
    inicial: '',
  },
  {
    ...simNao<ConfigImpressao>(
      'imprimeTelefone',
      'Imprime Telefone Cliente',
      'Define se o telefone do cliente também deve ser impresso no ticket do pedido. (Somente tickets p/ Tele-Entrega)',
    ),
    validador: exigido,
  },
  {
    ...simNao<ConfigImpressao>(
      'imprimeCategoria',
      'Imprime Catetoria',
      'Define se além do nome do ítem, deve concatenar ao nome a sua categoria (hierarquia até chegar ao ítem no catálogo).',
    ),
    validador: exigido,
  },
  {
    campo: 'situacaoPedidosImpressao',
    rotulo: 'Imprime Pedidos c/ Situação',
    dica: 'Marque também a situação: Aguardando Confirmação, caso também já devam ser impressos automaticamente.',
    tipo: 'varias',
    opcoes: OpcoesSituacoes,
    inicial: [SituacoesPedido.Confirmado, SituacoesPedido.Realizado],
    validador: exigido,
  },
  {
    campo: 'cabecalho',
    rotulo: 'Cabeçalho',
    dica: 'Isso será impresso no início dos tickets, informe a letra \'|\' para dizer onde deverá quebrar linha, ex: "||" irá imprimir duas linhas em branco no início do ticket.',
    tipo: 'texto',
  },
  {
    campo: 'rodape',
    rotulo: 'Rodapé',
    dica: 'Isso será impresso no final dos tickets, informe a letra \'|\' para dizer onde deverá quebrar linha, ex: "||" irá imprimir duas linhas em branco no final do ticket.',
    tipo: 'texto',
  },
  {
    campo: 'impressoraPrincipal',
    rotulo: 'Impressora Principal',
    dica: "Define em qual impressora o 'Ticket Completo' ou 'Ticket Vale / Ficha' devem ser impressos.",
    tipo: 'uma',
    validador: exigido,
  },
];
