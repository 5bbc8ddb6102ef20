import { tz, TZDate } from '@date-fns/tz';
import { differenceInDays } from 'date-fns/differenceInDays';
import { differenceInMonths } from 'date-fns/differenceInMonths';
import { differenceInYears } from 'date-fns/differenceInYears';
import { format } from 'date-fns/format';
import { formatDistance } from 'date-fns/formatDistance';
import { isValid } from 'date-fns/isValid';
import { parse } from 'date-fns/parse';
import { subMonths } from 'date-fns/subMonths';
import { subYears } from 'date-fns/subYears';
import type { I18n } from '../time/i18n';
import { minutosAtrasUtc, naZona, regrasDaZona } from '../time/zones';
import { capitalizarPalavras } from './texts';
import { timestampToDate } from './timestamps';

/**
 * A date is a moment. It becomes days and hours, and comes from them, only by the rules of the establishment's zone,
 * whatever the device's zone is.
 */
export type Regiao = Pick<I18n, 'TIMEZONE' | 'LOCALE' | 'obterHorarioAtual'>;

export interface Idade {
  anos: number | null;
  meses: number | null;
  dias: number | null;
}

const ANO_MES = /^\d{4}-\d{2}$/;
const DIA = /^\d+-\d+-\d+$/;
const DIA_HORA = /^(\d+-\d+-\d+T\d+:\d+:\d+)(?:\.(\d{1,3})\d*)?(Z?)$/;

/** Takes dates, timestamps of the database and date texts. Anything else, and what is no valid date, gives null. */
export function anyToDate(valor: unknown, regiao: Regiao): Date | null {
  if (typeof valor === 'string') {
    return textoParaData(valor, regiao);
  }
  return timestampToDate(valor);
}

function textoParaData(texto: string, regiao: Regiao): Date | null {
  if (ANO_MES.test(texto)) {
    return textoParaData(`${texto}-01`, regiao);
  }
  if (DIA.test(texto)) {
    return textoParaData(`${texto}T00:00:00`, regiao);
  }
  const [, diaHora, milissegundos, utc] = DIA_HORA.exec(texto) ?? [];
  if (!diaHora) {
    return null;
  }
  // Long tables hold a moment in every row.
  const momento = utc ? new Date(texto) : null;
  if (isValid(momento) && momento!.toISOString().startsWith(diaHora)) return momento;

  const zona = utc ? 'UTC' : regiao.TIMEZONE;
  const data = lerIso(diaHora, zona) ?? lerNaZona(diaHora, "yyyy-MM-dd'T'HH:mm:ss", zona, regiao);
  return data && new Date(data.getTime() + Number((milissegundos ?? '').padEnd(3, '0')));
}

/** Ten times as fast as by a pattern, which long tables need. Null for what no clock of the zone shows. */
function lerIso(texto: string, zona: string): Date | null {
  const partes = texto.split(/[-T:]/).map(Number);
  const [ano, mes, dia, hora, minuto, segundo] = partes;
  const data = new TZDate(ano, mes - 1, dia, hora, minuto, segundo, regrasDaZona(zona));
  const lidas = [
    data.getFullYear(),
    data.getMonth() + 1,
    data.getDate(),
    data.getHours(),
    data.getMinutes(),
    data.getSeconds(),
  ];
  return lidas.every((parte, i) => parte === partes[i]) ? new Date(data.getTime()) : null;
}

/** Reads a text as wall-clock time of the establishment; what the pattern lacks is taken from now. */
export const parseDate = (
  texto: string | null | undefined,
  padrao: string,
  regiao: Regiao,
): Date | null => (texto ? lerNaZona(texto, padrao, regiao.TIMEZONE, regiao) : null);

function lerNaZona(texto: string, padrao: string, zona: string, regiao: Regiao): Date | null {
  try {
    const data = parse(texto, padrao, regiao.obterHorarioAtual(), {
      in: tz(regrasDaZona(zona)),
      locale: regiao.LOCALE ?? undefined,
    });
    return isValid(data) ? new Date(data.getTime()) : null;
  } catch (erro) {
    console.error('parseDate', texto, padrao, erro);
    return null;
  }
}

