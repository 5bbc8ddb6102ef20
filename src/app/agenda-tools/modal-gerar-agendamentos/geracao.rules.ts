/*
 * Turns templates into the lines of the summary, and those into packages, without touching Angular
 * or storage. Each template is repeated over dates, the results are sorted together and given
 * their labels, and if packages are wanted they are grouped and their value shared. The sorting
 * comes first because packages are cut from consecutive lines. Money is divided in whole cents,
 * and the input templates are left unchanged.
 */
import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { parseISO } from 'date-fns/parseISO';
import type { ReceitaAgendamento } from '../../agenda/receita-agendamento.model';
import { FormaReplicacao, FrequenciaAgendamento } from '../../core/enums/agendamento';
import { RegraValorMensal, TipoPacote } from '../../core/enums/financeiro';
import type { Agenda } from '../../core/establishment/agenda.model';
import type { OpcaoServico } from '../../core/establishment/servico.model';
import { centavos, dividirIgual, reais, somarCentavos, somarReais } from '../../core/format/money';
import { compararPor } from '../../core/utils/comparar';
import type { Opcao } from '../../core/utils/opcao.model';
import type { ReplicaAgendamento } from '../../scheduling/agendamento.model';
import { datasRepetidas, diaSemanaDesde, fimDoMes } from '../series.rules';

/** What the dialog's form holds, choices as plain values. */
export interface DadosGeracao {
  servicos: ReceitaAgendamento[] | null;
  pacote: ConfigPacote;
  replicar: { forma: FormaReplicacao | null; meses: string[] | null };
}

export interface ConfigPacote {
  gerar: boolean | null;
  tipo: TipoPacote | null;
  regraValorMensal: RegraValorMensal | null;
  /** Bookings in each package. */
  sessoes: number | null;
  /**
   * Null means no limit, and it counts for packages by sessions, not for monthly ones.
   */
  limitePacotes: number | null;
  categorias: string[] | null;
  descricao: string | null;
  /** Of one package, in reais. */
  valor: number | null;
}

/** What the establishment has, by id; holidays by date. */
export interface CadastrosGeracao {
  clientes: Record<string, Pick<Opcao, 'label'>>;
  servicos: Record<string, Pick<OpcaoServico, 'label' | 'labelCompleto'>>;
  /** Only the active ones. */
  agendas: Record<string, Pick<Agenda, 'nome' | 'tamanhoAgenda'>>;
  /**
   * Just the presence of a truthy entry under the date matters; its content is not read.
   */
  feriados: Record<string, unknown>;
  /** "yyyy-MM-dd" */
  hoje: string;
}

/** A template on one day. */
export type HorarioGerado = Omit<ReceitaAgendamento, 'replica'> & {
  data: string;
  /** The series that goes on by itself begins with this booking: it names no other. */
  replica?: Omit<ReplicaAgendamento, 'original'> | null;
};

/** One line of the summary: a booking for each of its clients. */
export interface LinhaGerada {
  horario: HorarioGerado;
  /**
   * The ids are sorted, so the same clients give the same key whatever order the template had.
   */
  cliente: { valor: string[]; label: string };
  servicos: string;
  agendas: string;
  pacote?: string;
}

export interface ResumoGeracao {
  linhas: LinhaGerada[];
  totalizadores: {
    agendamentos: number;
    pacotes: number;
    clientes: number;
    dsClientes: string;
    /** The bookings that will be written. */
    registros: number;
  };
}

/**
 * Days used when an agenda is unknown or the template names none.
 */
const TAMANHO_AGENDA = 30;

export function montarResumo(
  { servicos, pacote, replicar }: DadosGeracao,
  cadastros: CadastrosGeracao,
): ResumoGeracao {
  // Date, start and end decide the order in which lines fill packages, across all templates.
  const gerados = (servicos ?? [])
    .map((receita) => ({ ...receita, data: receita.data! }))
    .flatMap((receita) => repetirReceita(receita, replicar, cadastros))
    .sort(compararPor('data', 'inicio', 'termino'));
  const todas = gerados.map((horario) => montarLinha(horario, cadastros));
  const linhas = pacote.gerar ? formarPacotes(todas, pacote) : todas;

  // The Set counts a client once, however many lines he has, while registros below counts him in
  // each line.
  const clientes = new Set(linhas.flatMap(({ cliente }) => cliente.valor));
  const nomes = [...clientes].map((id) => cadastros.clientes[id]?.label ?? '');
  return {
    linhas,
    totalizadores: {
      agendamentos: linhas.length,
      pacotes: new Set(linhas.flatMap((linha) => linha.pacote ?? [])).size,
      clientes: clientes.size,
      dsClientes: nomes.length ? `(${nomes.join(', ')})` : '',
      registros: linhas.flatMap(({ cliente }) => cliente.valor).length,
    },
  };
}

