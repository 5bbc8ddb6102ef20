/*
 * Checks the two routing rules as tables: which path a kind of notification leads to, and whether
 * a given screen already shows it. Both are pure functions, so no app or backend is set up.
 */
import { expect, it } from 'vitest';
import { TipoNotificacao } from '../../core/enums/notificacao';
import type { Notificacao } from '../../core/notifications/notificacao.model';
import { caminhoNotificacao, estaNaTela } from './notification-routing.rules';

/**
 * Each field has its own letter, so an expected path tells which field it was built from: 'g' is
 * the agenda, 'c' the client, 'i' the id.
 */
const info = { id: 'i', agenda: 'g', cliente: 'c' };
const HOME = '';

// Rows with several kinds expect the same path for each of them. Parts that are missing are
// dropped before joining: without an agenda the path ends at 'alteracoesClientes', with no slash
// after it. The invented kind shows that an unknown one is treated like a kind without a screen.
it.each<[TipoNotificacao[], Notificacao['info'], string]>([
  [['NOVO_AGENDAMENTO', 'AGENDAMENTO_CANCELADO'], info, '/a/agenda/filtro/alteracoesClientes/g'],
  [['NOVO_AGENDAMENTO'], { id: 'i' }, '/a/agenda/filtro/alteracoesClientes'],
  [['NOVA_MENSAGEM_AGENDAMENTO_PROFISSIONAL'], info, '/a/agenda/filtro/novasMensagens/g'],
  [['NOVA_MENSAGEM_AGENDAMENTO_PROFISSIONAL'], null, '/a/agenda/filtro/novasMensagens'],
  [
    [
      'Situação do Agendamento',
      'Horário do Agendamento',
      'NOVA_MENSAGEM_AGENDAMENTO_CLIENTE',
      'Confirmação de Presença Agendamento',
    ],
    info,
    '/a/meus-horarios/i',
  ],
  [['NOVA_MENSAGEM_CLIENTE'], info, '/mensagens/c'],
  [['NOVA_MENSAGEM_CLIENTE'], { ...info, ref: { tipo: 'T', id: 'X' } }, '/mensagens/c/T/X'],
  [['NOVA_MENSAGEM_CLIENTE_WHATSAPP'], info, '/relatorios/notificacoes/i'],
  [['NOVO_PEDIDO'], info, '/r/gestao'],
  [['Situação do Pedido', 'Aviso p/ Retirada do Pedido'], info, '/r/pedido/i'],
  [['Pedido em Andamento'], info, '/r/pedido'],
  [['NOVO_COMPROVANTE_PAGAMENTO'], info, '/financeiro/comprovantes'],
  [
    [
      'Lembrete do Agendamento',
      'Lembrete p/ Pagamento Agendamento',
      'Lembrete p/ Pagamento Pacote',
      'Aviso de Retorno p/ Serviço',
      'Felicitação p/ Aniversariante',
      'Notificação Avulsa',
      'A_KIND_OF_TOMORROW' as TipoNotificacao,
    ],
    info,
    HOME,
  ],
])('%j with %j leads to "%s"', (tipos, dados, caminho) => {
  for (const tipo of tipos) {
    const notificacao = { tipo, estabelecimento: 'E', info: dados };
    expect(caminhoNotificacao(notificacao, false)).toBe(`/e/E${caminho}`);
    // In an app of an establishment only the kinds without a screen change their result, to null.
    expect(caminhoNotificacao(notificacao, true)).toBe(caminho === HOME ? null : `/e/E${caminho}`);
  }
});

// Whole path segments are compared, as both sides end in a slash: '/e/loja/mensagens/anabela/'
// does not start with '/e/loja/mensagens/ana/', while a deeper path below 'ana' does.
it.each<[boolean, TipoNotificacao, string]>([
  [true, 'NOVA_MENSAGEM_CLIENTE', '/e/loja/mensagens/ana'],
  [true, 'NOVA_MENSAGEM_CLIENTE', '/e/loja/mensagens/ana/agendamento/a'],
  [false, 'NOVA_MENSAGEM_CLIENTE', '/e/loja/mensagens/anabela'],
  [false, 'NOVA_MENSAGEM_CLIENTE', '/e/outra/mensagens/ana'],
  [false, 'NOVA_MENSAGEM_CLIENTE', '/e/loja/mensagens'],
  [false, 'NOVO_AGENDAMENTO', '/e/loja/mensagens/ana'],
  [true, 'NOVO_PEDIDO', '/e/loja/r/gestao'],
  [false, 'NOVO_PEDIDO', '/e/loja/r/pedido/p'],
  [false, 'NOVO_PEDIDO', '/e/outra/r/gestao'],
])('is on the screen (%s): %s at %s', (sim, tipo, tela) => {
  // The client is 'ana' in all rows, but only the message kind uses it. NOVO_AGENDAMENTO has no
  // entry in the rule, so it is false whatever the screen.
  expect(estaNaTela({ tipo, estabelecimento: 'loja', info: { cliente: 'ana' } }, tela)).toBe(sim);
});
