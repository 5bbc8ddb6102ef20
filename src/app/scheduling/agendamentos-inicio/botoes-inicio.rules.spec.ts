/*
 * Checks which buttons botoesInicio offers to customers, to staff and to a user not yet
 * identified. Each case changes a few fields of one basic customer and names the expected texts.
 */
import { botoesInicio, type VisaoBotoes } from './botoes-inicio.rules';

/**
 * A customer who may book, at a place without restaurant, pets or about page. The spread is
 * shallow, so a case that gives e or restaurante replaces it whole.
 */
const CLIENTE: VisaoBotoes = {
  e: {},
  btnAdministrativo: false,
  mostrarBotaoAgendeAgora: true,
  restaurante: null,
  meusPets: false,
  sobre: null,
};
const SOBRE = { titulo: 'Sobre nós' };

it.each<[string, Partial<VisaoBotoes>, string]>([
  ['a customer', {}, 'Agende Agora; Meus Horários'],
  ['a customer who may not book', { mostrarBotaoAgendeAgora: false }, 'Meus Horários'],
  [
    'a customer, in the words of the establishment',
    { e: { agendamentos: { labelBtnAgendeAgora: 'Marcar', labelBtnMeusHorarios: 'Aulas' } } },
    'Marcar; Aulas',
  ],
  [
    'a customer where there is everything',
    {
      restaurante: { config: { labelBotaoCardapioTelaInicial: 'Delivery' } },
      meusPets: true,
      sobre: SOBRE,
    },
    'Agende Agora; Delivery; Meus Horários; Meus Pets; Sobre nós',
  ],
  [
    'a customer of a restaurant without a word for its menu',
    { restaurante: { config: null }, sobre: { ...SOBRE, ativo: false } },
    'Agende Agora; Meus Horários',
  ],
  ['the staff', { btnAdministrativo: true, meusPets: true, sobre: SOBRE }, 'Agenda; Sobre nós'],
  ['somebody who is not known yet', { btnAdministrativo: null, sobre: SOBRE }, ''],
])('offers to %s', (_quem, visao, textos) => {
  // Joining the texts checks their order as well as their presence; no buttons at all give an
  // empty string.
  const botoes = botoesInicio({ ...CLIENTE, ...visao });
  expect(botoes.map(({ texto }) => texto).join('; ')).toBe(textos);
});
