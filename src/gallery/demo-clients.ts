const NOMES = ['Ana', 'Bia', 'João', 'Márcio', 'Zélia', 'Caetano', 'Iara', 'Otávio'];
const SOBRENOMES = ['Lima', 'Souza', 'Conceição', 'Araújo', 'Pereira dos Santos e Silva'];

/** As many different clients as a list needs. */
export const nomeCliente = (i: number): string => `${NOMES[i % 8]} ${SOBRENOMES[i % 5]} ${i}`;
