/*
 * Serves one POST route that lists what an establishment sent to its clients in the last 90 days
 * by one method. The answer checks the caller's permission before it reads any messages, then
 * takes the collection and the delivery fields from a table keyed by method. Messages are filtered
 * to those meant for clients, sorted newest first and turned into rows, with moments written on
 * the establishment's clock.
 */
import { MetodoNotificacao } from '../../../src/app/core/enums/notificacao';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { pode } from '../../../src/app/core/identity/equipe.rules';
import type { Data } from '../../types';
import type { Route } from '../../wire/rest';
import { documentId } from '../call';
import { addDays, clockOf } from '../clock';
import { INBOX, isForClient } from '../notifications';
import { Pace } from '../pace';
import * as read from '../reading';
import { checkPermission, staffMember } from '../rights';
import { WHATSAPP } from './post';

/** What the report tells of the delivery, besides the message. */
const SENT_BY = new Map<
  string,
  { collection: string; delivery: (sent: Data, read: (moment: unknown) => string | null) => Data }
>([
  [
    MetodoNotificacao.Aplicativo,
    {
      collection: INBOX,
      // Within these functions `read` is the parameter, the route's `time`, and hides the imported
      // module of that name.
      delivery: ({ dataVisualizacao }, read) => ({ dataVisualizacao: read(dataVisualizacao) }),
    },
  ],
  [
    MetodoNotificacao.Whatsapp,
    {
      collection: WHATSAPP,
      delivery: ({ status, dataStatus, respostas }, read) => ({
        status,
        dataStatus: read(dataStatus),
        respostas: respostas ?? [],
      }),
    },
  ],
]);

/** How far back the report goes. */
const DAYS = 90;

export const routes: Route[] = [
  {
    // What an establishment has sent to its clients lately.
    method: 'POST',
    path: '/n/relatorio/:token',
    async answer({ body, db, session }) {
      const e = documentId(body['e']);
      const permission = PermissoesProfissional.notificacoesPodeVisualizarRelatorio;
      checkPermission(e, permission, { db, session });
      // A right of its own: without it the rows still come, with the name but with `telefone`
      // null.
      const seesPhones = pode(
        staffMember(e, { db, session }),
        PermissoesProfissional.clientesPodeVisualizarTelefone,
      );
      // A missing or unknown method gives an empty report, not an error.
      const method = SENT_BY.get(String(body['metodo']));
      if (!method) return [];

      const path = `/estabelecimentos/${e}`;
      const clock = clockOf(db.get(path));
      const time = (moment: unknown) => clock.time(read.date(moment));
      const since = clock.moment(addDays(clock.today, -DAYS), '00:00');
      const found = db
        .list<Data>(method.collection, ['estabelecimento', '==', e], ['data', '>=', since])
        .filter(({ tipo }) => isForClient(tipo))
        .sort((a, b) => Number(b['data']) - Number(a['data']));
      const rows: Data[] = [];
      await new Pace().each(found, (sent) => {
        const { id, data, tipo, titulo, conteudo, info } = sent;
        const usuario = sent['usuario'] ?? sent['cliente'];
        // The establishment's own file goes before the user's account. With neither, the name and
        // telephone stored in the message serve, which `post` writes only for WhatsApp.
        const client = db.get(`${path}/clientes/${usuario}`) ?? db.get(`/usuarios/${usuario}`);
        rows.push({
          id,
          tipo,
          titulo,
          conteudo,
          info,
          data: time(data),
          ...method.delivery(sent, time),
          cliente: {
            nome: client?.['nome'] ?? sent['nome'] ?? null,
            telefone: (seesPhones && (client?.['telefone'] ?? sent['telefone'])) || null,
          },
        });
      });
      return rows;
    },
  },
];
