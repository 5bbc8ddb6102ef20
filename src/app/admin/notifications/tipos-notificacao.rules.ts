/*
 * Describes each kind of client notification as data: its template text, the variables it may
 * contain and its extra fields. The form builds its controls and validators from
 * TIPOS_NOTIFICACAO, while montarTipos() turns a list of kinds into entries, using the same fields
 * for their default values. Two helpers work on finished entries: semAprovacao() resets approval
 * without changing the given list, and preencherVariaveis() fills in a text. A new kind therefore
 * needs its model in the table, and the Record type makes the compiler demand one for each member
 * of the enum.
 */
import { OpcoesSituacoesAgendamento, SituacoesAgendamento } from '../../core/enums/agendamento';
import { TipoNotificacaoCliente } from '../../core/enums/notificacao';
import { OpcoesSituacoes, SituacoesPedido } from '../../core/enums/pedido';
import type { Opcao } from '../../core/utils/opcao.model';
import type { TipoNotificacaoConfig } from '../../core/notifications/notificacao.model';

/** A field that a kind has beside title and content. */
export interface CampoTipo {
  /**
   * The key under which the value is kept in the entry. The two excluded keys exist in every
   * entry, and a field by that name would overwrite them when the fields are spread over it.
   */
  campo: Exclude<keyof TipoNotificacaoConfig, 'tipo' | 'notificacao'>;
  controle: 'numero' | 'horario' | 'dataHora' | 'situacoes' | 'aprovacao';
  rotulo: string;
  dica?: string;
  /**
   * Used twice, as the value in a new entry and as the initial value of the control. Null together
   * with obrigatorio makes the person fill it in before saving, as with dataEnvio.
   */
  padrao: number | string | boolean | null;
  /**
   * Decides whether the control gets the required validator.
   */
  obrigatorio: boolean;
  /**
   * Inclusive, like maximo: with 15 and 180, the values 15 and 180 pass while 14 and 181 fail.
   * Left out, there is no limit on that side. An empty field isn't caught by the limits, only by
   * obrigatorio.
   */
  minimo?: number;
  maximo?: number;
  /**
   * Given for the situations, where the initial one has been filtered out.
   */
  opcoes?: readonly Opcao[];
}

/** A kind of notification: what its message begins with, what can stand in it in square brackets, and its fields. */
export interface TipoNotificacaoModelo {
  /**
   * Title and content are only a starting point: an entry that already exists keeps its own text,
   * so changing the template affects entries begun afterwards.
   */
  titulo: string;
  /**
   * Names in brackets may hold only unaccented letters, digits and underscores, as that is what
   * preencherVariaveis() looks for; [situação] would stay in the message as written.
   */
  conteudo: string;
  /**
   * preencherVariaveis() doesn't consult this list but the values it receives, so a name listed
   * here needs a value from the caller. "Olá [cliente], [outro]" with only cliente given as "Ana"
   * becomes "Olá Ana, [outro]". Only the object's own keys count, so [constructor] isn't replaced
   * by something inherited.
   */
  variaveis: readonly string[];
  /**
   * Also decides which controls the group has. A value in a saved entry for a field not listed
   * here finds no control and is ignored by the form.
   */
  campos: readonly CampoTipo[];
  /** It may be saved without a title or content. */
  semTextoObrigatorio?: boolean;
}

/**
 * A number with a default is required and one without is optional: 50 gives a required field, null
 * one that may stay empty. Zero is a default like any other, since the test is against null. What
 * is passed in mais comes last and can override all of this, obrigatorio included.
 */
const numero = (
  campo: CampoTipo['campo'],
  rotulo: string,
  padrao: number | null,
  mais: Partial<CampoTipo> = {},
): CampoTipo => ({
  campo,
  controle: 'numero',
  rotulo,
  padrao,
  obrigatorio: padrao !== null,
  ...mais,
});

/**
 * The kinds differ only in the default, 2 hours for reminders and pickup, 24 for confirming
 * presence and for payment.
 */
const horasAntecedencia = (padrao: number) =>
  numero('horasAntecedencia', 'Horas de Antecedência', padrao);
/**
 * Called with 0 for birthdays, which still makes a required field, and with 1 for the payment of a
 * package.
 */
const diasAntecedencia = (padrao: number) =>
  numero('diasAntecedencia', 'Dias de Antecedência', padrao);

/**
 * One object shared by the return notice and the birthday message, so a change here reaches both.
 */
const horarioEnvio: CampoTipo = {
  campo: 'horarioEnvio',
  controle: 'horario',
  rotulo: 'Horário do Envio',
  padrao: '08:00',
  obrigatorio: true,
};

