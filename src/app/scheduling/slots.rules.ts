import { horarioDosMinutos, minutosDoHorario, quebrarHorarios } from '../core/format/durations';
import { compararPor } from '../core/utils/comparar';
import type { EtapaAgendamento } from './agendamento.model';
import type { Periodo } from './dia-agenda.rules';
import type {
  DiaAgenda,
  HorarioAgenda,
  OpcaoHorario,
  PeriodoLivre,
  ServicoEscolhido,
} from './horario.model';

/**
 * The free-slot engine: at which times can all the chosen services be done in one visit, and who does what when?
 *
 * 1. Each service becomes the steps of its work (`Passo`): itself, or its stages.
 * 2. For each service and start time, the first free agendas take the steps: a `Sequencia`.
 * 3. Sequences of different services that touch and don't overlap make a visit; each start keeps its best one.
 *
 * Times are whole minutes in here. An end at midnight is 1440, not 0: it comes after the start.
 */
export function buscarHorarios(
  servicos: ServicoEscolhido[] | null | undefined,
  agendas: Record<string, AgendaDoDia>,
  periodos: PeriodoLivre[] = [],
): OpcaoHorario[] {
  const escolhidos = comExtras(servicos);
  const considerados = agendasConsideradas(escolhidos);
  const duracao = horarioDosMinutos(
    escolhidos.reduce((soma, { extras }) => soma + minutos(extras?.duracao), 0),
  );
  const sequencias = escolhidos.map((servico) => {
    const aceita = (horario: HorarioAgenda) =>
      aceitaServico(horario, servico.valor, escolhidos.length === 1);
    const livres = new Map(
      considerados
        .filter((id) => agendas[id])
        .map((id) => [
          id,
          tempoLivre(
            agendas[id],
            periodos.filter(({ agenda }) => !agenda || agenda === id),
            aceita,
          ),
        ]),
    );
    return criarSequencias(servico, livres);
  });
  return melhoresVisitas(sequencias)
    .map((passos) => criarOpcao(passos, duracao))
    .sort(compararPor('valor'));
}

/** One agenda on the day in question. */
export interface AgendaDoDia {
  /** Slot length, "HH:mm". */
  fator: string;
  horarios: HorarioAgenda[];
  /** Free from its first to its last minute, whatever the slots say: the time of a visit that is being changed. */
  proprios?: Periodo[];
}

/** A day without a document has nothing free. */
export const horariosDoDia = (dia: Partial<DiaAgenda> | null | undefined) =>
  dia?.horarios ? (JSON.parse(dia.horarios) as HorarioAgenda[]) : [];

/** The agendas whose day the search needs. */
export function agendasConsideradas(servicos: ServicoEscolhido[] | null | undefined): string[] {
  const escolhidos = comExtras(servicos);
  return distintos([
    ...escolhidos.map(({ extras }) => extras?.agenda),
    ...escolhidos.map(({ extras }) => extras?.agendaAmbiente),
    ...escolhidos.flatMap(criarPassos).flatMap(({ agendas }) => agendas),
  ]);
}

/** Whether a free slot may be used for a service; one that is bound to a service serves it alone. */
function aceitaServico(horario: HorarioAgenda, servico: string, sozinho: boolean): boolean {
  const { servico: preso, servicos, atende } = horario;
  return (
    (!preso || (sozinho && preso === servico)) &&
    (!servicos || atende === servicos.includes(servico))
  );
}

const comExtras = (servicos: ServicoEscolhido[] | null | undefined) =>
  (servicos ?? []).filter(({ extras }) => extras);
const distintos = (ids: (string | null | undefined)[]) =>
  [...new Set(ids)].filter((id): id is string => !!id);
const minutos = (duracao: string | null | undefined) => (duracao ? minutosDoHorario(duracao) : 0);

// 1. Steps

