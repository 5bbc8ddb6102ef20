const VAGAS: Readonly<Record<string, RegExp>> = { '9': /\d/, A: /[a-z]/i, S: /[a-z\d]/i };

/**
 * Fills a pattern in which "9" stands for a digit, "A" for a letter and "S" for either: "12345678901" under
 * "999.999.999/99" gives "123.456.789/01". It ends with the last character that found its place.
 */
export function aplicarPadrao(texto: string, padrao: string): string {
  const caracteres = texto.replace(/\W/g, '');
  let saida = '';
  let separador = '';
  let lidos = 0;
  for (const simbolo of padrao) {
    const vaga = VAGAS[simbolo];
    if (!vaga) {
      separador += simbolo;
    } else if (lidos < caracteres.length && vaga.test(caracteres[lidos])) {
      saida += separador + caracteres[lidos++];
      separador = '';
    } else {
      return saida;
    }
  }
  return saida + separador;
}
