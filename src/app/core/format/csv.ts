/** What the grid gives for each cell of an export, as far as it is read here. */
export interface CelulaCsv {
  value: unknown;
  node?: { data?: unknown } | null;
  column: {
    getColDef(): {
      // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each grid has a row type of its own
      valueFormatter?: string | ((parametros: any) => string);
    };
  };
}

/** The cell as a spreadsheet takes it: numbers with the column's decimals and no separators, texts as data. */
export function formatarRetornoCsv(celula: CelulaCsv): unknown {
  const { value, node, column } = celula;
  const formatador = column.getColDef().valueFormatter;
  if (typeof formatador !== 'function') {
    return textoComoDado(value);
  }
  const texto = formatador({ ...celula, value, data: node?.data });
  return typeof value === 'number' ? texto.replace(/[^-\d,]/g, '') : textoComoDado(texto);
}

/** A spreadsheet would run a text that begins like a formula. */
const textoComoDado = (valor: unknown): unknown =>
  typeof valor === 'string' && /^[=+\-@]/.test(valor) ? `'${valor}` : valor;
