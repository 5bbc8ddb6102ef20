/*
 * Handles proofs of online payment in two steps. A client attaches a file to his booking, entry or
 * order; it is stored with validacao null, and the staff is notified. Somebody with the permission
 * then accepts or rejects it: accepting marks the record as paid and books what the proof covers,
 * rejecting drops the proof and leaves the payment as it was. Either step can be asked for again
 * without a second effect, and each gathers its writes into one commit.
 */
import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import { TipoNotificacao } from '../../../src/app/core/enums/notificacao';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { centavos, reais, restoReais, somarCentavos } from '../../../src/app/core/format/money';
import { formatarValor } from '../../../src/app/core/format/numbers';
import {
  canceladoSemCobranca,
  clienteDoRegistro,
  type RegistroPago,
} from '../../../src/app/finance/info-pagamento.rules';
import type { Lancamento } from '../../../src/app/finance/lancamento.model';
import { planejarPagamento } from '../../../src/app/finance/plano-pagamento.rules';
import type { TipoRegistro } from '../../../src/app/finance/registro-financeiro.model';
import {
  registroFinanceiro,
  valorEmAberto,
} from '../../../src/app/finance/registro-financeiro.rules';
import type { Agendamento } from '../../../src/app/scheduling/agendamento.model';
import type { Data, Documents, Write } from '../../types';
import { documentId, ErroNegocio, type Call } from '../call';
import { clockOf } from '../clock';
import { noticesSeen, notify } from '../notifications';
import * as read from '../reading';
import { callerProfile, checkPermission } from '../rights';
import { openOf, payItems } from './order-payments';
import { plannedWrites } from './planned-writes';
import { collectionOf, isPending, order } from './records';
import { storedRecord } from './stored-record';

const PERMISSION = PermissoesProfissional.financeiroValidarComprovantes;

const amount = read.number(0.01, 1e9);
/**
 * Reads both what a client sends and what a record holds, as the proof lies under pgto in both.
 */
