/*
 * Expands the lines of a summary into records, one set per client. montarRegistros groups the
 * lines by package and clients, then builds for each client either a package with its bookings or
 * single bookings without one. Ids are derived from the content through idDe, and a counter shared
 * by the whole call tells equal records apart. Nothing is stored here.
 */
import { SituacoesPagamento, TipoLancamento, TipoPacote } from '../../core/enums/financeiro';
import type { Lancamento } from '../../finance/lancamento.model';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { camposRepetidos, fimDoMes, situacaoDoDia } from '../series.rules';
import {
  agrupar,
  chaveClientes,
  type ConfigPacote,
  type HorarioGerado,
  type LinhaGerada,
} from './geracao.rules';

export type PacoteGerado = Omit<Lancamento, 'dataLancamento'>;

/** A client's package with the bookings that it pays; without packages one booking. */
export interface GrupoGerado {
  pacote: PacoteGerado | null;
  agendamentos: NovoAgendamento[];
}

type NovoAgendamento = Partial<Agendamento> & Pick<Agendamento, 'id' | 'estabelecimento'>;

/**
 * The records that the lines of the summary stand for.
 *
 * @param idDe gives the same id for the same text: what is made twice from the same lines are the same records
 */
export function montarRegistros(
  linhas: readonly LinhaGerada[],
  config: ConfigPacote,
  hoje: string,
  idDe: (chave: string) => string,
): GrupoGerado[] {
  // Lives for one call. The counts start anew each time, so the same lines give the same keys
  // again.
  const vezes = new Map<string, number>();
  /** A client's record keeps its id when others are added to the group, or leave it. */
  const idDoCliente = (cliente: string, ...partes: unknown[]) => {
    // Nested lists are joined with commas: ana, 2024-03-25, 09:00, ['s', 't'] and ['a'] give
    // 'ana|2024-03-25|09:00|s,t|a'. The count is added at the end, '|1' for the first such booking
    // and '|2' for its twin.
    const chave = [cliente, ...partes].join('|');
    // Somebody may want two at the same time.
    const vez = (vezes.get(chave) ?? 0) + 1;
    vezes.set(chave, vez);
    return idDe(`${chave}|${vez}`);
  };
  const agendar = ({ horario }: LinhaGerada, usuario: string, pacote: string | null) => {
    const { data, inicio, servicos, agendas } = horario;
    // Price and package are not part of the key, so changing them leaves the booking's id as it
    // was.
    const id = idDoCliente(usuario, data, inicio, servicos, agendas);
    return montarAgendamento(horario, { id, usuario, pacote, hoje });
  };

  // Because the package is part of the key, grupo[0].pacote holds for the whole group. Four lines
  // for two clients give two packages of four bookings each, or, without a package, eight groups
  // of one booking.
  const grupos = agrupar(linhas, (linha) => `${linha.pacote}|${chaveClientes(linha)}`);
  return [...grupos.values()].flatMap((grupo) =>
    grupo[0].cliente.valor.flatMap((cliente): GrupoGerado[] => {
      if (!grupo[0].pacote) {
        return grupo.map((linha) => ({
          pacote: null,
          agendamentos: [agendar(linha, cliente, null)],
        }));
      }
      // Made before the bookings, since each of them carries this id in its pacote field.
      const id = idDoCliente(cliente, grupo[0].pacote);
      return [
        {
          pacote: montarPacote(grupo, config, { id, cliente }),
          agendamentos: grupo.map((linha) => agendar(linha, cliente, id)),
        },
      ];
    }),
  );
}

function montarAgendamento(
  horario: HorarioGerado,
  { id, usuario, pacote, hoje }: Pick<Agendamento, 'id' | 'usuario' | 'pacote'> & { hoje: string },
): NovoAgendamento {
  const { data, replica, estabelecimento } = horario;
  // The copied fields come first, so the ones named below win over them. Without a replica the key
  // is left out instead of being set to undefined.
  return {
    ...(camposRepetidos(horario) as Partial<Agendamento>),
    id,
    estabelecimento,
    usuario,
    pacote,
    data,
    situacao: situacaoDoDia(data, hoje),
    ...(replica && { replica: replica as Agendamento['replica'] }),
  };
}

function montarPacote(
  grupo: readonly LinhaGerada[],
  { tipo, categorias, descricao, valor }: ConfigPacote,
  { id, cliente }: Pick<Lancamento, 'id' | 'cliente'>,
): PacoteGerado {
  const { horario } = grupo[0];
  const porSessoes = tipo === TipoPacote.Sessoes;
  // As "yyyy-MM-dd" the text order is the order of the days. map has made a new array, so sorting
  // leaves the group's lines in place.
  const datas = grupo.map((linha) => linha.horario.data).sort();
  const mes = horario.data.slice(0, 7);
  const servicos = new Set(horario.servicos);
  // A package names a service when its first line has exactly one distinct service. Two services,
  // or none, give null, and then valorSessao is null as well.
  const servico = servicos.size === 1 ? horario.servicos![0] : null;
  return {
    id,
    tipo: TipoLancamento.Pacote,
    situacaoPagamento: SituacoesPagamento.Pendente,
    cliente,
    categorias,
    descricao,
    valor,
    agendaDestino: null,
    agendas: [...new Set(horario.agendas)],
    itemExtra: false,
    pacote: {
      inicio: porSessoes ? datas[0] : `${mes}-01`,
      termino: porSessoes ? datas.at(-1)! : fimDoMes(mes),
      servico,
      sessoes: grupo.length,
      valorSessao: porSessoes && servico ? (horario.valor ?? null) : null,
    },
  };
}