/** What keeps the same agendas busy without a break. */
interface Passo {
  id: string;
  nome: string;
  servico: ServicoEscolhido;
  duracao: number;
  duracaoCliente: number;
  /** How many agendas it needs at once; none for an interval. */
  ocupa: number;
  /** Those that can do it: the mandatory ones first, then by preference. */
  agendas: string[];
  obrigatorias: string[];
}

function criarPassos(servico: ServicoEscolhido): Passo[] {
  const { duracao, duracaoCliente, agenda, agendaAmbiente, etapas } = servico.extras!;
  const agendas = servico.extras!.agendas ?? [];
  if (etapas) {
    return etapas.map(({ valor, label, extras }) => {
      const daEtapa = extras?.agendas ?? [];
      const obrigatorias = agenda && daEtapa.includes(agenda) ? [agenda] : [];
      return {
        id: valor,
        nome: label,
        servico,
        duracao: minutos(extras?.duracao),
        duracaoCliente: minutos(extras?.duracaoCliente || extras?.duracao),
        ocupa: extras?.ocupa ?? 0,
        agendas: primeiroAs(obrigatorias, daEtapa),
        obrigatorias,
      };
    });
  }
  const obrigatorias = distintos([agendaAmbiente, agenda]);
  const candidatas = distintos([...agendas, ...obrigatorias]);
  // Somebody must also work in the room, even when the client did not choose who.
  const alguem = !agenda && candidatas.length > obrigatorias.length ? 1 : 0;
  return [
    {
      id: servico.valor,
      nome: nomeDoServico(servico),
      servico,
      duracao: minutos(duracao),
      duracaoCliente: minutos(duracaoCliente || duracao),
      ocupa: Math.max(obrigatorias.length + alguem, 1),
      agendas: primeiroAs(obrigatorias, candidatas),
      obrigatorias,
    },
  ];
}

const nomeDoServico = ({ labelCompleto, label }: ServicoEscolhido) => labelCompleto || label;

const primeiroAs = (obrigatorias: string[], agendas: string[]) => [
  ...agendas.filter((id) => obrigatorias.includes(id)),
  ...agendas.filter((id) => !obrigatorias.includes(id)),
];

// 2. Sequences

/** A step with its time and the agendas that do it. */
interface PassoMarcado {
  passo: Passo;
  inicio: number;
  termino: number;
  agendas: string[];
}

/** How long the agenda stays free from each of its times on, the latest time first. */
type TempoLivre = Map<number, number>;

function tempoLivre(
  { fator, horarios, proprios = [] }: AgendaDoDia,
  periodos: PeriodoLivre[],
  aceita: (horario: HorarioAgenda) => boolean,
): TempoLivre {
  const passo = minutosDoHorario(fator);
  const presos = new Map<number, number>();
  const horas = periodos.flatMap(({ inicio, termino }) =>
    quebrarHorarios(inicio, ateMeiaNoite(inicio, termino), fator).map(minutosDoHorario),
  );
  for (const horario of horarios) {
    if (!aceita(horario)) continue;
    const hora = minutosDoSlot(horario.horario);
    horas.push(hora);
    if (horario.servico && horario.disponivel) presos.set(hora, minutos(horario.disponivel));
  }
  horas.sort((a, b) => b - a);

  const livres: TempoLivre = new Map();
  let corrido = 0;
  let seguinte: number | undefined;
  for (const hora of horas) {
    if (hora === seguinte) continue;
    const preso = presos.get(hora);
    if (preso !== undefined) corrido = 0;
    else corrido = hora + passo === seguinte ? corrido + passo : passo;
    livres.set(hora, preso ?? corrido);
    seguinte = hora;
  }
  for (const { inicio, termino } of proprios) {
    livres.set(inicio, Math.max(livres.get(inicio) ?? 0, termino - inicio));
  }
  return livres;
}

