import { isDeepStrictEqual } from 'node:util';
import { SituacoesAgendamento } from '../src/app/core/enums/agendamento';
import { PermissoesProfissional } from '../src/app/core/enums/profissional';
import type { Estabelecimento } from '../src/app/core/establishment/estabelecimento.model';
import { CONFIG_DA_PLATAFORMA } from '../src/app/core/establishment/estabelecimento.rules';
import { iguais } from '../src/app/core/utils/diff-objetos';
import { podeGravarLancamento } from '../src/app/finance/permissoes-lancamento.rules';
import { camposInteiro } from '../src/app/finance/quem-deve.rules';
import { podeGravarPedido } from '../src/app/restaurant/permissoes-pedido.rules';
import type { Agendamento } from '../src/app/scheduling/agendamento.model';
import {
  podeGravarAgendamento,
  podeGravarProntuario,
} from '../src/app/scheduling/permissoes-agendamento.rules';
import {
  administratorWho,
  both,
  changing,
  creating,
  deleting,
  either,
  generalAdministrator,
  hasRole,
  keeping,
  memberWho,
  not,
  profile,
  signedIn,
  staff,
  staffWith,
  type Who,
} from './access-conditions';
import { idOf } from './documents/path';
import { earnedByBooking, earnedByOrder, priceOnMenu } from './domain/earnings';
import { spoilsPayouts } from './domain/finance/payouts';
import { collectionOf, entry, isPending } from './domain/finance/records';
import { expectedOwner, ownerOf } from './domain/pictures';
import * as read from './domain/reading';
import type { Change, Data } from './types';

/** Who may change those kinds of records that have rules of their own, and how. */

/** Of a file's record: those who keep the document that the file belongs to. A picture changes what it shows. */
const keeperOfOwner =
  (moment: 'before' | 'after'): Who =>
  (question) => {
    const owner = ownerOf(question.change?.[moment]);
    const [, area, id] = owner?.split('/') ?? [];
    if (area === 'usuarios') return id === profile(question);
    if (area === 'estabelecimentos')
      return (
        hasRole(question, id, ['administrador', 'profissional']) &&
        question.mayWrite(owner!, question.session, question.db)
      );
    return generalAdministrator(question);
  };

/** Any client may look these up. */
const SHOWN_TO_CLIENTS = /^\/estabelecimentos\/[^/]+\/(profissionais|servicos)\/[^/]+$/;

/** Who sees the document that the file belongs to, or is about to make it. A page for everybody is for its keepers. */
const readerOfOwner: Who = ({ change, db, session, mayRead }) => {
  const owner = ownerOf(change?.after);
  if (!owner || mayRead(owner, null, db) || SHOWN_TO_CLIENTS.test(owner)) return false;
  return !db.get(owner) || mayRead(owner, session, db);
};
/** A picture that is shown already, and still on its way, belongs where it is shown. */
const inItsPlace: Who = ({ change, db }) => {
  const expected = expectedOwner(idOf(change!.path), db);
  return !expected || expected === ownerOf(change!.after);
};
/** Pictures and attachments are looked up by the same ids. */
const ofTwoKinds: Who = ({ change, db }) => {
  const [, kind, id] = change!.path.split('/');
  return db.get(`/${kind === 'imagens' ? 'anexos' : 'imagens'}/${id}`) !== null;
};

/** Who sends a file makes its record; later changes are for those who keep what it belongs to. */
export const fileRecord = both(
  signedIn,
  not(ofTwoKinds),
  inItsPlace,
  either(
    both(creating, either(readerOfOwner, keeperOfOwner('after'))),
    both(keeperOfOwner('before'), either(deleting, keeperOfOwner('after'))),
  ),
);
export const editsMenu = staffWith(PermissoesProfissional.restaurantesPodeEditarConfiguracoes);

/** Two people may put two categories below each other at one moment: nobody would find either of them again. */
export const notBelowItself: Who = ({ keys: { e, id }, change, db }) => {
  const passed = new Set<unknown>();
  let above = change?.after?.['idCategoriaPai'];
  while (above && !passed.has(above)) {
    passed.add(above);
    above = db.get(`/estabelecimentos/${e}/restaurante/cardapio/categorias/${above}`)?.[
      'idCategoriaPai'
    ];
  }
  return !passed.has(id);
};

/** Settings of an establishment that only the platform's own people change. */
export const PLATFORM_SETTINGS = [
  ...['funcionalidades', 'categorias', 'cidades', 'informativos', 'fusoHorario', 'admin'],
  ...CONFIG_DA_PLATAFORMA,
];

