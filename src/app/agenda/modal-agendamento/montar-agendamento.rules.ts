import { CamposReplicacaoAgendamento } from '../../core/enums/agendamento';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import { somarReais } from '../../core/format/money';
import { iguais } from '../../core/utils/diff-objetos';
import { avisoComprovantes } from '../../finance/comprovante.rules';
import { valoresSimples } from '../../forms/valores-simples';
import type { Lancamento } from '../../finance/lancamento.model';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { recebido } from '../../scheduling/permissoes-agendamento.rules';
import type { AgendamentoInicial } from '../modals';
import type { ReceitaAgendamento } from '../receita-agendamento.model';

/** What the form holds, choices as plain values. */
export interface ValoresFormulario
  extends
    Pick<Agendamento, 'data' | 'inicio' | 'termino' | 'duracao' | 'servicos' | 'informativos'>,
    Pick<Agendamento, 'comanda' | 'pet' | 'pacote'> {
  etapas: Agendamento['etapas'];
  valores: Record<string, number | null>;
  fidelizacao: { pontos: number | null };
  cadastrado: 'sim' | 'nao' | null;
  usuario: string | string[] | null;
  cliente: { nome: string | null; telefone: string | null; pet: string | null };
  extras: { nomePessoa: string | null };
  dataSituacaoPagamento: Date | null;
}

/** Null when no service has an amount. */
export const totalDosValores = (valores: ValoresFormulario['valores']): number | null => {
  const numeros = Object.values(valores).filter((valor) => typeof valor === 'number');
  return numeros.length ? somarReais(numeros) : null;
};

/**
 * The booking as the form has it, with every field that the form decides.
 *
 * @param agendas kept busy by its services or stages
 * @param pontua the establishment has a loyalty programme; otherwise stored points stay
 */
export function montarAgendamento(
  formulario: ValoresFormulario,
  agendas: string[],
  pontua: boolean,
): Omit<ReceitaAgendamento, 'estabelecimento'> {
  const { data, inicio, termino, duracao, servicos, etapas, valores, cliente } = formulario;
  const { informativos, comanda, pacote, pet, usuario, extras, fidelizacao } = formulario;
  const cadastrado = formulario.cadastrado !== 'nao';
  return {
    data,
    inicio,
    termino,
    duracao,
    agendas,
    servicos,
    // An empty list would say that the booking is on no agenda.
    etapas: etapas?.length ? etapas : null,
    informativos: informativos ?? null,
    valores: valores as Record<string, number>,
    valor: totalDosValores(valores),
    comanda,
    usuario: cadastrado ? usuario : null,
    cliente: cliente.nome || cliente.pet ? cliente : null,
    pet: cadastrado ? pet : null,
    pacote: cadastrado ? pacote : null,
    extras: cadastrado && extras.nomePessoa ? extras : null,
    ...(pontua && { fidelizacao: fidelizacao.pontos ? fidelizacao : null }),
  };
}

/**
 * What saving a stored booking writes: the fields that differ from the version that the form was opened with, so that
 * what somebody else changed meanwhile stays.
 */
export function mudancasAgendamento(
  registro: Partial<Agendamento>,
  guardado: AgendamentoInicial,
): Partial<Agendamento> {
  const atual = guardado as unknown as Record<string, unknown>;
  const mudancas = Object.fromEntries(
    Object.entries(registro).filter(
      ([campo, valor]) => !iguais(valoresSimples(valor), valoresSimples(atual[campo])),
    ),
  ) as Partial<Agendamento>;
  // The answers go on into the file of the client.
  return mudancas.informativos ? { usuario: registro.usuario, ...mudancas } : mudancas;
}

/**
 * What follows for the payment: a package pays at once, without it the booking is owed again, and the day of a payment can
 * be corrected.
 */
export function mudancasPagamento(
  { pacote, dataSituacaoPagamento }: Pick<ValoresFormulario, 'pacote' | 'dataSituacaoPagamento'>,
  guardado: Partial<Agendamento>,
  formatar: (data: unknown) => string,
): Partial<Pick<Agendamento, 'situacaoPagamento'>> & { dataSituacaoPagamento?: Date } {
  const { Pacote, Pendente, Pago } = SituacoesPagamento;
  const atual = guardado.situacaoPagamento || Pendente;
  const pagaPacote = pacote && atual === Pendente;
  const pagoPorPacote = guardado.pacote && !guardado.pgto && (atual === Pago || atual === Pacote);
  const outraData =
    guardado.quitado &&
    dataSituacaoPagamento &&
    formatar(dataSituacaoPagamento) !== formatar(guardado.dataSituacaoPagamento);
  return {
    ...(pagaPacote && { situacaoPagamento: Pago }),
    ...(pagoPorPacote && !pacote && { situacaoPagamento: Pendente }),
    ...(outraData && { dataSituacaoPagamento }),
  };
}

/**
 * What was paid for a visit alone is stored with it, and goes with it; what entries of the cash book say stays there.
 *
 * @param lancamentos those that name the visit; unknown without a connection
 */
export function perguntaExcluir(
  agendamento: Partial<Agendamento>,
  lancamentos: readonly Pick<Lancamento, 'valores'>[] | undefined,
): string {
  return [
    'Você tem certeza que deseja excluir este agendamento?',
    recebido(agendamento) && avisoRecebido(agendamento, lancamentos),
    avisoComprovantes([agendamento]),
  ]
    .filter(Boolean)
    .join(' ');
}

function avisoRecebido(
  { id }: Partial<Agendamento>,
  lancamentos: readonly Pick<Lancamento, 'valores'>[] | undefined,
): string {
  if (!lancamentos) return 'Já existe pagamento registrado para ele!';
  return lancamentos.some(({ valores }) => id! in (valores ?? {}))
    ? 'O que já foi pago continua no caixa, e o restante deixa de ser cobrado.'
    : 'O que foi recebido por ele também sairá do caixa!';
}

/** What many bookings are to have in common with this one. */
export function receitaPadrao(agendamento: ReceitaAgendamento): ReceitaAgendamento {
  const { estabelecimento, data } = agendamento;
  const repetidos = CamposReplicacaoAgendamento.filter((campo) => campo !== 'cliente').map(
    (campo) => [campo, agendamento[campo] ?? null],
  );
  return { ...Object.fromEntries(repetidos), estabelecimento, data };
}

/** The pet and the dependent are those of the client that the template began with, and of nobody else. */
export function receitaEditada(
  receita: ReceitaAgendamento,
  inicial: ReceitaAgendamento,
): ReceitaAgendamento {
  const clientes = ({ usuario }: ReceitaAgendamento) => [usuario ?? []].flat().sort().join();
  return clientes(receita) === clientes(inicial)
    ? receita
    : { ...receita, pet: null, extras: null };
}