/** "HH:mm" exactly, as days list hundreds of them: ten times as fast as taking the text apart. */
const minutosDoSlot = (horario: string) => doisDigitos(horario, 0) * 60 + doisDigitos(horario, 3);
const doisDigitos = (texto: string, posicao: number) =>
  texto.charCodeAt(posicao) * 10 + texto.charCodeAt(posicao + 1) - 11 * 48;

const ateMeiaNoite = (inicio: string, termino: string) =>
  termino === '00:00' && inicio > termino ? '24:00' : termino;

/** The service's work from each time at which its agendas can do all of it. */
function criarSequencias(
  servico: ServicoEscolhido,
  livres: Map<string, TempoLivre>,
): PassoMarcado[][] {
  const passos = criarPassos(servico);
  const horas = new Set<number>();
  for (const livre of livres.values()) {
    for (const hora of livre.keys()) horas.add(hora);
  }
  const sequencias: PassoMarcado[][] = [];
  for (const hora of horas) {
    const sequencia = marcarPassos(passos, hora, livres);
    if (sequencia?.length) sequencias.push(sequencia);
  }
  return sequencias;
}

function marcarPassos(
  passos: Passo[],
  hora: number,
  livres: Map<string, TempoLivre>,
): PassoMarcado[] | null {
  const marcados: PassoMarcado[] = [];
  let inicio = hora;
  for (const passo of passos) {
    const termino = inicio + passo.duracao;
    if (passo.ocupa > 0) {
      const agendas: string[] = [];
      for (const id of passo.agendas) {
        if (agendas.length === passo.ocupa) break;
        if ((livres.get(id)?.get(inicio) ?? -1) >= passo.duracao) agendas.push(id);
      }
      if (agendas.length < passo.ocupa) return null;
      if (!passo.obrigatorias.every((id) => agendas.includes(id))) return null;
      marcados.push({ passo, inicio, termino, agendas });
    }
    inicio = termino;
  }
  return marcados;
}

// 3. Visits

/** Each further service doubles the combinations: a dozen would take seconds. */
const MAXIMO_COMBINADOS = 8;

/** Work of some of the services, put together. */
interface Visita {
  passos: PassoMarcado[];
  /** The time that it fills, without inner borders: start, end, start, end, ... */
  ocupado: number[];
  /** When each agenda begins each step, in order: the earlier ones win. */
  inicios: number[];
  /** When each service begins, by its place in the order chosen. */
  primeiros: (number | undefined)[];
}

/**
 * For each start the best visit: one in the order chosen before any other, then the one that ends first, then the one
 * whose steps begin first.
 */
function melhoresVisitas(sequencias: PassoMarcado[][][]): PassoMarcado[][] {
  // One service has one sequence for each start.
  if (sequencias.length === 1) return sequencias[0];
  if (sequencias.length > MAXIMO_COMBINADOS) return umDepoisDoOutro(sequencias);
  const melhores = melhorDeCadaInicio(juntarServicos(sequencias, true));
  const outras = melhorDeCadaInicio(juntarServicos(semInicios(sequencias, melhores), false));
  return [...new Map([...outras, ...melhores]).values()].map(({ passos }) => passos);
}

/** Without a pause, and in the order chosen. */
function umDepoisDoOutro([primeiros, ...outros]: PassoMarcado[][][]): PassoMarcado[][] {
  const porInicio = outros.map(
    (doServico) => new Map(doServico.map((passos) => [passos[0].inicio, passos])),
  );
  return primeiros.flatMap((passos) => {
    const visita = [...passos];
    for (const doServico of porInicio) {
      const seguintes = doServico.get(visita.at(-1)!.termino);
      if (!seguintes) return [];
      visita.push(...seguintes);
    }
    return [visita];
  });
}

function melhorDeCadaInicio(visitas: Visita[]): Map<number, Visita> {
  const melhores = new Map<number, Visita>();
  for (const visita of visitas) {
    const [inicio] = visita.ocupado;
    const outra = melhores.get(inicio);
    if (!outra || vemAntes(visita, outra)) melhores.set(inicio, visita);
  }
  return melhores;
}