/** Nobody has to be told that somebody is about to look at it. */
const situacoes = (opcoes: readonly Opcao[], inicial: string): CampoTipo => ({
  campo: 'situacoes',
  controle: 'situacoes',
  rotulo: 'Situações',
  padrao: null,
  obrigatorio: true,
  opcoes: opcoes.filter(({ valor }) => valor !== inicial),
});

/** All that there is to say about each kind, for the screen that sets it up and for the server that sends it. */
export const TIPOS_NOTIFICACAO: Record<TipoNotificacaoCliente, TipoNotificacaoModelo> = {
  [TipoNotificacaoCliente.HorarioAgendamento]: {
    titulo: 'Mudança de Horário',
    conteudo:
      'Olá [cliente]\n\nSeu Horário de [servicos] foi atualizado de [horarioAnterior] para [horarioNovo]!\n\nAtt. [estabelecimento]',
    variaveis: [
      'cliente',
      'servicos',
      'agenda',
      'horarioAnterior',
      'horarioNovo',
      'estabelecimento',
    ],
    campos: [],
  },
  [TipoNotificacaoCliente.SituacaoAgendamento]: {
    titulo: 'Situação Horário',
    conteudo:
      'Olá [cliente]\n\nSeu Horário de [servicos] marcado para [horario] teve sua situação atualizada para [situacao]!\n\nAtt. [estabelecimento]',
    variaveis: ['cliente', 'servicos', 'agenda', 'horario', 'situacao', 'estabelecimento'],
    campos: [situacoes(OpcoesSituacoesAgendamento, SituacoesAgendamento.AguardandoConfirmacao)],
  },
  [TipoNotificacaoCliente.SituacaoPedido]: {
    titulo: 'Situação Pedidio',
    conteudo:
      'Olá [cliente]\n\nSeu Pedido [numero] ([dataCadastro]), teve sua situação atualizada para [situacao]!\n\nAtt. [estabelecimento]',
    variaveis: ['cliente', 'numero', 'dataCadastro', 'situacao', 'estabelecimento'],
    campos: [situacoes(OpcoesSituacoes, SituacoesPedido.AguardandoConfirmacao)],
  },
  [TipoNotificacaoCliente.PedidoAndamento]: {
    titulo: 'Pedido em Andamento',
    conteudo:
      'Olá [cliente]\n\nSeu Pedido atualizado pela última vez as [dataCadastro] ainda não foi concluído / enviado, para que possamos realizá-lo, lembre-se de concluir o seu pedido!\n\nAtt. [estabelecimento]',
    variaveis: ['cliente', 'dataCadastro', 'estabelecimento'],
    campos: [
      numero('minutosUltimaAtualizacao', 'Minutos após a últim atualização do pedido', 50, {
        minimo: 15,
        maximo: 180,
        dica: 'O objetivo desta notificação é lembrar os clientes para que concluam o seu pedido em andamento (ainda não concluído / enviado), para evitar que o cliente fique esperando pelo pedido, sendo que o mesmo ainda não foi concluído e enviado ao estabelecimento para que possa ser realizado.',
      }),
      numero('frequenciaReenvio', 'Frequência p/ Reenvio (Minutos)', 15),
    ],
  },
  [TipoNotificacaoCliente.LembreteAgendamento]: {
    titulo: 'Lembrete Horário',
    conteudo:
      'Olá [cliente]\n\nEstamos dando uma passadinha para lembrar do seu Horário de [servicos] marcado para [horario]!\n\nAtt. [estabelecimento]',
    variaveis: ['cliente', 'servicos', 'agenda', 'horario', 'valor', 'estabelecimento'],
    campos: [horasAntecedencia(2)],
  },
  [TipoNotificacaoCliente.ConfirmacaoPresencaAgendamento]: {
    titulo: 'Confirmação Presença',
    conteudo:
      'Olá [cliente]\n\nReferente ao seu Horário de [servicos] marcado para [horario], gostariamos que você nos confirme se poderá ou não comparecer!\n\nAtt. [estabelecimento]',
    variaveis: ['cliente', 'servicos', 'agenda', 'horario', 'valor', 'estabelecimento'],
    campos: [horasAntecedencia(24), numero('frequenciaReenvio', 'Frequência p/ Reenvio', null)],
  },
  [TipoNotificacaoCliente.LembretePagamentoAgendamento]: {
    titulo: 'Lembrete p/ Pagamento',
    conteudo:
      'Olá [cliente]\n\nEstamos dando uma passadinha para lembrar do pagamento do seu Horário de [servicos] marcado para [horario]!\n\nAtt. [estabelecimento]',
    variaveis: [
      'cliente',
      'servicos',
      'agenda',
      'valor',
      'valorMensal',
      'horario',
      'estabelecimento',
    ],
    campos: [
      horasAntecedencia(24),
      numero('frequenciaReenvioDias', 'Frequência p/ Reenvio (Dias)', null, {
        dica: 'Frequência máxima em dias para que as mensagens devam ser enviadas, caso o cliente deva ser notificado somente 1 vez por mes, informar 30 dias, ou qualquer outro número de dias, caso queira notificar a cada próximo horário, pode deixar o campo em branco ou informar o número 0.',
      }),
    ],
  },
  [TipoNotificacaoCliente.LembretePagamentoPacote]: {
    titulo: 'Lembrete p/ Pagamento',
    conteudo:
      'Olá [cliente]\n\nEstamos dando uma passadinha para lembrar do pagamento do seu Pacote de R$ [valor], que inicia [dataInicio] ([descricao])!\n\nAtt. [estabelecimento]',
    variaveis: ['cliente', 'valor', 'dataInicio', 'descricao', 'estabelecimento'],
    campos: [diasAntecedencia(1)],
  },
  [TipoNotificacaoCliente.AvisoRetornoServico]: {
    titulo: 'Aviso de Retorno p/ Serviço',
    conteudo:
      'Olá [cliente]\n\nMarque seu próximo horário, já fazem alguns dias desde seu último [horario] - [servicos]!\n\nAtt. [estabelecimento]',
    variaveis: ['cliente', 'servicos', 'agenda', 'horario', 'estabelecimento'],
    campos: [
      numero('diasAposUltimoAtendimento', 'Dias após o Último Atendimento', 14),
      horarioEnvio,
    ],
  },
  [TipoNotificacaoCliente.AvisoRetiradaPedido]: {
    titulo: 'Aviso p/ Retirada do Pedido',
    conteudo:
      'Olá [cliente]\n\nSeu Pedido [numero] ([dataCadastro]), estará pronto para retirada [dataPrevisaoEntrega]!\n\nAtt. [estabelecimento]',
    variaveis: ['cliente', 'numero', 'dataCadastro', 'dataPrevisaoEntrega', 'estabelecimento'],
    campos: [horasAntecedencia(2)],
  },
  [TipoNotificacaoCliente.Aniversario]: {
    titulo: 'Feliz Aniversário',
    conteudo: 'Olá [cliente]\n\nFeliz aniversário!\n\nAtt. [estabelecimento]',
    variaveis: ['cliente', 'data', 'estabelecimento'],
    campos: [diasAntecedencia(0), horarioEnvio],
  },
  [TipoNotificacaoCliente.Avulsa]: {
    titulo: 'Notificação Avulsa',
    conteudo: 'Olá [cliente]\n\nMeu recado...!\n\nAtt. [estabelecimento]',
    variaveis: ['cliente', 'estabelecimento'],
    semTextoObrigatorio: true,
    campos: [
      {
        campo: 'dataEnvio',
        controle: 'dataHora',
        rotulo: 'Data/Hora para o Envio',
        padrao: null,
        obrigatorio: true,
      },
      {
        campo: 'aprovada',
        controle: 'aprovacao',
        rotulo: 'Aprovação',
        padrao: false,
        obrigatorio: false,
      },
    ],
  },
};

