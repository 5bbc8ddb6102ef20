import { expect, it } from 'vitest';
import { TipoNotificacao } from '../../core/enums/notificacao';
import type { Notificacao } from '../../core/notifications/notificacao.model';
import { caminhoNotificacao, estaNaTela } from './notification-routing.rules';

const info = { id: 'i', agenda: 'g', cliente: 'c' };
const HOME = '';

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
    expect(caminhoNotificacao(notificacao, true)).toBe(caminho === HOME ? null : `/e/E${caminho}`);
  }
});

it.each([
  [true, '/e/loja/mensagens/ana'],
  [true, '/e/loja/mensagens/ana/agendamento/a'],
  [false, '/e/loja/mensagens/anabela'],
  [false, '/e/outra/mensagens/ana'],
  [false, '/e/loja/mensagens'],
])('a new message of ana is on the screen (%s): %s', (sim, tela) => {
  const mensagem = { estabelecimento: 'loja', info: { cliente: 'ana' } };
  expect(estaNaTela({ ...mensagem, tipo: 'NOVA_MENSAGEM_CLIENTE' }, tela)).toBe(sim);
  expect(estaNaTela({ ...mensagem, tipo: 'NOVO_AGENDAMENTO' }, tela)).toBe(false);
});
