/*
 * Lists the edit screens of clients and pets in the demo's pet shop, for the common edit check.
 * Records that belong to an author name the person who signs in with TELEFONE, so the two have to
 * agree. All the paths are built on the constants below and end in records called "teste", which
 * the check stores before it opens each screen.
 */
import { id } from '../../backend/demo/demo';
import type { Tela } from './tela';

/**
 * Exported because the check signs in with it. A different number there would make AUTOR someone
 * else, and the assessment and the pet's control record would no longer belong to the person
 * editing them.
 */
export const TELEFONE = '51988000006';
const PETSHOP = `/e/${id('petshop')}`;
const CLIENTE = `${PETSHOP}/clientes/teste`;
const PET = `${PETSHOP}/pets/teste`;

/** Authors keep their records open to change, whatever else they may do. */
const AUTOR = `pessoa${TELEFONE}`;

/**
 * The first two screens edit the same client document, each starting from its own record, so the
 * second must not find the apelido typed in the first. Fields like outro, or images kept under
 * numbered keys, are there to be preserved. The card number is text: "00 44" has to keep its zeros
 * and its space.
 */
export const CLIENTES: Tela[] = [
  {
    caminho: `${CLIENTE}/editar`,
    documento: 'clientes/teste',
    registro: {
      usuario: 'teste',
      nome: 'Ana',
      telefone: '+5551977770001',
      diaMesAniversario: '29/02',
      anoNascimento: '1992',
      cpf: '529.982.247/25',
      sexo: 'Feminino',
      bloqueio: { ativo: true, mensagem: 'Fale conosco!' },
      observacoes: 'Prefere de manhã.',
    },
    campo: 'Apelido',
    texto: 'Aninha',
    grava: { apelido: 'Aninha' },
  },
  {
    caminho: `${CLIENTE}/observacoes`,
    documento: 'clientes/teste',
    registro: { usuario: 'teste', nome: 'Ana', observacoes: 'Prefere de manhã.' },
    campo: 'Observações',
    texto: 'Prefere à tarde.',
    grava: { observacoes: 'Prefere à tarde.' },
  },
  {
    caminho: `${CLIENTE}/convenios/teste`,
    documento: 'clientes/teste/convenios/teste',
    registro: { nome: 'Vida', numeroSessoesLiberadas: 10, data: '2020-01-31', outro: 1 },
    campo: 'Número da Carteira',
    texto: '00 44',
    grava: { numeroCarteira: '00 44' },
  },
  {
    caminho: `${CLIENTE}/avaliacoes/teste`,
    documento: 'clientes/teste/avaliacoes/teste',
    registro: {
      profissional: AUTOR,
      dataAvaliacao: '2026-01-31T12:00:30.000Z',
      diagnostico: 'Escoliose',
      imagens: { 0: { id: 'x', url: '/assets/pets.svg' } },
    },
    campo: 'Queixa Principal',
    texto: 'Dor',
    grava: { queixaPrincipal: 'Dor' },
  },
  {
    caminho: `${PET}/editar`,
    documento: 'pets/teste',
    registro: {
      nome: 'Rex',
      responsaveis: ['teste'],
      nomeResponsaveis: 'Ana',
      dataNascimento: '2020-02-29',
      castrado: false,
      foto: null,
    },
    campo: 'Raça',
    texto: 'Poodle',
    grava: { raca: 'Poodle' },
  },
  {
    caminho: `${PET}/controle-animal/teste`,
    documento: 'pets/teste/controleAnimal/teste',
    registro: {
      usuario: AUTOR,
      data: '2026-01-31T12:00:30.000Z',
      categoria: 'Vacina',
      nome: 'V10',
    },
    campo: 'Descrição',
    texto: 'Reforço',
    grava: { descricao: 'Reforço' },
  },
];