const sentProof = read.record({
  pgto: read.record({
    formaPagamento: read.id,
    comprovante: read.record({
      arquivo: read.whole({ id: read.id, doc: read.text, caminho: read.text }, {}),
      valor: amount,
    }),
  }),
  valor: amount,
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
  // A booking names its client in usuario, the other kinds in cliente. Somebody else's record is
  // answered as if it did not exist.
  if (stored[kind === 'agendamento' ? 'usuario' : 'cliente'] !== client) {
    throw new ErroNegocio('Este registro não existe mais!');
  }
  const { pgto, valor } = sentProof(info);
  const arquivo = pgto?.comprovante?.arquivo;
  const way = method(db.get(`/estabelecimentos/${e}/formasPagamento/${pgto?.formaPagamento}`));
  const { funcionalidades = [] } = settings(db.get(`/estabelecimentos/${e}`));
  // The file has to name this very record, as its doc must equal the record's path. A payment
  // method must be marked as public, while one without ativa counts as active.
  const taken =
    funcionalidades.includes(Funcionalidades.amazonS3) &&
    funcionalidades.includes(Funcionalidades.financeiroEnvioComprovantes) &&
    way.publica === true &&
    way.ativa !== false &&
    arquivo?.doc === path;
  if (!taken) throw new ErroNegocio('Não foi possível salvar este comprovante!');

  // The id of the file tells a repeat from a new proof: the same one writes nothing and notifies
  // nobody again.
  const before = sentProof(stored).pgto?.comprovante?.arquivo;
  // Asked again after the answer was lost.
  if (before?.id === arquivo.id) return db.commit([]);
  // Tested after the repeat, so that a client who asks again once his proof was accepted gets no
  // error.
  if (!isOwed(kind, stored)) throw new ErroNegocio('Este registro já está pago ou foi cancelado!');

  // What he was asked for: whatever comes on top of it later, he has not paid.
  const asked = Math.min(valor ?? Infinity, valorEmAberto({ tipo: kind, registro: stored }));
  // The smaller amount counts: 50 asked with 40 open gives 40, and without a sent amount it is all
  // that is open. The null in validacao marks the proof as undecided, which the verdict tests for
  // exactly.
  const comprovante = { arquivo, valor: asked, data: new Date(), validacao: null };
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
  // Anything other than true is a rejection.
  const accept = params['validar'] === true;
  const pgto = stored['pgto'] as Data | undefined;
  const comprovante = pgto?.['comprovante'] as Data | undefined;
  // After an acceptance validacao is filled, after a rejection the whole proof is gone. So a
  // second yes or a second no matches and ends quietly, while the opposite verdict is refused.
  if (!comprovante || comprovante['validacao'] !== null) {
    // Asked again after the answer was lost, or decided alike by somebody else.
    if (accept === Boolean(comprovante?.['validacao'])) return db.commit([]);
    throw new ErroNegocio('Outra pessoa já decidiu sobre este comprovante!');
  }
  // Goes into the commit of either verdict, since the notice about a new proof is settled both
  // ways.
  const seen = noticesSeen(e, id, TipoNotificacao.NovoComprovantePagamento, db);
  if (!accept) {
    const value = { pgto: undefined, dataComprovanteRejeitado: new Date() };
    return db.commit([{ update: path, value }, ...seen]);
  }
  // Taken at the desk meanwhile: nobody pays twice without hearing of it.
  const byClock = kind === 'agendamento' && isPaidByClock(e, id, stored, db);
  // A booking marked as Pago whose linked entries are all extras, or that has none, was not paid
  // at the desk and may still be accepted.
  if (isPaid(kind, stored) && !byClock) {
    throw new ErroNegocio(
      'Este registro já foi pago de outra forma. Fale com o cliente e rejeite o comprovante!',
    );
  }

  const way = method(db.get(`/estabelecimentos/${e}/formasPagamento/${pgto!['formaPagamento']}`));
  const now = new Date();
  // The method's own formaPadrao becomes the situation; Online is the fallback.
  const situacaoPagamento = way.formaPadrao ?? SituacoesPagamento.Online;
  const usuario = callerProfile(call);
  const validacao = { data: now, usuario };
  const value = {
    pgto: { ...pgto, comprovante: { ...comprovante, validacao } },
    situacaoPagamento,
    dataSituacaoPagamento: now,
  };
  const asked = sentProof(stored).pgto?.comprovante?.valor;
  // Orders are paid item by item. For the other kinds the rest is worked out from the record as it
  // was before value is applied; this is skipped when the proof states no amount or the visit
  // counted as paid by the clock.
  await db.commit([
    ...(kind === 'pedido'
      ? payOrder(e, id, path, stored, { value, usuario, asked }, db)
      : [
          ...(asked && !byClock
            ? leftToPay(e, { tipo: kind, id, stored }, { value, usuario, asked }, db)
            : []),
          { update: path, value },
        ]),
    ...seen,
  ]);
}

/**
 * An order has a flag of its own; the other kinds are paid as soon as their situation is no longer
 * pending.
 */
const isPaid = (kind: TipoRegistro, stored: RegistroPago): boolean =>
  kind === 'pedido'
    ? stored.quitado === true
    : !isPending({ situacaoPagamento: stored.situacaoPagamento ?? undefined });

const isOwed = (kind: TipoRegistro, stored: RegistroPago): boolean =>
  !canceladoSemCobranca(kind, stored) && !isPaid(kind, stored);

/** A visit that is over may count as paid by itself: then the proof only tells how. What was sold along with it pays nothing. */
const isPaidByClock = (e: string, id: string, stored: Data, db: Documents): boolean =>
  stored['situacaoPagamento'] === SituacoesPagamento.Pago &&
  db
    .entries(collectionOf(e, 'lancamento'), ['agendamentos', 'array-contains', id])
    .every(([, { itemExtra }]) => itemExtra === true);

/**
 * Pins down the two fields that leftToPay and payOrder read from the otherwise loose data.
 */
interface PaidValue extends Data {
  situacaoPagamento: string;
  dataSituacaoPagamento: Date;
}

interface Accepted {
  value: PaidValue;
  usuario: string;
  /** What the proof shows, in reais; none with those of former versions, which pay all. */
  asked: number | undefined;
}

/** What a booking or an entry costs by now on top of what the client was asked for: he owes that as after a part payment. */
function leftToPay(
  e: string,
  { tipo, id, stored }: { tipo: 'agendamento' | 'lancamento'; id: string; stored: Data },
  { value, usuario, asked = 0 }: Accepted,
  db: Documents,
): Write[] {
  const registro = { ...stored, id } as Agendamento & Lancamento;
  const valor = valorEmAberto({ tipo, registro });
  // Compared in cents. Asked for 50 and costing 70 by now, the record gets a part payment of 50
  // with 20 remaining; if the price is the same or lower, nothing is left to plan.
  if (centavos(asked) >= centavos(valor)) return [];
  const plan = planejarPagamento(
    {
      id: db.newId(),
      usuario: clienteDoRegistro(tipo, stored) as string | null,
      registros: [registroFinanceiro({ tipo, registro })],
      tipo: 'parcial',
      situacaoPagamento: value.situacaoPagamento as SituacoesPagamento,
      dataSituacaoPagamento: value.dataSituacaoPagamento,
      valorPago: asked,
      valorRestante: restoReais(valor, asked),
      pgto: { formaPagamento: sentProof(stored).pgto?.formaPagamento },
    },
    [registro],
    {
      estabelecimento: e,
      regiao: clockOf(db.get(`/estabelecimentos/${e}`), value.dataSituacaoPagamento).region,
      recibo: false,
      imprimirRecibo: false,
      historicoSituacoes: false,
      autoria: { usuario, dataCadastro: value.dataSituacaoPagamento as never },
    },
  );
  // Throws if the plan is a text. That happens while the writes are still being gathered, so
  // nothing is committed then.
  return plannedWrites(plan);
}

/** All that the order still owes, or as much of it as the client was asked for. */
function payOrder(
  e: string,
  id: string,
  path: string,
  stored: Data,
  { value, usuario, asked }: Accepted,
  db: Documents,
): Write[] {
  // Counts down over the items in their order: with 40 asked and items owing 30 and 25, the first
  // gets 30 and the second 10. Without an asked amount it starts at Infinity and each item is paid
  // in full.
  let left = asked ? centavos(asked) : Infinity;
  const paid = Object.entries(order(stored).itens ?? {})
    .map(([item, one]): [string, number] => {
      // An item with a negative open amount counts as 0, so it cannot add to what is left for the
      // next ones.
      const cents = Math.min(left, Math.max(0, openOf(one)));
      left -= cents;
      return [item, cents];
    })
    .filter(([, cents]) => cents);
  // The total is summed from the cents given to the items, so it matches them even when less is
  // open than was asked for.
  const payment = {
    pedido: id,
    usuario,
    data: value.dataSituacaoPagamento,
    valor: reais(somarCentavos(paid.map(([, cents]) => cents))),
    formaPagamento: value.situacaoPagamento,
    itens: Object.fromEntries(paid.map(([item, cents]) => [item, reais(cents)])),
  };
  // The new id after the order's own keeps several payments of one order apart.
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
  // Shows what the record has open, which can be more than the proof covers.
  const valor = formatarValor(valorEmAberto({ tipo: info.tipo, registro: stored }), 'valor');
  // The set leaves one notice for somebody who is both an administrator and a professional with
  // the permission. A client without a stored name is announced by the amount alone.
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