/** Leaves what can belong to a visit with another start: no visit lasts longer than its services one by one. */
function semInicios(
  sequencias: PassoMarcado[][][],
  prontos: Map<number, Visita>,
): PassoMarcado[][][] {
  const faltam = new Set(sequencias.flat().map(([{ inicio }]) => inicio));
  for (const inicio of prontos.keys()) faltam.delete(inicio);
  const duracao = ([passos]: PassoMarcado[][]) =>
    passos ? passos.at(-1)!.termino - passos[0].inicio : 0;
  const maxima = sequencias.reduce((soma, doServico) => soma + duracao(doServico), 0);
  const serve = (passos: PassoMarcado[]) =>
    [...faltam].some(
      (inicio) => inicio <= passos[0].inicio && passos.at(-1)!.termino <= inicio + maxima,
    );
  return sequencias.map((doServico) => doServico.filter(serve));
}

/**
 * Services need not follow each other directly: one may fill the interval of another. So every service is tried as the
 * first with every combination of the others that it touches.
 *
 * What keeps this fast: the combinations of the same remaining services are made once, overlaps are dropped at once,
 * and of all that fill the same time only the best goes on, since any other service fits them all or none.
 */
function juntarServicos(sequencias: PassoMarcado[][][], emOrdem: boolean): Visita[] {
  const prontas = sequencias.map((doServico, i) => doServico.map((passos) => umServico(passos, i)));
  const feitas = new Map<string, Visita[]>();

  function comPrimeiro(primeiro: number, outros: number[]): Visita[] {
    if (!outros.length) return prontas[primeiro];
    const chave = `${primeiro}:${outros}`;
    const conhecidas = feitas.get(chave);
    if (conhecidas) return conhecidas;

    const melhores = new Map<string | number, Visita>();
    for (const outro of outros) {
      const resto = comPrimeiro(
        outro,
        outros.filter((i) => i !== outro),
      );
      for (const visita of prontas[primeiro]) {
        for (const demais of resto) {
          if (!tocam(visita.ocupado, demais.ocupado)) continue;
          if (emOrdem && !naOrdem(visita.ocupado[0], primeiro, demais.primeiros)) continue;
          const ocupado = unirPeriodos(visita.ocupado, demais.ocupado);
          if (!ocupado) continue;
          const primeiros = demais.primeiros.slice();
          primeiros[primeiro] = visita.primeiros[primeiro];
          const inicios = intercalar(visita.inicios, demais.inicios);
          const nova = { ocupado, primeiros, inicios, passos: visita.passos };
          const mesmoTempo = emOrdem ? `${ocupado}|${primeiros}` : chaveDoTempo(ocupado);
          const atual = melhores.get(mesmoTempo);
          if (atual && !vemAntes(nova, atual)) continue;
          // Equally good visits rank by when they were found.
          melhores.delete(mesmoTempo);
          melhores.set(mesmoTempo, { ...nova, passos: [...visita.passos, ...demais.passos] });
        }
      }
    }
    const resultado = [...melhores.values()];
    feitas.set(chave, resultado);
    return resultado;
  }

  const todos = sequencias.map((_, i) => i);
  return todos.flatMap((primeiro) =>
    comPrimeiro(
      primeiro,
      todos.filter((i) => i !== primeiro),
    ),
  );
}

function umServico(passos: PassoMarcado[], servico: number): Visita {
  const ocupado: number[] = [];
  for (const { inicio, termino } of passos) {
    if (ocupado.at(-1) === inicio) ocupado[ocupado.length - 1] = termino;
    else ocupado.push(inicio, termino);
  }
  const primeiros: Visita['primeiros'] = [];
  primeiros[servico] = ocupado[0];
  const inicios = passos.flatMap(({ inicio, agendas }) => agendas.map(() => inicio));
  return { passos, ocupado, inicios, primeiros };
}

