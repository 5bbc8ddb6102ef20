/** Clients without the app, whose files the staff keeps. Names and numbers are made up. */

const MULHERES =
  'Adriana Beatriz Carolina Daniela Eduarda Fernanda Gabriela Isabela Larissa Letícia Mariana Natália Patrícia Renata Simone';
const HOMENS =
  'Alexandre Bernardo Caetano Cristiano Eduardo Fabrício Gustavo Henrique Leandro Luciano Maurício Nelson Rodrigo Tiago Vinícius';
const SOBRENOMES =
  'Almeida Barcellos Cardoso Dornelles Escobar Fagundes Garcia Heinz Kowalski Lopes Menezes Nogueira Oliveira Pacheco Quadros Rossi Schneider Teixeira Vargas Zanatta';

/**
 * The lists are split at single spaces, so a name of two words would count as two names.
 */
const [women, men, surnames] = [MULHERES, HOMENS, SOBRENOMES].map((names) => names.split(' '));

/** Others for each establishment: `shop` is its number. */
export function clientFiles(shop: number, count: number) {
  // Even positions are women, odd ones men. With 15 first names each and 20 surnames, full names
  // repeat only after 60 files.
  return Array.from({ length: count }, (_, i) => {
    const names = i % 2 ? men : women;
    const surname = surnames[(i * 7 + shop * 3) % surnames.length];
    // Grows by 13 per file, so no number repeats within a shop: shop 1 and `i` 2 give 1043, padded
    // to 001043. It becomes the document's id, whose "+" `withoutApp` looks for.
    const telefone = `+5551988${String(shop * 1000 + i * 13 + 17).padStart(6, '0')}`;
    // Days stay within 1 to 28, which exist in every month.
    const two = (number: number) => String(number).padStart(2, '0');
    return {
      usuario: telefone,
      nome: `${names[((i >> 1) + shop * 4) % names.length]} ${surname}`,
      telefone,
      sexo: i % 2 ? 'Masculino' : 'Feminino',
      diaMesAniversario: `${two(((i * 11 + shop) % 28) + 1)}/${two(((i * 5 + shop) % 12) + 1)}`,
      anoNascimento: String(1955 + ((i * 17 + shop) % 48)),
      foto: null,
    };
  });
}
