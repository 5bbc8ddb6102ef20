import type {
  HorarioAtendimentoDia,
  HorarioAtendimentoRestaurante,
} from '../../restaurant/restaurante.model';

export type HorarioDia = HorarioAtendimentoDia['datas'][string];

const DIAS = 10;
const MAXIMO_BUSCADO = 100;
const FECHADO = '00:00';

export const estaFechado = ({ inicio, termino }: Pick<HorarioDia, 'inicio' | 'termino'>): boolean =>
  inicio === FECHADO && termino === FECHADO;

export const fecharDia = (data: string): HorarioDia => ({
  data,
  inicio: FECHADO,
  termino: FECHADO,
});

type Regra = Pick<HorarioAtendimentoRestaurante, 'dias'> &
  Partial<Pick<HorarioAtendimentoRestaurante, 'inicio' | 'termino'>>;

/** The next days on which orders are taken by the weekly hours, each from the first start to the last end. */
export function proximosDias(
  regras: readonly Regra[],
  inicial: string | null,
  hoje: string,
): HorarioDia[] {
  const dias: HorarioDia[] = [];
  for (let n = 0; inicial && dias.length < DIAS && n < MAXIMO_BUSCADO; n++) {
    const dia = new Date(`${inicial}T12:00:00Z`);
    dia.setUTCDate(dia.getUTCDate() + n);
    const data = dia.toISOString().slice(0, 10);
    const doDia = regras.filter((regra) => regra.dias?.includes(dia.getUTCDay()));
    const inicio = emOrdem(doDia.map((regra) => regra.inicio))[0];
    const termino = ultimoTermino(doDia);
    if (data >= hoje && inicio && termino) dias.push({ data, inicio, termino });
  }
  return dias;
}

/** Who closes after midnight closes last. */
function ultimoTermino(regras: readonly Regra[]): string | undefined {
  const noturnas = regras.filter(({ inicio, termino }) => inicio && termino && termino < inicio);
  return emOrdem((noturnas.length ? noturnas : regras).map(({ termino }) => termino)).at(-1);
}

/** An empty text comes before every time; what is missing doesn't count. */
const emOrdem = (horarios: (string | null | undefined)[]): string[] =>
  horarios.filter((horario) => typeof horario === 'string').sort();

/** The single days that are stored; an old document may hold one alone. */
const diasGuardados = (
  guardado: Partial<HorarioAtendimentoDia & HorarioDia> | null | undefined,
): HorarioDia[] => {
  const { datas, data, inicio = '', termino = '' } = guardado ?? {};
  return [...Object.values(datas ?? {}), ...(data ? [{ data, inicio, termino }] : [])];
};

/** The days by the weekly hours, and from today on those that have hours of their own, which hold. */
export function diasListados(
  regulares: readonly HorarioDia[],
  guardado: HorarioAtendimentoDia | null | undefined,
  hoje: string,
): HorarioDia[] {
  const dias = new Map(regulares.map((dia) => [dia.data, dia]));
  for (const dia of diasGuardados(guardado)) if (dia.data >= hoje) dias.set(dia.data, dia);
  return [...dias.values()].sort((a, b) => (a.data < b.data ? -1 : 1));
}

/**
 * What is stored once a day has got other hours; past days leave it.
 *
 * @param novo null when the weekly hours shall hold again
 */
export function trocarDia(
  guardado: HorarioAtendimentoDia | null | undefined,
  data: string,
  novo: HorarioDia | null,
  hoje: string,
): HorarioAtendimentoDia {
  const outros = diasGuardados(guardado).filter((dia) => dia.data !== data && dia.data >= hoje);
  return {
    datas: Object.fromEntries([...outros, ...(novo ? [novo] : [])].map((dia) => [dia.data, dia])),
  };
}
