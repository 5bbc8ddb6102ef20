/** A piece of a text, or an address in it. */
export type Trecho = { tipo: 'texto'; texto: string } | { tipo: 'link'; url: string };

/** Only secure addresses are links; what follows one without a space belongs to it. */
export function formatarMensagens(texto: string | null | undefined): Trecho[] {
  return (texto ?? '')
    .split(/(https:\/\/\S+)/)
    .map((trecho, i): Trecho =>
      i % 2 ? { tipo: 'link', url: trecho } : { tipo: 'texto', texto: trecho },
    )
    .filter((trecho) => trecho.tipo === 'link' || trecho.texto);
}
