/** The result of a promise, or the stand-by value when it fails or takes longer than the limit in milliseconds. */
export async function comLimite<T, R>(
  promessa: Promise<T>,
  limite: number,
  reserva: R,
): Promise<T | R> {
  let relogio: ReturnType<typeof setTimeout> | undefined;
  const fim = new Promise<R>((resolve) => (relogio = setTimeout(resolve, limite, reserva)));
  try {
    return await Promise.race([promessa, fim]);
  } catch {
    return reserva;
  } finally {
    clearTimeout(relogio);
  }
}