/** Of two establishments that take the same short name at one moment, the address leads to the first. */
export const freeShortName: Who = ({ change, db }) => {
  const [before, after] = [change?.before, change?.after].map(
    (one) => (one as Partial<Estabelecimento> | null)?.admin?.nome,
  );
  if (!after || after === before) return true;
  const holders = db.entries('/estabelecimentos', ['admin.nome', '==', after]);
  return holders.every(([id]) => id === idOf(change!.path));
};

/** A message to all clients goes out once the platform has approved it, word for word. */
export const approvedByPlatform: Who = ({ change }) => {
  const [before, after] = [change?.before, change?.after].map((rule) =>
    [rule?.['tipos']].flat().filter((kind) => (kind as Data | null)?.['aprovada'] === true),
  );
  return after.every((kind) => before.some((known) => isDeepStrictEqual(known, kind)));
};

/** Services are deactivated, and moved in their tree, by the platform. */
export const editsServices = administratorWho(
  either(creating, both(changing, keeping('ativo', 'idServicoPai'))),
);

/**
 * Without a connection the staff decides about what a client has cancelled meanwhile, and whose time may be taken, or what
 * a colleague has done, and been paid for.
 */
function decidedBeforeEnded({ before, after }: Change): boolean {
  const { Cancelado, Realizado } = SituacoesAgendamento;
  const [ended, decided] = [before, after].map((one) => read.date(one?.['dataSituacao']));
  return (
    [Cancelado, Realizado].some((end) => end === before?.['situacao']) &&
    after?.['situacao'] !== before?.['situacao'] &&
    !!ended &&
    !!decided &&
    decided < ended
  );
}

/**
 * Open entries were to pay the record, and nothing came for it: whoever deletes the last of them, as the whole staff may,
 * makes the record owed again.
 */
const owedAgain =
  (kind: 'agendamento' | 'lancamento'): Who =>
  ({ keys: { e, id }, change, db }) => {
    const { before, after } = change!;
    if (!before || !after || (kind === 'lancamento' && before['valorPago'])) return false;
    const payers = read
      .all(db, collectionOf(e, 'lancamento'), entry, [`${kind}s`, 'array-contains', id])
      .filter(({ valores }) => valores?.[id] !== undefined);
    const whole = camposInteiro(kind, before);
    const others = Object.fromEntries(Object.keys(whole).map((field) => [field, null]));
    return (
      payers.length > 0 &&
      payers.every(isPending) &&
      after['situacaoPagamento'] === whole.situacaoPagamento &&
      iguais({ ...before, ...others }, { ...after, ...others })
    );
  };

export const editsBookings = both(
  // When points were spent decides which of them have run out: the server alone notes it.
  either(deleting, keeping('dataUsoPontos')),
  either(
    memberWho(
      (member, { change, keys, db }) =>
        // Its row acts on the booking that these two name.
        (change!.after?.['id'] ?? keys['id']) === keys['id'] &&
        (change!.after?.['estabelecimento'] ?? keys['e']) === keys['e'] &&
        !decidedBeforeEnded(change!) &&
        podeGravarAgendamento(member, change!.before, change!.after, () =>
          earnedByBooking(keys['e'], change!.before, change!.after, db),
        ),
    ),
    both(staff, owedAgain('agendamento')),
  ),
);
export const editsClinicalRecords = memberWho((member, { keys, change, db }) => {
  const booking = db.get<Agendamento>(`/estabelecimentos/${keys['e']}/agendamentos/${keys['id']}`);
  return podeGravarProntuario(member, booking?.agendas ?? [], !change!.before);
});
export const editsEntries = either(
  memberWho((member, question) => {
    const { change, keys, db } = question;
    const own = change!.before?.['usuario'] === profile(question);
    return (
      podeGravarLancamento(member, change!.before, change!.after, own) &&
      !spoilsPayouts(keys['e'], change!, db)
    );
  }),
  both(staff, owedAgain('lancamento')),
);
export const editsOrders = both(
  // The server counts it. A new order that is sent again, as no answer came, does not have it yet.
  either(({ change }) => !change?.after?.['cashbackPago'], keeping('cashbackPago')),
  memberWho((member, { keys: { e }, change, db }) =>
    podeGravarPedido(
      member,
      change!.before,
      change!.after,
      () => earnedByOrder(e, change!.after, db),
      (item) => priceOnMenu(e, item, db),
    ),
  ),
);
/**
 * The phone is how a client signs in, and where messages go. A file that was deleted could be entered again with another
 * one.
 */
export const keepingPhone: Who = ({ change }) =>
  !!change?.after &&
  (!change.before?.['telefone'] || change.before['telefone'] === change.after['telefone']);