/** One entry for each kind, in the order given: as it was before, or else from the kind's template. */
export function montarTipos(
  tipos: readonly TipoNotificacaoCliente[],
  anteriores: readonly TipoNotificacaoConfig[],
): TipoNotificacaoConfig[] {
  // Kinds missing from the table are dropped first, as taking the model apart below would throw
  // for them. A kind given twice yields two entries.
  return tipos
    .filter((tipo) => tipo in TIPOS_NOTIFICACAO)
    .map((tipo) => {
      // The order of the spreads matters: template and defaults first, the earlier entry over
      // them. A reminder new to the list gets "Lembrete Horário" and 2 hours; one that had "Até
      // já" and 5 hours keeps both. A field that the earlier entry lacks takes its default, but
      // one present as null stays null. The merge is shallow, so an earlier notificacao replaces
      // title and content together.
      const { titulo, conteudo, campos } = TIPOS_NOTIFICACAO[tipo];
      return {
        tipo,
        notificacao: { titulo, conteudo },
        ...Object.fromEntries(campos.map(({ campo, padrao }) => [campo, padrao])),
        ...anteriores.find((anterior) => anterior.tipo === tipo),
      };
    });
}

/** A message to all that was approved for one rule is not approved for another. */
export const semAprovacao = (tipos: readonly TipoNotificacaoConfig[]): TipoNotificacaoConfig[] =>
  tipos.map((tipo) => ('aprovada' in tipo ? { ...tipo, aprovada: false } : tipo));

/** Puts the values in the place of their names in square brackets; what is no variable of the message stays. */
export const preencherVariaveis = (texto: string, valores: Record<string, string>): string =>
  texto.replace(/\[(\w+)\]/g, (inteiro, nome: string) =>
    Object.hasOwn(valores, nome) ? valores[nome] : inteiro,
  );
