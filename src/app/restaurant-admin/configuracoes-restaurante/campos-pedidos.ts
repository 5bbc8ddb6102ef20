/*
 * Describes the order settings as data, from which ConfiguracoesRestauranteComponent builds both
 * its form and its rows, in the order of this array. `campo` is the name of the form control as
 * well as a key of ConfigPedidos, so it has to be kept letter for letter, however it is spelt. Two
 * entries are also tied to code in that component: it looks up
 * `bloquearPedidosForaHorarioAtendimento` and `msgForaHorarioAtendimento` by name to make the
 * message required. `informativos` carries no options here, because the component supplies them
 * from what it reads and leaves the row out when there are none.
 */
import { Validators } from '@angular/forms';
import { OpcoesSituacoesPagamento, SituacoesPagamento } from '../../core/enums/financeiro';
import {
  NumeracaoPedidos,
  OpcoesNumeracaoPedidos,
  OpcoesOrdenacaoPedidos,
  OpcoesRetirada,
  OpcoesSeparacaoItens,
  OpcoesSituacoes,
  OrdenacaoPedidos,
  SeparacaoItens,
  SituacoesPedido,
} from '../../core/enums/pedido';
import { LayoutCardapio, OpcoesLayoutCardapio } from '../../core/enums/restaurante';
import type { ConfigPedidos } from '../../restaurant/config-pedidos.model';
import { type CampoConfig, exigido, simNao } from '../widgets/campo-config';

/**
 * Taken out of the choices of `formasPagamento`. The filter works by exclusion: what
 * OpcoesSituacoesPagamento holds and this list does not is offered to the owner, so a situation
 * added to the enum's options shows up as a means of payment until it is entered here. Given
 * options for Pendente, Pago and one unlisted value, just the unlisted one remains. The filter
 * runs once, when the module loads, and narrows what can be picked without touching what is
 * stored. The element type is `unknown` so that `includes` accepts `valor` whatever its type.
 */
const NAO_PAGAM_PEDIDOS: unknown[] = [
  SituacoesPagamento.Pendente,
  SituacoesPagamento.Pago,
  SituacoesPagamento.Online,
  SituacoesPagamento.Convenio,
  SituacoesPagamento.Pacote,
];

/**
 * Hint shared by `opcoesRetiradaPedidos` and `opcoesRetiradaPedidosCliente`, so a change of
 * wording reaches both rows; the label alone tells the owner which is for internal use and which
 * for customers. Both offer the same OpcoesRetirada but are kept under separate keys: ticking an
 * option in one does not tick it in the other. Neither declares an initial value or a validator,
 * so this list does not oblige the owner to choose anything.
 */
const CHIPS_RETIRADA = 'Informe as opções de retirada que o seu estabelecimento utiliza.';