function tocam(a: number[], b: number[]): boolean {
  for (let i = 0; i < a.length; i += 2) {
    for (let j = 0; j < b.length; j += 2) {
      if (a[i] === b[j + 1] || a[i + 1] === b[j]) return true;
    }
  }
  return false;
}

/** The time of both, or null when they overlap. */
function unirPeriodos(a: number[], b: number[]): number[] | null {
  const unido: number[] = [];
  for (let i = 0, j = 0; i < a.length || j < b.length;) {
    const deA = j >= b.length || a[i] < b[j] || (a[i] === b[j] && a[i + 1] <= b[j + 1]);
    const inicio = deA ? a[i++] : b[j++];
    const termino = deA ? a[i++] : b[j++];
    const ultimo = unido.length - 1;
    if (inicio < unido[ultimo]) return null;
    if (inicio === unido[ultimo]) unido[ultimo] = termino;
    else unido.push(inicio, termino);
  }
  return unido;
}

/** Nearly all visits have no gap, and a number is made faster than a text. */
const chaveDoTempo = (ocupado: number[]) =>
  ocupado.length === 2 ? ocupado[0] * 10_000 + ocupado[1] : ocupado.join();

/** Whether a service that begins at `inicio` keeps its place in the order chosen. */
function naOrdem(inicio: number, servico: number, primeiros: Visita['primeiros']): boolean {
  for (let i = 0; i < primeiros.length; i++) {
    const outro = primeiros[i];
    if (outro !== undefined && (i < servico ? outro > inicio : outro < inicio)) return false;
  }
  return true;
}

function intercalar(a: number[], b: number[]): number[] {
  const todos: number[] = [];
  for (let i = 0, j = 0; i < a.length || j < b.length;) {
    todos.push(j >= b.length || a[i] <= b[j] ? a[i++] : b[j++]);
  }
  return todos;
}

/** For two visits with the same start. */
function vemAntes(a: Visita, b: Visita): boolean {
  const diferenca = a.ocupado.at(-1)! - b.ocupado.at(-1)!;
  if (diferenca) return diferenca < 0;
  const i = a.inicios.findIndex((inicio, posicao) => inicio !== b.inicios[posicao]);
  return i >= 0 && a.inicios[i] < b.inicios[i];
}

// What is offered

function criarOpcao(passos: PassoMarcado[], duracao: string): OpcaoHorario {
  const marcados = [...passos].sort((a, b) => a.inicio - b.inicio || a.termino - b.termino);
  const etapas = marcados.flatMap(criarEtapas);
  const agendas = distintos(etapas.map(({ agenda }) => agenda));
  const simples = agendas.length === 1 && etapas.every(({ id, servico }) => id === servico);

  const { inicio } = etapas[0];
  const { termino } = etapas.at(-1)!;
  const [{ passo, inicio: comeco }] = marcados;
  const total = marcados.at(-1)!.termino - comeco;
  // A single step ends, for the client, when the client was told.
  const paraCliente =
    etapas.length === 1 || inicio === termino
      ? {
          termino: horarioDosMinutos(comeco + passo.duracaoCliente),
          duracaoCliente: horarioDosMinutos(passo.duracaoCliente),
        }
      : { termino, duracaoCliente: horarioDosMinutos(total) };
  return {
    valor: inicio,
    label: inicio,
    extras: { etapas: simples ? null : etapas, agendas, inicio, ...paraCliente, duracao },
  };
}

function criarEtapas({ passo, inicio, termino, agendas }: PassoMarcado): EtapaAgendamento[] {
  const { id, nome, servico, duracaoCliente } = passo;
  return agendas.map((agenda) => ({
    id,
    nome,
    inicio: horarioDosMinutos(inicio),
    termino: horarioDosMinutos(termino),
    duracao: horarioDosMinutos(duracaoCliente),
    agenda,
    nomeServico: nomeDoServico(servico),
    servico: servico.valor,
    editavel: agenda !== servico.extras?.agendaAmbiente,
  }));
}
