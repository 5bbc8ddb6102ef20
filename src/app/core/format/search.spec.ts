/*
 * Checks the search over a small list of customers: by whole words, with slips in the spelling,
 * and as a stream while somebody types. All cases share the same list, so the index made for it in
 * one case can serve the next.
 */
import { buscarEnquantoDigita, buscarRegistros } from './search';
import { buscarPalavras } from './word-index';

describe('search', () => {
  const clientes = [
    { nome: 'Ana Maria Souza', extras: { telefone: '(11) 98765-4321' } },
    { nome: 'João da Conceição', extras: { telefone: '(92) 91234-5678' } },
    { nome: 'Mariana Alves', extras: null },
    { nome: 'Guilherme Assunção', extras: { telefone: null } },
  ];
  // The dotted key reads a nested field; a record whose extras are null counts as having no phone.
  const chaves = ['nome', 'extras.telefone'];
  const nomes = (lista: { nome: string }[]) => lista.map(({ nome }) => nome);

  it.each([
    ['conceicao joao', ['João da Conceição']],
    // Names that begin with the term come first.
    ['MARI', ['Mariana Alves', 'Ana Maria Souza']],
    ['98765-43', ['Ana Maria Souza']],
    ['11987654321', ['Ana Maria Souza']],
    ['maria xyz', []],
  ])('finds the words of "%s"', (termo, esperados) => {
    expect(nomes(buscarPalavras(termo, clientes, chaves))).toEqual(esperados);
  });

  it('forgives a slip, keeps to the limit, and gives the whole list without a term', () => {
    expect(nomes(buscarRegistros('guilerme asuncao', clientes, chaves))[0]).toBe(
      'Guilherme Assunção',
    );
    // Two exact matches are enough at a limit of 2, so the search for similar names is not needed.
    expect(buscarRegistros('a', clientes, chaves, 2)).toHaveLength(2);
    for (const termo of ['', ' ', null]) {
      expect(buscarRegistros(termo, clientes, chaves)).toBe(clientes);
    }
  });

  // Fake timers hold back the search that follows the pause, so the answers before and after it
  // can be told apart.
  it('answers a key press with the words, and after a pause with what resembles them', () => {
    vi.useFakeTimers();
    const respostas = (termo: string) => {
      const todas: string[][] = [];
      buscarEnquantoDigita(termo, clientes, chaves).subscribe((r) => todas.push(nomes(r)));
      return todas;
    };
    const exata = respostas('guilherme');
    const parecida = respostas('guilerme');
    // Without an exact match nothing is sent at first; the empty list may come only after the
    // slower search.
    const nenhuma = respostas('xyz');
    expect([exata, parecida, nenhuma]).toEqual([[['Guilherme Assunção']], [], []]);
    vi.advanceTimersByTime(1000);
    expect(exata[1][0]).toBe('Guilherme Assunção');
    expect(parecida[0][0]).toBe('Guilherme Assunção');
    expect(nenhuma).toEqual([[]]);
    vi.useRealTimers();
  });

  it('follows the record that changed in a new list', () => {
    buscarPalavras('ana', clientes, chaves);
    // The records are all new objects, but only the first has other field values; the rest can
    // take over their indexed words.
    const novos = clientes.map((cliente, i) => ({ ...cliente, nome: i ? cliente.nome : 'Bia' }));
    expect(nomes(buscarPalavras('souza', novos, chaves))).toEqual([]);
    expect(nomes(buscarPalavras('bia', novos, chaves))).toEqual(['Bia']);
    // The old list keeps its own index, so it still finds the name that the new one lost.
    expect(nomes(buscarPalavras('souza', clientes, chaves))).toEqual(['Ana Maria Souza']);
  });
});
