import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import { TipoNotificacao } from '../../../src/app/core/enums/notificacao';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { reais, somarCentavos } from '../../../src/app/core/format/money';
import { formatarValor } from '../../../src/app/core/format/numbers';
import {
  canceladoSemCobranca,
  type RegistroPago,
} from '../../../src/app/finance/info-pagamento.rules';
import type { TipoRegistro } from '../../../src/app/finance/registro-financeiro.model';
import { valorEmAberto } from '../../../src/app/finance/registro-financeiro.rules';
import type { Data, Documents, Write } from '../../types';
import { documentId, ErroNegocio, type Call } from '../call';
import { noticesSeen, notify } from '../notifications';
import * as read from '../reading';
import { callerProfile, checkPermission } from '../rights';
import { openOf, payItems } from './order-payments';
import { collectionOf, isPending, order } from './records';
import { storedRecord } from './stored-record';

const PERMISSION = PermissoesProfissional.financeiroValidarComprovantes;

const sentProof = read.record({
  pgto: read.record({
    formaPagamento: read.id,
    comprovante: read.record({
      arquivo: read.whole({ id: read.id, doc: read.text, caminho: read.text }, {}),
    }),
  }),
});
const settings = read.record({ funcionalidades: read.listOf(read.text) });
const method = read.record({ formaPadrao: read.text, publica: read.flag, ativa: read.flag });

/** A client has paid online and shows it. The record stays owed until the staff has looked. */
export async function salvarComprovantePagamentoOnline(params: Data, call: Call): Promise<void> {
  const { db } = call;
  const client = callerProfile(call);
  const e = documentId(params['e']);
  const info = (params['info'] ?? {}) as Data;
  const { kind, id, path, stored } = storedRecord(e, params['tipo'], info['id'], db);
  if (stored[kind === 'agendamento' ? 'usuario' : 'cliente'] !== client) {
    throw new ErroNegocio('Este registro não existe mais!');
  }
  const { pgto } = sentProof(info);
  const arquivo = pgto?.comprovante?.arquivo;
  const way = method(db.get(`/estabelecimentos/${e}/formasPagamento/${pgto?.formaPagamento}`));
  const { funcionalidades = [] } = settings(db.get(`/estabelecimentos/${e}`));
  const taken =
    funcionalidades.includes(Funcionalidades.amazonS3) &&
    funcionalidades.includes(Funcionalidades.financeiroEnvioComprovantes) &&
    way.publica === true &&
    way.ativa !== false &&
    arquivo?.doc === path;
  if (!taken) throw new ErroNegocio('Não foi possível salvar este comprovante!');

  const before = sentProof(stored).pgto?.comprovante?.arquivo;
  // Asked again after the answer was lost.
  if (before?.id === arquivo.id) return db.commit([]);
  if (!isOwed(kind, stored)) throw new ErroNegocio('Este registro já está pago ou foi cancelado!');

  const comprovante = { arquivo, data: new Date(), validacao: null };
  const value = {
    pgto: { formaPagamento: pgto!.formaPagamento, comprovante },
    dataComprovanteRejeitado: undefined,
  };
  await db.commit([
    { update: path, value },
    ...tellStaff(e, { tipo: kind, id }, stored, client, db),
  ]);
}

