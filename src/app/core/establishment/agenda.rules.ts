import type { Agenda, OpcaoAgenda } from './agenda.model';
import type { Estabelecimento } from './estabelecimento.model';

const FATOR_HORARIOS = '00:15';

/** Beside the pictures of the others an empty place would stand. */
const SEM_FOTO = { url: '/assets/contato.svg' };

export const TODAS_AGENDAS: OpcaoAgenda = {
  valor: true,
  label: 'Todas',
  avatar: SEM_FOTO,
  extras: { cidade: '' },
};

export interface CidadeAgenda {
  id: string;
  nome: string;
}

export function opcaoAgenda(
  agenda: Agenda,
  cidade: CidadeAgenda | null,
  comCidade: boolean,
): OpcaoAgenda {
  const { id, nome, foto, comissaoEstabelecimento, comissaoPedidos } = agenda;
  return {
    valor: id,
    label: comCidade && cidade ? `${nome} (${cidade.nome})` : nome,
    avatar: foto ?? SEM_FOTO,
    extras: { cidade: cidade?.id, comissaoEstabelecimento, comissaoPedidos },
  };
}

/** Slot length of an agenda, "HH:mm". Without one no time would ever be free. */
export function fatorHorarios(
  agenda: Pick<Agenda, 'fatorHorariosAgenda'> | null,
  estabelecimento: Pick<Estabelecimento, 'fatorHorariosAgenda'> | null,
): string {
  const fatores = [agenda?.fatorHorariosAgenda, estabelecimento?.fatorHorariosAgenda];
  return fatores.find((fator) => fator && fator !== '00:00') || FATOR_HORARIOS;
}

/**
 * The agendas that a staff member may work on: the own ones in the member's order, then, for who sees all, the others
 * in theirs.
 */
export function agendasDoProfissional(
  opcoes: OpcaoAgenda[],
  proprias: string[],
  { veTodas, incluirTodas }: { veTodas: boolean; incluirTodas: boolean },
): OpcaoAgenda[] {
  const posicao = ({ valor }: OpcaoAgenda) => {
    const indice = proprias.indexOf(valor as string);
    return indice < 0 ? proprias.length : indice;
  };
  const visiveis = opcoes
    .filter((opcao) => veTodas || posicao(opcao) < proprias.length)
    .sort((a, b) => posicao(a) - posicao(b));
  return veTodas && incluirTodas ? [TODAS_AGENDAS, ...visiveis] : visiveis;
}
