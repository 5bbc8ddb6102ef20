/*
 * Builds the documents of a demo website as a list of writes: general settings, one page per
 * trade, testimonials and contacts. Nothing is written here except pictures, which go through the
 * given function as they are drawn; the caller gets the rest to commit. Pages and testimonials
 * wait for their pictures, because the reference becomes part of the document, while settings and
 * contacts need none. Constant tables hold the texts, and a picture is handed the path of the
 * document that will show it.
 */
import type { ConteudoSite, ItemConteudoSite } from '../../src/app/platform/site.model';
import type { Data, Write } from '../types';
import { portrait, wallpaper, type Colours, type Emblem } from './pictures';

/**
 * What the caller provides. The code asks for the id of one key twice, for the path and for the
 * field inside, so the same key has to give the same id.
 */
interface Making {
  id: (key: string) => string;
  /** Stores a drawing as a picture of the document and gives the reference to it. */
  picture: (key: string, doc: string, content: string) => Promise<Data>;
}

const item = (icone: string, titulo: string, descricao: string): ItemConteudoSite => ({
  icone,
  titulo,
  descricao,
});

/**
 * Used by the general settings and again by both trade pages, so a change here shows in three
 * documents.
 */
const FUNCIONALIDADES = [
  item('agendamento', 'Agenda Online', 'Clientes marcam sozinhos, a qualquer hora.'),
  item('notificacoes', 'Lembretes', 'Menos faltas, sem ligar para ninguém.'),
  item('caixa', 'Caixa', 'O que entrou, o que saiu e o que falta receber.'),
];

const GERAL: ConteudoSite = {
  whatsapp: '+5551999000199',
  email: 'contato@tarvo.example',
  cidade: 'Porto Alegre',
  links: {
    facebook: 'https://facebook.example/tarvo',
    instagram: 'https://instagram.example/tarvo',
    web: 'https://tarvo.example',
    googleplay: 'https://play.example/tarvo',
    appstore: 'https://apps.example/tarvo',
  },
  vantagens: [
    item('aplicativo', 'Um Só Aplicativo', 'Agenda, pedidos, conversas e pagamentos juntos.'),
    item('estrela', 'Simples de Usar', 'A equipe aprende no primeiro dia.'),
  ],
  areas: {
    funcionalidades: {
      titulo: 'Tudo o Que o Seu Dia Precisa',
      descricao: 'Da primeira mensagem ao pagamento.',
      itens: FUNCIONALIDADES,
    },
    categorias: { titulo: 'Para o Seu Negócio', descricao: 'Escolha o que você faz.' },
    parceiros: { titulo: 'Quem Já Usa', descricao: 'Estabelecimentos de toda a serra.' },
    maisVantagens: {
      titulo: 'E Ainda Mais',
      descricao: 'Sem contrato de fidelidade.',
      itens: [item('whatsapp', 'Suporte de Gente', 'Respondemos no mesmo dia.')],
    },
  },
};

/**
 * The position in this list becomes the page's order: barbearias gets 0, clinicas 1. Both colours
 * go into the wallpaper, but only the primary one is stored with the page.
 */
const PAGINAS: { id: string; nome: string; emblema: Emblem; cores: Colours }[] = [
  {
    id: 'barbearias',
    nome: 'Barbearias',
    emblema: 'barbearia',
    cores: { primary: '#1f4b6e', secondary: '#c0892f' },
  },
  {
    id: 'clinicas',
    nome: 'Clínicas',
    emblema: 'clinica',
    cores: { primary: '#0f766e', secondary: '#5eb5a6' },
  },
];

/**
 * As constant tuples, the four parts keep their own types when taken apart; a plain array would
 * make each of them text or number.
 */
const DEPOIMENTOS = [
  ['Rita Farias', 'Salão da Rita', 'As faltas caíram pela metade no primeiro mês.', 5],
  ['Otávio Prado', 'Barbearia do Otávio', 'Fecho o caixa em cinco minutos.', 4],
] as const;

/** What the platform's public site shows, and who wrote to it. */
export async function demoSite({ id, picture }: Making): Promise<Write[]> {
  const paginas = PAGINAS.map(async ({ id: pagina, nome, emblema, cores }, ordem) => {
    const set = `/site/tarvo/categorias/${pagina}`;
    // One wallpaper per page, drawn once and then referenced by the page itself and three of its
    // areas.
    const imagem = await picture(`site ${pagina}`, set, wallpaper(emblema, cores));
    const area = (titulo: string, descricao: string) => ({ imagem, titulo, descricao });
    const value = {
      id: pagina,
      nome,
      imagem,
      cor: cores.primary,
      ordem,
      areas: {
        cabecalho: { imagem, titulo: `Feito para ${nome}` },
        app: area('No Bolso do Cliente', 'Ele marca, paga e conversa pelo aplicativo.'),
        parceiro: area('Na Mão da Equipe', 'A agenda do dia, em qualquer aparelho.'),
        funcionalidades: {
          titulo: 'O Que Vem Junto',
          descricao: 'Sem pagar à parte.',
          itens: FUNCIONALIDADES,
        },
      },
    };
    return { set, value };
  });
  // The index varies the portraits: the first testimonial passes 3 and true, the second 4 and
  // false.
  const depoimentos = DEPOIMENTOS.map(async ([nome, empresa, mensagem, estrelas], number) => {
    const set = `/site/tarvo/depoimentos/${id(`depoimento ${nome}`)}`;
    const foto = await picture(`depoimento ${nome}`, set, portrait(number + 3, number === 0));
    const value = { id: id(`depoimento ${nome}`), nome, empresa, mensagem, estrelas, foto };
    return { set, value: { ...value, dataCadastro: new Date() } };
  });
  const contatos = ['Estúdio Aurora', 'Padaria Trigo Bom'].map((nome) => ({
    set: `/site/tarvo/contatos/${id(`contato ${nome}`)}`,
    value: { id: id(`contato ${nome}`), nome },
  }));
  // The pictures were all begun above and are awaited together, and the results keep their order
  // whichever ends first: settings, two pages, two testimonials, two contacts, seven writes in
  // all. If one picture fails, the whole call fails.
  return [
    { set: '/site/tarvo/configuracoes/geral', value: { ...GERAL } },
    ...(await Promise.all([...paginas, ...depoimentos])),
    ...contatos,
  ];
}