/** How a restaurant takes orders, setting by setting, as the owner reads it. */
export const CAMPOS_PEDIDOS: CampoConfig<ConfigPedidos>[] = [
  {
    campo: 'labelCardapio',
    rotulo: 'Label p/ Cardápio',
    tipo: 'linha',
    inicial: 'Cardápio',
    validador: exigido,
  },
  {
    campo: 'labelBotaoCardapioTelaInicial',
    rotulo: 'Label p/ Cardápio (Botão tela inicial)',
    dica: 'Informe valor neste campo, caso você queira que sejá exibido o botão para realização de pedidos na tela inicial, além do botão que já aparece nas tabs exibidas no menu de navegação inferior!',
    tipo: 'linha',
    inicial: '',
  },
  { campo: 'labelPedidos', rotulo: 'Label p/ Pedidos', tipo: 'linha', inicial: 'Pedidos' },
  {
    campo: 'labelNovoPedido',
    rotulo: 'Label p/ botão Novo Pedido',
    tipo: 'linha',
    inicial: 'Novo Pedido',
  },
  {
    campo: 'msgConclusaoPeido',
    rotulo: 'Mensagem Conclusão Pedido',
    dica: 'Mensagem será exibida em destaque antes do botão para conclusão do pedido!',
    tipo: 'texto',
  },
  simNao('bloqueiarRealizacaoPedidos', 'Bloquear Realização Pedidos'),
  {
    campo: 'mgsBloqueioRealizacaoPedidos',
    rotulo: 'Mensagem de Bloqueio',
    dica: 'Mensagem que será exibida aos usuários caso a realização de pedidos esteja bloqueada',
    tipo: 'texto',
  },
  {
    campo: 'msgForaHorarioAtendimento',
    rotulo: 'Mensagem exibida Fora de Horário de Atendimento',
    dica: 'Mensagem que será exibida aos usuários caso a realização do pedido esteja fora de horário de atendimento',
    tipo: 'texto',
  },
  simNao(
    'bloquearPedidosForaHorarioAtendimento',
    'Bloquear Pedidos Fora de Horário de Atendimento',
    'Define se será permitida ou não a realização de pedidos fora de horário de atendimento',
  ),
  {
    campo: 'opcoesRetiradaPedidos',
    rotulo: 'Opções p/ Retirada Pedidos (Uso Interno)',
    dica: CHIPS_RETIRADA,
    tipo: 'varias',
    opcoes: OpcoesRetirada,
    mostra: 5,
  },
  {
    campo: 'opcoesRetiradaPedidosCliente',
    rotulo: 'Opções p/ Retirada Pedidos (Cliente)',
    dica: CHIPS_RETIRADA,
    tipo: 'varias',
    opcoes: OpcoesRetirada,
    mostra: 5,
  },
  {
    campo: 'situacaoPedidoCliente',
    rotulo: 'Situação Pedido (Cliente)',
    dica: 'Situação Inicial do Pedido realizado pelo cliente, Padrão: Aguarando Confirmação',
    tipo: 'uma',
    opcoes: OpcoesSituacoes,
    mostra: 0,
    inicial: SituacoesPedido.AguardandoConfirmacao,
  },
  {
    campo: 'formasPagamento',
    rotulo: 'Formas de Pagamento',
    dica: 'Formas de pagamento disponíveis para o pagamento dos pedidos.',
    tipo: 'varias',
    opcoes: OpcoesSituacoesPagamento.filter(({ valor }) => !NAO_PAGAM_PEDIDOS.includes(valor)),
    mostra: 5,
  },
  simNao(
    'clienteObrigatorio',
    'Cliente Obrigatório',
    'Define se o cliente deve ser informado obrigatoriamente no cadastro dos pedidos pelos profissionais.',
  ),
  simNao(
    'mostrarEndereco',
    'Mostrar endereço pedidos',
    'Define se o endereço deve aparecer nas telas: Painel e Execução dos pedidos.',
  ),
  simNao(
    'exibirInformacoesExtrasPedidos',
    'Exibir Adição/Remoção/Upgrades/Observações pedidos',
    'Define se deve exibir estas informações extras nas telas: Painel e Execução dos pedidos.',
  ),
  simNao(
    'agruparItens',
    'Agrupar itens pedidos',
    'Define se os itens iguais dos pedidos devem ser agrupados em um ítem somente.',
  ),
  simNao(
    'sempreMostrarModalAdicao',
    'Modal Adição Itens',
    'Define se o modal para definir a quantidade de itens sempre deve ser mostrado, caso contrário, se o item não tiver variação, sabor e ingredientes, o item é adicionado sem abrir o Modal para adição do item.',
  ),
  {
    campo: 'horasAntecedencia',
    rotulo: 'Horas de antecedência',
    dica: 'Quantidade de horas de antecêdencia para que o pedido possa ser realizado antes do término do horário de atendimento.\n**ex:** Estabelecimento fecha as 23:00, permite que os pedidos possam ser realizados até as 22:00, nesta situação informe o valor 1 hora de antecedência.',
    tipo: 'valor',
    inicial: 1,
  },
  {
    campo: 'quantidadeOpcoesTeleEntrega',
    rotulo: 'Quantidade de opções visíveis no campo Tele Entrega',
    dica: 'Caso for informado um valor neste campo, somente serão mostradas este número X de opções, as demais opções serão mostradas ao pressionar o botão "Veja todas as opções", caso contrário todas as opções de locais p/ Tele Entrega serão mostrados\nUtilize esta configuração, caso o número de opções de locais p/ Tele Entrega seja muito grande.',
    tipo: 'inteiro',
  },
  {
    campo: 'quantidadeOpcoesProximosDias',
    rotulo: 'Quantidade de opções p/ datas de entrega',
    dica: 'Caso você permita que os pedidos possam ser realizados para datas posteriores, informe o número de opções de datas que devem ser mostradas aos usuários que estiverem realizando pedidos.',
    alerta:
      '**ATENÇÃO:** Caso a realização dos pedidos e a data para entrega deva respeitar seus horarios e dias de atendimento, nunca deixe este campo em **BRANCO**!',
    tipo: 'inteiro',
    validador: Validators.min(1),
  },
  {
    campo: 'fatorHorariosEntrega',
    rotulo: 'Fator p/ opções de Horários p/ Entrega (Horas:Minutos)',
    tipo: 'hora',
    inicial: '',
  },
  simNao(
    'permiteAtualizacaoValores',
    'Permite edição valor dos ítens do pedido',
    'Define se será permitida a alteração do valor dos itens de um pedido!',
  ),
  simNao(
    'notificarProfissionaisInternamente',
    'Notificar Profissionais Internamente',
    'Notificar profissionais quando outro usuário interno adicionar um pedido.',
  ),
  simNao('separarPainelAreas', 'Separar Painel por Áreas'),
  simNao(
    'exibirItensPrivadosCardapioPublicoProfissional',
    'Exibir itens privadados cardápio p/ profissionais',
    'Exibir itens privados no cardápio principal',
  ),
  {
    campo: 'layoutCardapio',
    rotulo: 'Layout Cardápio',
    tipo: 'uma',
    opcoes: OpcoesLayoutCardapio,
    inicial: LayoutCardapio.Lista,
  },
  {
    campo: 'separacaoItens',
    rotulo: 'Separação itens',
    dica: 'Define a forma que os ítens do pedido devem ser exibidas na tela de gestão dos pedidos.',
    tipo: 'uma',
    opcoes: OpcoesSeparacaoItens,
    inicial: SeparacaoItens.Normal,
  },
  {
    campo: 'separacaoSabores',
    rotulo: 'Separação sabores',
    dica: 'Define a forma que os sabores de um item do pedido devem ser exibidas na tela de gestão dos pedidos.',
    tipo: 'uma',
    opcoes: OpcoesSeparacaoItens,
    inicial: SeparacaoItens.Normal,
  },
  {
    campo: 'numeracaoPedidos',
    rotulo: 'Formato Numeração Pedidos',
    dica: 'Define o formato em que a numeração dos pedidos é gerada:\n**Diária** (1, 2, 3, 4, ...),\n**Única** (220706-001, 220706-002, 220706-003)',
    tipo: 'uma',
    opcoes: OpcoesNumeracaoPedidos,
    inicial: NumeracaoPedidos.Diaria,
  },
  {
    campo: 'ordenacaoPedidos',
    rotulo: 'Ordenação dos Pedidos',
    dica: "Define a ordem em que os pedidos devem ser listados na tela 'Gestão Pedidos'.",
    tipo: 'uma',
    opcoes: OpcoesOrdenacaoPedidos,
    inicial: OrdenacaoPedidos.Horario,
  },
  {
    campo: 'informativos',
    rotulo: 'Informativos Pedidos',
    dica: 'Campos ou informações extra associados ao cadastro do pedido.',
    tipo: 'varias',
    mostra: 0,
  },
];
