/*
 * Lists three finance screens of the demo's barbershop for the common edit check: an entry
 * category, a payment method and a single entry.
 */
import { id } from '../../backend/demo/demo';
import type { Tela } from './tela';

const BARBEARIA = id('barbearia');
const ADMIN = `/admin/e/${BARBEARIA}`;

/**
 * The payment method is stored without a nome, so the typed one is an added field and not a
 * changed one. The entry refers to a category and a payment method that do not exist, and both
 * must survive the save. With semSalvar the check expects its save button to vanish once the right
 * is withdrawn, instead of a refusal after a click.
 */
export const FINANCEIRO: Tela[] = [
  {
    caminho: `${ADMIN}/l/categorias/teste`,
    documento: 'categoriasLancamentos/teste',
    registro: { nome: 'Luz', tipo: 'Saída', valor: 120.5, ativa: true, outro: [1] },
    campo: 'Nome',
    texto: 'Água',
    grava: { nome: 'Água' },
  },
  {
    caminho: `${ADMIN}/l/formasPagamento/teste`,
    documento: 'formasPagamento/teste',
    registro: {
      formaPadrao: 'Pix',
      informacoes: [{ valor: 'Chave', label: 'a@b.c' }],
      publica: false,
      ativa: true,
    },
    campo: 'Nome',
    texto: 'Pix Loja',
    grava: { nome: 'Pix Loja' },
  },
  {
    caminho: `/e/${BARBEARIA}/financeiro/lancamentos/teste`,
    documento: 'lancamentos/teste',
    registro: {
      tipo: 'Saída',
      // Neither of them is offered any more.
      categorias: ['extinta'],
      pgto: { formaPagamento: 'extinta' },
      descricao: 'Luz',
      valor: 120.5,
      dataLancamento: '2026-11-10T12:00:00.000Z',
      situacaoPagamento: 'Pago',
      dataSituacaoPagamento: '2026-11-10T12:00:00.000Z',
      itemExtra: false,
      quitado: true,
    },
    campo: 'Descrição do Lançamento',
    texto: 'Água',
    grava: { descricao: 'Água' },
    semSalvar: true,
  },
];
