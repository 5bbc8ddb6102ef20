/*
 * Describes the screens that edit an establishment itself: its main data, its about page,
 * receipts, terms of service and, separately, its app. The main record is deliberately full, with
 * references to things that no longer exist, so that a screen which drops what it does not know is
 * noticed. Two lists are exported because the app's screen needs a platform administrator.
 */
import { id } from '../../backend/demo/demo';
import type { Tela } from './tela';

/** An establishment of the journey's own: other journeys use those of the demo. */
const LOJA = '/admin/e/lojaeditada';
/**
 * imagem('icone') gives the caminho "/estabelecimentos/lojaeditada/icone.png" and the url
 * "/icone.png".
 */
const imagem = (nome: string) => ({
  id: nome,
  doc: '/estabelecimentos/lojaeditada',
  caminho: `/estabelecimentos/lojaeditada/${nome}.png`,
  url: `/${nome}.png`,
});
/**
 * Used by both lists; the second replaces admin and keeps the rest.
 */
const ESTABELECIMENTO = {
  nome: 'Loja editada',
  palavrasChaves: '',
  descricao: 'Uma loja',
  endereco: null,
  localizacao: null,
  fusoHorario: 'America/Manaus',
  icone: imagem('icone'),
  logomarca: imagem('logomarca'),
  papelParede: imagem('papelParede'),
  // One of them is no longer offered.
  categorias: [id('barbearias'), 'extinta'],
  cidades: ['extinta'],
  funcionalidades: ['Agendamentos - Agenda', 'De outra versão'],
  informativos: ['extinto'],
  filiais: null,
  bucketAmazonS3: null,
  admin: { ativo: true, nome: 'loja-editada', outro: 1 },
  agendamentos: { labelBtnAgendeAgora: 'Agende' },
  outro: [1],
};

/**
 * The empty documento of the first entry stands for the establishment's own document; the others
 * lie below it.
 */
export const ESTABELECIMENTOS: Tela[] = [
  {
    caminho: `${LOJA}/editar`,
    documento: '',
    registro: ESTABELECIMENTO,
    campo: 'Nome',
    texto: 'Loja Nova',
    grava: { nome: 'Loja Nova' },
  },
  {
    caminho: `${LOJA}/sobre`,
    documento: 'sobre/principal',
    registro: {
      titulo: 'Sobre',
      conteudo: { 0: { tipo: 'texto', index: 0, html: '<p>Oi</p>', texto: 'Oi' } },
      ativo: false,
    },
    campo: 'Título',
    texto: 'Quem somos',
    grava: { titulo: 'Quem somos' },
  },
  {
    caminho: `${LOJA}/recibos`,
    documento: 'config/reciboPagamentoClientes',
    registro: {
      icone: null,
      dataProximoPagamento: true,
      imprimeDuasVias: true,
      cabecalho: 'Obrigado',
      rodape: null,
    },
    campo: 'Cabeçalho',
    texto: 'Volte sempre',
    grava: { cabecalho: 'Volte sempre' },
  },
  {
    caminho: `${LOJA}/termos-servicos`,
    documento: 'config/termosServicos',
    registro: {
      tipo: 'Link',
      link: 'https://a.example/termos',
      texto: { tipo: 'texto', html: '<p>Antigo</p>', texto: null },
    },
    campo: 'Link',
    texto: 'https://b.example/termos',
    grava: { link: 'https://b.example/termos' },
  },
];

/**
 * Shared by the stored record and the expected result, so that the two differ in nothing but
 * dominio.
 */
const APP = {
  ativo: false,
  descricao: null,
  nome: 'loja-da-plataforma',
  dominio: '',
  coresDesign: '',
  metatags: '',
  manifest: '',
  googleplay: '',
  appstore: '',
};

/**
 * The expected admin is written out whole, because the check replaces nested objects instead of
 * merging them. As the first and only entry, its plataforma flag decides which right is given and
 * withdrawn.
 */
export const APLICATIVO: Tela[] = [
  {
    caminho: '/admin/e/lojadaplataforma/aplicativo',
    documento: '',
    registro: { ...ESTABELECIMENTO, admin: APP },
    campo: 'Domínio',
    texto: 'loja.example',
    grava: { admin: { ...APP, dominio: 'loja.example' } },
    plataforma: true,
  },
];