/** Lists show the same moments again and again, and each takes its time. */
const formatadas = new Map<string, string>();
const MAXIMO_FORMATADAS = 2_000;

export function formatarData(valor: unknown, padrao: string, regiao: Regiao): string {
  const data = anyToDate(valor, regiao);
  if (!data) {
    return '';
  }
  const { TIMEZONE, LOCALE } = regiao;
  const chave = `${data.getTime()} ${padrao} ${TIMEZONE} ${LOCALE?.code}`;
  let texto = formatadas.get(chave);
  if (texto === undefined) {
    // The short weekday names of the Portuguese locale stand under six letters; under three it has the long ones.
    const padraoLocal = padrao.replace(/E+/g, (letras) =>
      letras.length === 3 ? 'EEEEEE' : letras,
    );
    texto = capitalizarPalavras(
      format(naZona(data, TIMEZONE), padraoLocal, { locale: LOCALE ?? undefined }),
    );
    if (formatadas.size >= MAXIMO_FORMATADAS) formatadas.clear();
    formatadas.set(chave, texto);
  }
  return texto;
}

/** "dd/MM" of a day as records have it. */
export const diaMes = (dia: string): string => `${dia.slice(8)}/${dia.slice(5, 7)}`;

/** "há aprox. 2 horas", "em 3 dias". */
export function formatarDistanciaData(valor: unknown, regiao: Regiao): string {
  const data = anyToDate(valor, regiao);
  if (!data) {
    return '';
  }
  return formatDistance(data, regiao.obterHorarioAtual(), {
    addSuffix: true,
    includeSeconds: true,
    locale: regiao.LOCALE ?? undefined,
  }).replace(/aproximadamente|cerca de/, 'aprox.');
}

/** None before the birth: a mistyped year is no age. */
export function calcularIdade(valor: unknown, regiao: Regiao): Idade {
  const data = anyToDate(valor, regiao);
  if (!data || data > regiao.obterHorarioAtual()) {
    return { anos: null, meses: null, dias: null };
  }
  const nascimento = naZona(data, regiao.TIMEZONE);
  const hoje = naZona(regiao.obterHorarioAtual(), regiao.TIMEZONE);
  const anos = differenceInYears(hoje, nascimento);
  const semAnos = subYears(hoje, anos);
  const meses = differenceInMonths(semAnos, nascimento);
  const dias = differenceInDays(subMonths(semAnos, meses), nascimento);
  return { anos, meses, dias };
}

/** The weekday at the establishment, 0 for Sunday. */
export const getDay = (data: Date | null | undefined, { TIMEZONE }: Regiao): number | null =>
  data ? naZona(data, TIMEZONE).getDay() : null;

/** The seven short weekday names, Sunday first. */
export const diasSemana = ({ LOCALE }: Regiao): string[] =>
  Array.from({ length: 7 }, (_, dia) =>
    format(new Date(2000, 0, 2 + dia), 'EEEEEE', { locale: LOCALE ?? undefined }),
  );

/** A date whose reading on the device's clock is that of the moment at the establishment. For display only. */
export function fixTimezone(data: Date, { TIMEZONE }: Regiao): Date {
  const local = naZona(data, TIMEZONE);
  return new Date(
    local.getFullYear(),
    local.getMonth(),
    local.getDate(),
    local.getHours(),
    local.getMinutes(),
    local.getSeconds(),
    local.getMilliseconds(),
  );
}

/** Hours by which the establishment's clock is behind the device's. */
export function offsetHorario(regiao: Regiao): number {
  const agora = regiao.obterHorarioAtual();
  return (minutosAtrasUtc(agora, regiao.TIMEZONE) - agora.getTimezoneOffset()) / 60;
}
