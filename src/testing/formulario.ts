/** A form takes no submit in its first moments. */
export const formularioPronto = () => new Promise((pronto) => setTimeout(pronto, 350));
