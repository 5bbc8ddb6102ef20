/*
 * Builds the writes that give an establishment two notification rules and two batches of message
 * credits. Both kinds pass through `record`, which derives the id, the path and the link to the
 * establishment. Nothing is stored here: the caller has to commit the returned list.
 */
import { montarTipos } from '../../src/app/admin/notifications/tipos-notificacao.rules';
import { MetodoNotificacao, TipoNotificacaoCliente } from '../../src/app/core/enums/notificacao';
import type { Write } from '../types';
import type { Making } from './client-records';
import type { Estabelecimento } from './records';

/** What clients are told by itself: reminders by WhatsApp with their credits, and a message that waits for its approval. */
export function demoClientMessages({ key }: Estabelecimento, { id }: Pick<Making, 'id'>): Write[] {
  const record = (kind: string, name: string, value: object): Write => {
    // The id depends on the key and the name alone, so a repeated run meets the same documents,
    // and two records of one kind with the same name would overwrite each other.
    const own = { id: id(`${key} ${name}`), estabelecimento: id(key) };
    return { set: `/notificacoes/info/${kind}/${own.id}`, value: { ...own, ...value } };
  };
  const rule = (nome: string, tipos: TipoNotificacaoCliente[]) =>
    record('configuracoes', nome, {
      nome,
      metodo: MetodoNotificacao.Whatsapp,
      horario: { inicio: '07:30', termino: '22:30' },
      agendas: null,
      servicos: null,
      clientes: null,
      whatsapp: { somenteNaoCadastrados: false, contato: null, telefone: null },
      anexo: null,
      tiposNotificacao: tipos,
      tipos: montarTipos(tipos, []).map((tipo) =>
        'dataEnvio' in tipo ? { ...tipo, dataEnvio: new Date(Date.now() + WEEK) } : tipo,
      ),
    });
  // An inactive batch has a balance of 0: credit(100, false, 20) is dated 140 days back with
  // nothing left.
  const credit = (quantidade: number, ativo: boolean, weeksAgo: number) =>
    record('creditos', `${quantidade} mensagens`, {
      metodo: MetodoNotificacao.Whatsapp,
      dataCadastro: new Date(Date.now() - weeksAgo * WEEK),
      quantidade,
      saldo: ativo ? quantidade : 0,
      ativo,
    });
  return [
    rule('Lembretes', [TipoNotificacaoCliente.LembreteAgendamento]),
    rule('Promoção do mês', [TipoNotificacaoCliente.Avulsa]),
    credit(100, false, 20),
    credit(250, true, 2),
  ];
}

const WEEK = 7 * 24 * 60 * 60 * 1000;
