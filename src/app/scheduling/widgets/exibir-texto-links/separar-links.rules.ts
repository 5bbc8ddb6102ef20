/** A piece of a text: plain, or an address. */
export interface Trecho {
  tipo: 'texto' | 'link';
  texto: string;
}

/** Only secure addresses are links; what follows one without a space belongs to it. */
export function separarLinks(texto: string | null | undefined): Trecho[] {
  return (texto ?? '')
    .split(/(https:\/\/\S+)/)
    .map((trecho, i): Trecho => ({ tipo: i % 2 ? 'link' : 'texto', texto: trecho }))
    .filter((trecho) => trecho.texto);
}
