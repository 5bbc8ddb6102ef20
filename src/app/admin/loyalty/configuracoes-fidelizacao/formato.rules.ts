import { FormatoFidelizacao } from '../../../core/enums/fidelizacao';

/** Where numbers of their own say what clients earn. */
export type NumerosProprios = Record<'servicos' | 'itens', number>;

const contar = (quantos: number, um: string, varios: string) =>
  quantos ? [`${quantos} ${quantos === 1 ? um : varios}`] : [];

/** No number is converted when points become cashback or the other way round, which is worth money to the clients. */
export function perguntaFormato(
  formato: FormatoFidelizacao,
  { servicos, itens }: NumerosProprios,
): string {
  const cashback = formato === FormatoFidelizacao.Cashback;
  const proprios = [
    ...contar(servicos, 'serviço', 'serviços'),
    ...contar(itens, 'item do cardápio', 'itens do cardápio'),
  ].join(' e ');
  const tem = servicos + itens === 1 ? 'tem' : 'têm';
  return [
    cashback
      ? 'Os saldos dos clientes não são convertidos: cada ponto passa a valer R$ 1,00 de cashback.'
      : 'Os saldos dos clientes não são convertidos: cada R$ 1,00 de cashback passa a ser 1 ponto.',
    proprios &&
      `${proprios} ${tem} pontuação própria, que será lida em ${cashback ? 'reais' : 'pontos'}.`,
    `Deseja mudar o formato para "${formato}"?`,
  ]
    .filter(Boolean)
    .join('\n\n');
}