function repetirReceita(
  receita: HorarioGerado,
  { forma, meses }: DadosGeracao['replicar'],
  { agendas, feriados, hoje }: CadastrosGeracao,
): HorarioGerado[] {
  const frequencia = FrequenciaAgendamento.Semanal;
  // Weekly dates from de to ate, both included, less the holidays. de is put in front by hand, as
  // datasRepetidas supplies the later ones; if de is past ate, it is left out. The dates are ISO
  // text, so comparing text compares days.
  const semanas = (de: string, ate: string) =>
    [...(de <= ate ? [de] : []), ...datasRepetidas({ data: de, frequencia, ate }, () => false)]
      .filter((data) => !feriados[data])
      .map((data): HorarioGerado => ({ ...receita, data }));

  switch (forma) {
    case FormaReplicacao.Mensal:
      return [...(meses ?? [])].sort().flatMap((mes) => {
        // A template of 2024-03-06 starts on that day in March, and in April on the first
        // Wednesday, 2024-04-03. In a month before its own date, de lies past the month's end and
        // nothing comes out.
        const primeiroDia = `${mes}-01`;
        const de =
          receita.data > primeiroDia
            ? receita.data
            : diaSemanaDesde(primeiroDia, parseISO(receita.data).getDay());
        return semanas(de, fimDoMes(mes));
      });
    case FormaReplicacao.Continua: {
      // Uses ?? so that a size of 0 stays 0 and closes the window today, instead of becoming 30.
      const tamanhos = (receita.agendas ?? []).map(
        (id) => agendas[id]?.tamanhoAgenda ?? TAMANHO_AGENDA,
      );
      // The agenda open furthest ahead decides. Math.max of nothing is -Infinity, hence the
      // separate case for no agendas.
      const dias = tamanhos.length ? Math.max(...tamanhos) : TAMANHO_AGENDA;
      const gerados = semanas(receita.data, format(addDays(parseISO(hoje), dias), 'yyyy-MM-dd'));
      const ultimo = gerados.at(-1);
      // Changes an object that semanas has just copied, so the template is not affected. If
      // holidays removed every date, there is nothing to mark.
      if (ultimo) ultimo.replica = { frequencia, automatico: true };
      return gerados;
    }
    default:
      // Also taken while forma is null; holidays are not filtered here.
      return [receita];
  }
}

function montarLinha(horario: HorarioGerado, cadastros: CadastrosGeracao): LinhaGerada {
  // usuario may be missing, a single id or a list, and flat brings all three to a list. It is a
  // new array, so sorting it leaves the template's own order alone.
  const clientes = [horario.usuario ?? []].flat().sort();
  const nomes = (ids: readonly string[] | undefined, nome: (id: string) => string | undefined) =>
    (ids ?? []).map((id) => nome(id) ?? '');
  return {
    horario,
    cliente: {
      valor: clientes,
      label: nomes(clientes, (id) => cadastros.clientes[id]?.label).join(', '),
    },
    servicos: nomes(horario.servicos, (id) => {
      // Uses || so that an empty full label falls back to the short one.
      const servico = cadastros.servicos[id];
      return servico?.labelCompleto || servico?.label;
    }).join(' & '),
    agendas: nomes(horario.agendas, (id) => cadastros.agendas[id]?.nome).join(' & '),
  };
}

// Packages

function formarPacotes(linhas: LinhaGerada[], config: ConfigPacote): LinhaGerada[] {
  const { tipo, sessoes, limitePacotes } = config;
  const porSessoes = tipo === TipoPacote.Sessoes;
  // Without a number of sessions no group is formed. Math.max guards slice, where a negative limit
  // would count from the end. Months come out in order because the lines arrive sorted and agrupar
  // keeps the order of appearance.
  const grupos = porSessoes
    ? cortar(linhas, sessoes ?? 0).slice(0, Math.max(0, limitePacotes ?? Infinity))
    : [...agrupar(linhas, ({ horario }) => horario.data.slice(0, 7)).values()];
  const prontas = grupos.flatMap((grupo, i) =>
    repartirValor(grupo, config).map((linha) => ({ ...linha, pacote: `Pacote ${i + 1}` })),
  );
  // Sharing the value regroups a month's lines by client, which breaks the date order, so monthly
  // lines are sorted again. Packages by sessions stay together, one after another.
  return porSessoes ? prontas : prontas.sort((a, b) => compararDias(a.horario, b.horario));
}