/** The staff has looked at a proof: the record is paid, or owed as before, and tells the client so. */
export async function validarRejeitarComprovantePagamentoOnline(
  params: Data,
  call: Call,
): Promise<void> {
  const { db } = call;
  const e = documentId(params['e']);
  checkPermission(e, PERMISSION, call);
  const { kind, id, path, stored } = storedRecord(e, params['tipo'], params['id'], db);
  const accept = params['validar'] === true;
  const pgto = stored['pgto'] as Data | undefined;
  const comprovante = pgto?.['comprovante'] as Data | undefined;
  if (!comprovante || comprovante['validacao'] !== null) {
    // Asked again after the answer was lost, or decided alike by somebody else.
    if (accept === Boolean(comprovante?.['validacao'])) return db.commit([]);
    throw new ErroNegocio('Outra pessoa já decidiu sobre este comprovante!');
  }
  const seen = noticesSeen(e, id, TipoNotificacao.NovoComprovantePagamento, db);
  if (!accept) {
    const value = { pgto: undefined, dataComprovanteRejeitado: new Date() };
    return db.commit([{ update: path, value }, ...seen]);
  }
  // Taken at the desk meanwhile: nobody pays twice without hearing of it.
  if (!isOwed(kind, stored) && !(kind === 'agendamento' && isPaidByClock(e, id, stored, db))) {
    throw new ErroNegocio(
      'Este registro já foi pago de outra forma ou cancelado. Fale com o cliente e rejeite o comprovante!',
    );
  }

  const way = method(db.get(`/estabelecimentos/${e}/formasPagamento/${pgto!['formaPagamento']}`));
  const now = new Date();
  const situacaoPagamento = way.formaPadrao ?? SituacoesPagamento.Online;
  const usuario = callerProfile(call);
  const validacao = { data: now, usuario };
  const value = {
    pgto: { ...pgto, comprovante: { ...comprovante, validacao } },
    situacaoPagamento,
    dataSituacaoPagamento: now,
  };
  await db.commit([
    ...(kind === 'pedido'
      ? payOrder(e, id, path, stored, { value, usuario }, db)
      : [{ update: path, value }]),
    ...seen,
  ]);
}

const isOwed = (kind: TipoRegistro, stored: RegistroPago): boolean =>
  !canceladoSemCobranca(kind, stored) &&
  (kind === 'pedido'
    ? stored.quitado !== true
    : isPending({ situacaoPagamento: stored.situacaoPagamento ?? undefined }));

/** A visit that is over may count as paid by itself: then the proof only tells how. What was sold along with it pays nothing. */
const isPaidByClock = (e: string, id: string, stored: Data, db: Documents): boolean =>
  stored['situacaoPagamento'] === SituacoesPagamento.Pago &&
  db
    .entries(collectionOf(e, 'lancamento'), ['agendamentos', 'array-contains', id])
    .every(([, { itemExtra }]) => itemExtra === true);

interface PaidValue extends Data {
  situacaoPagamento: string;
  dataSituacaoPagamento: Date;
}

/** Everything that the order still owes. */
function payOrder(
  e: string,
  id: string,
  path: string,
  stored: Data,
  { value, usuario }: { value: PaidValue; usuario: string },
  db: Documents,
): Write[] {
  const owed = Object.entries(order(stored).itens ?? {})
    .map(([item, one]): [string, number] => [item, openOf(one)])
    .filter(([, cents]) => cents > 0);
  const payment = {
    pedido: id,
    usuario,
    data: value.dataSituacaoPagamento,
    valor: reais(somarCentavos(owed.map(([, cents]) => cents))),
    formaPagamento: value.situacaoPagamento,
    itens: Object.fromEntries(owed.map(([item, cents]) => [item, reais(cents)])),
  };
  return payItems(e, path, stored, `${id}-${db.newId()}`, payment, value);
}

function tellStaff(
  e: string,
  info: { tipo: TipoRegistro; id: string },
  stored: Data,
  client: string,
  db: Documents,
): Write[] {
  const path = `/estabelecimentos/${e}`;
  const staff = read
    .all(db, `${path}/profissionais`, read.member)
    .filter(({ permissoes }) => permissoes?.includes(PERMISSION))
    .map(({ id }) => id);
  const { nome } = db.get<{ nome?: string }>(`${path}/clientes/${client}`) ?? {};
  const valor = formatarValor(valorEmAberto({ tipo: info.tipo, registro: stored }), 'valor');
  return [...new Set([...db.ids(`${path}/administradores`), ...staff])].map((usuario) =>
    notify(
      usuario,
      {
        tipo: TipoNotificacao.NovoComprovantePagamento,
        titulo: 'Novo comprovante de pagamento',
        conteudo: [nome, `R$ ${valor}`].filter(Boolean).join(' - '),
        estabelecimento: e,
        info,
      },
      db,
    ),
  );
}
