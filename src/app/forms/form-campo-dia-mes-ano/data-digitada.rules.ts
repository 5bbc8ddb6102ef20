import type { DiaMesAno } from '../../core/utils/dia-mes-ano';

export type Textos = Record<'dia' | 'mes' | 'ano', string>;

const LARGURAS = { dia: 2, mes: 2, ano: 4 } as const;
/** Without a year 29 February is a day. */
const ANO_BISSEXTO = 2000;

/** Digits shift in from the right, as on a calculator: "5" is "05", "123" is "23"; zeros alone are nothing. */
export function normalizarParte(parte: keyof Textos, texto?: string | null): string {
  const largura = LARGURAS[parte];
  const digitos = (texto ?? '').replace(/\D/g, '').padStart(largura, '0').slice(-largura);
  return Number(digitos) ? digitos : '';
}

export const normalizarTextos = ({ dia, mes, ano }: DiaMesAno): Textos => ({
  dia: normalizarParte('dia', dia),
  mes: normalizarParte('mes', mes),
  ano: normalizarParte('ano', ano),
});

/** A whole date, "04/05/1990", pasted into one of the fields. */
export function separarData(texto: string): Textos | null {
  const [, dia, mes, ano] = /^\s*(\d{1,2})\D(\d{1,2})\D(\d{4})\s*$/.exec(texto) ?? [];
  return ano ? { dia, mes, ano } : null;
}

/** "26" is 2026, "85" is 1985: nobody is born ahead of today. */
function anoInteiro(ano: string): string {
  if (!ano || Number(ano) >= 100) return ano;
  const hoje = new Date().getFullYear();
  const seculo = hoje - (hoje % 100);
  return String(seculo + Number(ano) - (seculo + Number(ano) > hoje ? 100 : 0));
}

export const noFuturo = ({ dia, mes, ano }: Textos): boolean =>
  !!ano && new Date(Number(ano), Number(mes) - 1, Number(dia)) > new Date();

/** The date that was typed, a day or month beyond the last one brought back to it. Null when there is no such date. */
export function lerData(textos: Textos): Required<DiaMesAno> | null {
  const { dia, mes, ano: digitado } = normalizarTextos(textos);
  if (!dia || !mes || (textos.ano && !digitado)) return null;
  const ano = anoInteiro(digitado);
  const mesValido = Math.min(Number(mes), 12);
  const diaValido = Math.min(Number(dia), ultimoDia(Number(ano) || ANO_BISSEXTO, mesValido));
  return {
    dia: normalizarParte('dia', String(diaValido)),
    mes: normalizarParte('mes', String(mesValido)),
    ano: ano || null,
  };
}

function ultimoDia(ano: number, mes: number): number {
  const data = new Date(0);
  data.setUTCFullYear(ano, mes, 0);
  return data.getUTCDate();
}
