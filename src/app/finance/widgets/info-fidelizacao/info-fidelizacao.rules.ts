import { formatarValor } from '../../../core/format/numbers';

/** Points, or with cashback reais, that something earns or has cost. */
export interface ValorFidelizacao {
  pontos?: number | null;
}

export interface VisaoFidelizacao {
  label: string;
  /** Empty without an amount. */
  pontos: string;
  classe: 'warning' | 'danger' | null;
}

export function verFidelizacao(
  info: ValorFidelizacao | null | undefined,
  cashback: boolean,
): VisaoFidelizacao {
  const valor = info?.pontos ?? null;
  const texto = formatarValor(valor, cashback ? 'valor' : 'inteiro');
  return {
    label: cashback ? 'Cashback' : 'Pontos / Fidelização',
    pontos: texto && (cashback ? `R$ ${texto}` : `${texto} pontos`),
    classe: !valor ? null : valor > 0 ? 'warning' : 'danger',
  };
}
