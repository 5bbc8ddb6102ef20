/*
 * Checks the option builder and the lists made with it, mostly on the real enumerations rather
 * than on samples. One small enumeration pins down order and fallback labels; the other cases look
 * up single options, count distinct values or compare a whole list. A change to a stored value, a
 * label or a filter in those enumerations can therefore fail here.
 */
import { OpcoesSituacoesAgendamento } from './agendamento';
import { OpcoesFuncionalidades } from './estabelecimento';
import { OpcoesMetodoPagamento, OpcoesStatusTransacao } from './fatura-plataforma';
import { OpcoesPaisesTelefone } from './geral';
import { OpcoesIcones } from './icones-site';
import { opcoesEnum } from './opcoes-enum';
import { SituacoesCores, SituacoesPedido } from './pedido';
import { OpcoesPermissoes } from './opcoes-permissoes';
import { PermissoesProfissional } from './profissional';
import { OpcoesModeloImpressora, OpcoesTiposImpressao } from './restaurante';

// An object keyed by the values would list 1 before 12, since integer keys are sorted; the
// expected order shows that the members' order wins. 1 has no label and becomes the text '1'.
it('opcoesEnum keeps the order of the members, also of numbers, and labels by value without a table entry', () => {
  expect(opcoesEnum({ Z: 12, A: 1 }, { labels: { 12: 'Doze' } })).toEqual([
    { valor: 12, label: 'Doze' },
    { valor: 1, label: '1' },
  ]);
});

// A set drops duplicates: if two of the 36 permissions shared a value, its size would be 35.
// Adding a member means raising the number here.
it('offers every flag and permission once', () => {
  expect(new Set(OpcoesFuncionalidades.map(({ valor }) => valor)).size).toBe(32);
  expect(new Set(OpcoesPermissoes.map(({ valor }) => valor)).size).toBe(36);
});

it.each([
  [
    OpcoesPermissoes,
    PermissoesProfissional.agendaPodeAgendarHorariosOutrasAgendas,
    { label: 'Agenda - Pode agendar horários (outras agendas)' },
  ],
  [
    OpcoesPermissoes,
    PermissoesProfissional.agendaPodeAtualizarSituacaoHorariosOutrasAgendas,
    { label: expect.stringMatching(/recuperado\.\.\.\)$/) },
  ],
  [OpcoesModeloImpressora, 'star', { label: 'OUTRAS' }],
  [OpcoesStatusTransacao, 12, { label: 'Transação Cancelada' }],
  [OpcoesMetodoPagamento, 4, { label: 'Recorrência (Cartão de Crédito)' }],
  [OpcoesIcones, 'pin', { label: 'pin', avatar: 'assets/icones/pin.svg' }],
  [
    OpcoesPaisesTelefone,
    '+39',
    {
      label: '+39',
      avatar: 'assets/bandeiras/italia.svg',
      extras: { mascara: '999 999 9999', placeholder: '000 000 0000' },
    },
  ],
  [
    OpcoesSituacoesAgendamento,
    'Cancelado',
    { extras: { cor: 'warning', icone: 'assets/cancelado.svg' } },
  ],
])('%#: the option of %s', (opcoes, valor, esperado) => {
  // Only the properties named in the row are compared, so an option may carry more. A value that
  // is missing from the list gives undefined and fails.
  expect(opcoes.find((opcao) => opcao.valor === valor)).toMatchObject(esperado);
});

it('paints a cancelled order in its own colour, and an unknown situation in none', () => {
  expect(SituacoesCores[SituacoesPedido.Cancelado]).toBe('danger');
  expect(SituacoesCores['Em preparo']).toBeUndefined();
});

// Compares the whole list, so the order of the choices counts too.
it('never offers the voucher as the default print', () => {
  expect(OpcoesTiposImpressao.map(({ valor }) => valor)).toEqual([
    'Ticket Completo',
    '2 Ticket Completo',
    'Tickets Separados p/ Área',
    'Ticket Completo + Tickets Separados p/ Área',
  ]);
});
