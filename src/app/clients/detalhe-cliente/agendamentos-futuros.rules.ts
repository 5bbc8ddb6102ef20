import type {
  AgendamentosFuturosCliente,
  GrupoAgendamentosFuturos,
} from '../../scheduling/agendamento.model';

type Futuros = AgendamentosFuturosCliente | null | undefined;

/**
 * What is ticked, in the order in which it was: months, packages and bookings by their ids, which never meet. Null when
 * nothing is. A month or package is ticked only while all its bookings are.
 */
export type Selecao = Readonly<Record<string, true>> | null;

export type TipoLinha = 'mes' | 'pacote' | 'agendamento';

/** The selection after a row was ticked or cleared. */
export function marcar(
  selecao: Selecao,
  futuros: Futuros,
  tipo: TipoLinha,
  chave: string,
  marcado: boolean,
): Selecao {
  const grupo = grupoDe(futuros, chave);
  const mudam = tipo === 'agendamento' ? comGrupo(selecao, grupo, chave, marcado) : todos(grupo);
  const nova = { ...selecao };
  for (const uma of mudam) {
    if (marcado) nova[uma] = true;
    else delete nova[uma];
  }
  return Object.keys(nova).length ? nova : null;
}

/** The selection once the list was read again: a group to which a booking has come is no longer ticked as a whole. */
export function conferirSelecao(selecao: Selecao, futuros: Futuros): Selecao {
  const incompletos = futuros?.grupos
    .filter(({ agendamentos }) => agendamentos.some((id) => !selecao?.[id]))
    .map(chaveGrupo);
  const restam = Object.entries(selecao ?? {}).filter(([chave]) => !incompletos?.includes(chave));
  return restam.length ? Object.fromEntries(restam) : null;
}

export interface Exclusao {
  tipo: 'lancamento' | 'agendamento';
  id: string;
}

/** What "Excluir selecionados" deletes: bookings, and packages with all their bookings. A month is no record. */
export function registrosSelecionados(selecao: Selecao, futuros: Futuros): Exclusao[] {
  return Object.keys(selecao ?? {}).flatMap((id): Exclusao[] => {
    const grupo = futuros?.grupos.find(({ mes, pacote }) => mes === id || pacote === id);
    if (!grupo) return [{ tipo: 'agendamento', id }];
    return grupo.pacote ? [{ tipo: 'lancamento', id }] : [];
  });
}

/** The last booking of a group to be ticked takes the group along; any that is cleared clears it. */
function comGrupo(
  selecao: Selecao,
  grupo: GrupoAgendamentosFuturos | undefined,
  agendamento: string,
  marcado: boolean,
): string[] {
  const faltaOutro = grupo?.agendamentos.some((id) => id !== agendamento && !selecao?.[id]);
  return !grupo || (marcado && faltaOutro) ? [agendamento] : [agendamento, chaveGrupo(grupo)];
}

const todos = (grupo: GrupoAgendamentosFuturos | undefined): string[] =>
  grupo ? [chaveGrupo(grupo), ...grupo.agendamentos] : [];

const chaveGrupo = ({ mes, pacote }: GrupoAgendamentosFuturos): string => (mes ?? pacote)!;

const grupoDe = (futuros: Futuros, chave: string): GrupoAgendamentosFuturos | undefined =>
  futuros?.grupos.find(
    ({ mes, pacote, agendamentos }) =>
      mes === chave || pacote === chave || agendamentos.includes(chave),
  );
