/** A birthday as three typed texts; the year may be unknown. */
export interface DiaMesAno {
  dia?: string | null;
  mes?: string | null;
  ano?: string | null;
}

/** The same birthday as records store it, so that birthdays can be found by "dd/MM". */
export interface Aniversario {
  diaMesAniversario?: string | null;
  anoNascimento?: string | null;
}

export function separarDiaMesAno(data: DiaMesAno | null | undefined): Required<Aniversario> {
  return {
    diaMesAniversario: data?.dia && data.mes ? `${data.dia}/${data.mes}` : null,
    anoNascimento: data?.ano || null,
  };
}

export function juntarDiaMesAno(
  registro: Aniversario | null | undefined,
): Required<DiaMesAno> | null {
  const [dia, mes] = registro?.diaMesAniversario?.split('/') ?? [];
  return dia && mes ? { dia, mes, ano: registro?.anoNascimento || null } : null;
}