const compararDias = compararPor<HorarioGerado>('data');

/** Groups of that size; what is left over makes no package, and so no bookings. */
function cortar(linhas: LinhaGerada[], tamanho: number): LinhaGerada[][] {
  // Twelve lines in packages of five give two; the last two lines are dropped. A size of zero or
  // less gives none and avoids the division.
  const quantos = tamanho > 0 ? Math.floor(linhas.length / tamanho) : 0;
  return Array.from({ length: quantos }, (_, i) => linhas.slice(i * tamanho, (i + 1) * tamanho));
}

/** Each client pays the whole package: the bookings of the same clients share its value, the last one takes the rest. */
function repartirValor(
  linhas: LinhaGerada[],
  { regraValorMensal, valor }: ConfigPacote,
): LinhaGerada[] {
  // Under the other rules the bookings keep the values of their templates.
  if (regraValorMensal !== RegraValorMensal.ValorProporcional) return linhas;
  // Within one package, lines with different sets of clients are shared separately, so each set
  // splits the full value.
  return [...agrupar(linhas, chaveClientes).values()].flatMap((parte) => {
    // Reversed to bring the uneven cents to the end: 250.00 in three becomes 83.33, 83.33 and
    // 83.34.
    const valores = dividirIgual(centavos(valor), parte.length).reverse();
    return parte.map((linha, i) => ({ ...linha, horario: comValor(linha.horario, valores[i]) }));
  });
}

/** The services share it as they shared the old value, each rounded down. */
function comValor(horario: HorarioGerado, valor: number): HorarioGerado {
  const servicos = horario.servicos ?? [];
  const antes = servicos.map((id) => horario.valores?.[id]);
  const total = somarCentavos(antes.map(centavos));
  // With a missing value or a total of zero there is no proportion to follow, and the services
  // share equally.
  const emProporcao = !!total && antes.every((um) => typeof um === 'number');
  // In cents: of 2500, a service that had 3000 of 5000 gets 1500. Rounding down can leave the
  // parts short of the whole: 1000 among three services gives 333 each, 999 together.
  const parte = (i: number) =>
    emProporcao ? (valor * centavos(antes[i])) / total : valor / servicos.length;
  return {
    ...horario,
    valor: reais(valor),
    valores: Object.fromEntries(servicos.map((id, i) => [id, reais(Math.floor(parte(i)))])),
  };
}

/** The name and the value that the templates suggest for their package; null while they say too little. */
export function sugerirPacote(
  receitas: readonly ReceitaAgendamento[] | null,
  { tipo, sessoes }: Pick<ConfigPacote, 'tipo' | 'sessoes'>,
  servicos: CadastrosGeracao['servicos'],
): Pick<ConfigPacote, 'descricao' | 'valor'> | null {
  const porSessoes = tipo === TipoPacote.Sessoes;
  // Zero sessions count as missing, too.
  if (!receitas?.length || (porSessoes && !sessoes)) return null;
  const ids = [...new Set(receitas.flatMap((receita) => receita.servicos ?? []))];
  const nomes = ids.map((id) => servicos[id]?.labelCompleto || servicos[id]?.label || '');
  const total = somarReais(receitas.map(({ valor }) => valor));
  // The price is the average template times the sessions: templates of 30 and 20 with four
  // sessions give 50 * 4 / 2 = 100. A monthly package gets a name but no price.
  return {
    descricao: `Pacote${porSessoes ? ` com ${sessoes} sessões` : ' Mensal'}: ${nomes.join(' & ')}`,
    valor: porSessoes ? reais(centavos((total * sessoes!) / receitas.length)) : null,
  };
}

/**
 * Relies on the sorting in montarLinha: without it, "ana,bia" and "bia,ana" would be two groups.
 */
export const chaveClientes = ({ cliente }: LinhaGerada): string => cliente.valor.join();

/** In the order in which the keys appear. */
export function agrupar<T>(itens: readonly T[], chave: (item: T) => string): Map<string, T[]> {
  // A Map iterates in insertion order even for keys that look like numbers, which a plain object
  // would move to the front.
  const grupos = new Map<string, T[]>();
  for (const item of itens) {
    const grupo = grupos.get(chave(item));
    if (grupo) grupo.push(item);
    else grupos.set(chave(item), [item]);
  }
  return grupos;
}
