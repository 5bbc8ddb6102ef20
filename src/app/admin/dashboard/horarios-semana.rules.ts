interface HorarioSemanal {
  agendas?: string[] | null;
  /** Weekdays, 0 for Sunday. */
  dias?: number[] | null;
  inicio?: string | null;
  termino?: string | null;
}

/** Opening hours in the order of their agendas, days and times, with what is shown of them. */
export function descreverHorarios<T extends HorarioSemanal>(
  horarios: T[],
  nomes: string[],
): (T & { nomeDias: string; horas: string })[] {
  const chave = ({ agendas, dias, inicio, termino }: HorarioSemanal) =>
    `${agendas?.join(',') ?? ''}${dias?.join('') ?? ''}${inicio ?? ''}${termino ?? ''}`;
  return horarios
    .map((horario) => ({
      ...horario,
      nomeDias: (horario.dias ?? []).map((dia) => nomes[dia]).join(','),
      horas: descreverHoras(horario),
    }))
    .sort((a, b) => (chave(a) < chave(b) ? -1 : Number(chave(a) > chave(b))));
}

/** Either time may be left open. */
function descreverHoras({ inicio, termino }: HorarioSemanal): string {
  if (inicio && termino) return `(${inicio} às ${termino})`;
  if (inicio) return `(a partir das ${inicio})`;
  return termino ? `(até ${termino})` : '';
}

/** The names of those that open on no day of the week: customers find no time with them. */
export function agendasSemHorario(
  agendas: readonly { id: string; nome: string }[],
  horarios: readonly HorarioSemanal[],
): string {
  const abertas = horarios.flatMap(({ agendas: ids, dias, inicio, termino }) =>
    dias?.length && (inicio || termino) ? (ids ?? []) : [],
  );
  return agendas
    .filter(({ id }) => !abertas.includes(id))
    .map(({ nome }) => nome)
    .join(', ');
}
