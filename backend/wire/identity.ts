/*
 * Answers the sign-in calls of the client and lets the rest of the back end check, make and delete
 * identities. Both ways in, a phone code and a custom token, end in `signIn`, which stores a
 * session with a key of its own and issues an identity token signed with that key, plus a refresh
 * token derived from it. `sessionOf` goes the way back: the claims name the session, and its key
 * proves the claims. Sign-ins that still wait for their code are held in memory, in `pending`, and
 * do not outlive the process.
 */
import { randomBytes } from 'node:crypto';
import { reserved } from '../documents/path';
import type { Documents, Session, Sms } from '../types';
import { addressOf, HttpError, readBody, readJson, sendJson, type Handler } from './http';
import { hash, isSame, isSigned, readClaims, sign } from './tokens';

/**
 * Sign-in as the identity client of the app expects it. Accounts and sessions are documents that nobody
 * may read, so a restart signs nobody out and deleting an account ends its sessions.
 *
 * The client sends no project id here, only its API key: on the local back end the two are the same text.
 */

const ACCOUNTS = reserved('identidades');
const SESSIONS = reserved('sessoes');

/**
 * Holds for identity tokens and custom tokens alike; a refresh token has no end of its own.
 */
const TOKEN_SECONDS = 3600;
const CODE_MINUTES = 10;
/**
 * Counted for each sign-in that waits, apart from the limit that `sms.check` reports as 'too
 * many'.
 */
const MAX_WRONG_CODES = 5;

interface Account {
  id: string;
  telefone: string;
  /** Signs the account's custom tokens. */
  chave: string;
  /**
   * Missing in a new account; `accounts:update` sets name and picture.
   */
  nome?: string | null;
  foto?: string | null;
  dataCadastro: Date;
}

interface StoredSession {
  id: string;
  identidade: string;
  /** Signs the session's tokens: without the stored session no token is valid. */
  chave: string;
  /**
   * When the session began. It becomes `auth_time`, which stays the same over refreshes while
   * `iat` moves on.
   */
  data: Date;
}

export interface Identity {
  handle: Handler;
  /** Who holds this identity token; null when it is forged, expired or of an ended session. */
  session(token: string | null): (Session & { project: string }) | null;
  /** The identity of a phone number, made when there is none. */
  accountByPhone(project: string, phone: string): Promise<string>;
  /**
   * Throws an `HttpError` with USER_NOT_FOUND when the account does not exist.
   */
  customToken(project: string, uid: string): string;
  exists(project: string, uid: string): boolean;
  /** Deletes the account and ends its sessions. */
  deleteAccount(project: string, uid: string): Promise<void>;
}

export function createIdentity(options: {
  documents: (project: string) => Documents;
  isProject: (text: string) => boolean;
  sms: Sms;
  /** Called when the app of somebody who is signed in starts. */
  seen: (uid: string, db: Documents) => Promise<void>;
}): Identity {
  const { documents, isProject, sms, seen } = options;
  /** Phone sign-ins that wait for their code. */
  const pending = new Map<string, { phone: string; until: number; wrong: number }>();

  function account(project: string, uid: string): Account {
    const found = documents(project).get<Account>(`${ACCOUNTS}/${uid}`);
    if (!found) throw new HttpError(400, 'USER_NOT_FOUND');
    return found;
  }

  async function accountByPhone(project: string, phone: string): Promise<string> {
    const db = documents(project);
    const [known] = db.list<Account>(ACCOUNTS, ['telefone', '==', phone]);
    if (known) return known.id;
    const id = db.newId();
    const value = { id, telefone: phone, chave: newKey(), dataCadastro: new Date() };
    await db.commit([{ set: `${ACCOUNTS}/${id}`, value }]);
    return id;
  }

  function customToken(project: string, uid: string): string {
    const exp = seconds() + TOKEN_SECONDS;
    return sign({ aud: project, sub: uid, exp }, account(project, uid).chave);
  }

  async function deleteAccount(project: string, uid: string): Promise<void> {
    const db = documents(project);
    const sessions = db.list<StoredSession>(SESSIONS, ['identidade', '==', uid]);
    // The sessions must go with the account: `sessionOf` looks at the session and not at the
    // account, so a session left behind would keep its tokens valid.
    await db.commit([
      { delete: `${ACCOUNTS}/${uid}` },
      ...sessions.map(({ id }) => ({ delete: `${SESSIONS}/${id}` })),
    ]);
  }

  function idToken(project: string, session: StoredSession): string {
    // Throws when the account is gone, so a refresh cannot give out a token for it.
    const { id, telefone } = account(project, session.identidade);
    return sign(
      {
        iss: `https://securetoken.google.com/${project}`,
        aud: project,
        auth_time: Math.floor(session.data.getTime() / 1000),
        user_id: id,
        sub: id,
        iat: seconds(),
        exp: seconds() + TOKEN_SECONDS,
        phone_number: telefone,
        sid: session.id,
        firebase: { identities: { phone: [telefone] }, sign_in_provider: 'phone' },
      },
      session.chave,
    );
  }

  async function signIn(project: string, uid: string) {
    const db = documents(project);
    // Read first, so that an unknown `uid` fails before a session is stored for it.
    const { telefone } = account(project, uid);
    const session = { id: db.newId(), identidade: uid, chave: newKey(), data: new Date() };
    // The session has to be stored before its token is handed out, because `sessionOf` finds the
    // key there.
    await db.commit([{ set: `${SESSIONS}/${session.id}`, value: session }]);
    return {
      idToken: idToken(project, session),
      refreshToken: refreshToken(session),
      expiresIn: String(TOKEN_SECONDS),
      localId: uid,
      phoneNumber: telefone,
    };
  }

  // The claims have to be read before they are proven, as they say where the key lies. Until
  // `isSigned` agrees they serve for nothing but finding and comparing the stored session.
  function sessionOf(token: string | null) {
    const claims = token ? readClaims(token) : null;
    // Both texts go into a lookup, so their form is checked first: a `sid` such as `a/b` would
    // otherwise point to another path.
    if (!token || !claims || !isProject(claims.aud) || !isId(claims['sid'])) return null;
    const stored = documents(claims.aud).get<StoredSession>(`${SESSIONS}/${claims['sid']}`);
    if (!stored || stored.identidade !== claims.sub || !isSigned(token, stored.chave)) return null;
    // The second named by `exp` is already too late: with `exp` 1000 the token holds at 999 and
    // not at 1000.
    if (claims.exp <= seconds()) return null;
    const phone = (claims['phone_number'] as string | undefined) ?? null;
    return { uid: claims.sub, phone, project: claims.aud };
  }

  /** Each entry takes the request's body and gives the answer's. */
  const calls: Record<
    string,
    (body: Record<string, unknown>, project: string, address: string) => unknown
  > = {
    'v2/recaptchaConfig': () => ({ recaptchaKey: 'local', recaptchaEnforcementState: [] }),
    'v1/recaptchaParams': () => ({ recaptchaSiteKey: 'local' }),

    'v1/accounts:sendVerificationCode': ({ phoneNumber }) => {
      // A plus sign and 8 to 15 digits, without spaces or dashes: `+5551988887777` has 13 and
      // passes.
      if (typeof phoneNumber !== 'string' || !/^\+\d{8,15}$/.test(phoneNumber)) {
        throw new HttpError(400, 'INVALID_PHONE_NUMBER');
      }
      for (const [id, { until }] of pending) {
        // All wait equally long, so those behind are younger.
        if (until > Date.now()) break;
        // Expired entries are cleared out here, when somebody asks for a new code, and a Map
        // allows deleting while it is walked through.
        pending.delete(id);
      }
      const sessionInfo = newKey();
      const until = Date.now() + CODE_MINUTES * 60_000;
      pending.set(sessionInfo, { phone: phoneNumber, until, wrong: 0 });
      sms.send(phoneNumber);
      return { sessionInfo };
    },

    'v1/accounts:signInWithPhoneNumber': async (body, project, address) => {
      // With an identity token the client wants to add the number to that account, which no screen does.
      if (body['idToken']) throw new HttpError(400, 'OPERATION_NOT_ALLOWED');
      const waiting = pending.get(String(body['sessionInfo']));
      // Checked again because an expired entry stays in the map until the next request for a code.
      if (!waiting || waiting.until < Date.now()) throw new HttpError(400, 'SESSION_EXPIRED');
      const answer = sms.check(body['code'], address);
      // Does not count as a wrong code, so the waiting sign-in stays usable until its time is
      // over.
      if (answer === 'too many') throw new HttpError(400, 'TOO_MANY_ATTEMPTS_TRY_LATER');
      if (answer === 'wrong') {
        // The fifth wrong code still gets INVALID_CODE but removes the sign-in; a sixth try finds
        // nothing and gets SESSION_EXPIRED.
        if (++waiting.wrong >= MAX_WRONG_CODES) pending.delete(String(body['sessionInfo']));
        throw new HttpError(400, 'INVALID_CODE');
      }
      // Removed before the first `await`: a second request with the same `sessionInfo` could
      // otherwise sign in as well while the account is being looked up or made.
      pending.delete(String(body['sessionInfo']));
      return signIn(project, await accountByPhone(project, waiting.phone));
    },

    'v1/accounts:signInWithCustomToken': ({ token }, project) => {
      const claims = typeof token === 'string' ? readClaims(token) : null;
      // Searched in the project of the request, not in the one that the token names; that the two
      // agree is checked once the signature holds.
      const known =
        claims && isId(claims.sub)
          ? documents(project).get<Account>(`${ACCOUNTS}/${claims.sub}`)
          : null;
      if (!claims || !known || !isSigned(String(token), known.chave)) {
        throw new HttpError(400, 'INVALID_CUSTOM_TOKEN');
      }
      if (claims.aud !== project) throw new HttpError(400, 'CREDENTIAL_MISMATCH');
      if (claims.exp <= seconds()) throw new HttpError(400, 'INVALID_CUSTOM_TOKEN');
      return signIn(project, claims.sub);
    },

    'v1/accounts:lookup': async (body, project) => {
      const found = signedIn(body, project);
      // Waited for, so the lookup fails if this fails. The answer uses the account as read before
      // it.
      await seen(found.id, documents(project));
      return { users: [userInfo(found)] };
    },

    'v1/accounts:update': async (body, project) => {
      const { id } = signedIn(body, project);
      // Takes over texts alone: a missing field keeps what is stored, while an empty text replaces
      // it.
      const value: Partial<Account> = {};
      if (typeof body['displayName'] === 'string') value.nome = body['displayName'];
      if (typeof body['photoUrl'] === 'string') value.foto = body['photoUrl'];
      await documents(project).commit([{ update: `${ACCOUNTS}/${id}`, value }]);
      // Read anew, so the answer carries the values just written.
      return userInfo(account(project, id));
    },

    'v1/accounts:delete': async (body, project) => {
      await deleteAccount(project, signedIn(body, project).id);
      return {};
    },
  };

  function signedIn(body: Record<string, unknown>, project: string): Account {
    const session = sessionOf(String(body['idToken'] ?? ''));
    // Covers a missing or invalid token too: `session` is then null, and undefined differs from
    // every project.
    if (session?.project !== project) throw new HttpError(400, 'INVALID_ID_TOKEN');
    return account(project, session.uid);
  }

  /** A fresh identity token for a session that still exists. */
  function refresh(form: URLSearchParams, project: string) {
    const given = form.get('refresh_token') ?? '';
    // The token is the session's id, a dot and a hash, so the part before the first dot finds the
    // session. It proves nothing until the whole text is compared below.
    const id = given.split('.')[0];
    const session = isId(id) ? documents(project).get<StoredSession>(`${SESSIONS}/${id}`) : null;
    if (!session || !isSame(given, refreshToken(session)))
      throw new HttpError(400, 'TOKEN_EXPIRED');
    const token = idToken(project, session);
    return {
      id_token: token,
      access_token: token,
      refresh_token: given,
      expires_in: String(TOKEN_SECONDS),
      token_type: 'Bearer',
      user_id: session.identidade,
      project_id: project,
    };
  }

  const handle: Handler = async (req, res, url) => {
    try {
      const project = url.searchParams.get('key') ?? '';
      if (!isProject(project)) throw new HttpError(400, 'INVALID_API_KEY');
      // Drops the first segment, whatever it is: `/x/v1/token` becomes `v1/token`.
      const path = url.pathname.replace(/^\/[^/]+\//, '');
      if (path === 'v1/token') {
        // This call sends a form instead of JSON, which is why it is handled apart from `calls`.
        const form = new URLSearchParams(await readBody(req, 10_000));
        return sendJson(res, 200, refresh(form, project));
      }
      if (!Object.hasOwn(calls, path)) throw new HttpError(404, 'OPERATION_NOT_ALLOWED');
      // Other methods get an empty record, enough for the two configuration calls, which read
      // nothing from it.
      const body = req.method === 'POST' ? await readJson(req, 100_000) : {};
      sendJson(res, 200, await calls[path](body, project, addressOf(req)));
    } catch (error) {
      if (!(error instanceof HttpError)) throw error;
      const { status, message } = error;
      sendJson(res, status, { error: { code: status, message, errors: [{ message }] } });
    }
  };

  return {
    handle,
    session: sessionOf,
    accountByPhone,
    customToken,
    exists: (project, uid) => documents(project).get(`${ACCOUNTS}/${uid}`) !== null,
    deleteAccount,
  };
}

/** The app takes the kind of sign-in from the first entry of `providerUserInfo`. */
function userInfo({ id, telefone, nome, foto, dataCadastro }: Account) {
  // JSON leaves out undefined but would write null, so a name or picture that was never set does
  // not appear.
  const profile = { displayName: nome ?? undefined, photoUrl: foto ?? undefined };
  return {
    localId: id,
    phoneNumber: telefone,
    ...profile,
    providerUserInfo: [{ providerId: 'phone', rawId: telefone, phoneNumber: telefone, ...profile }],
    createdAt: String(dataCadastro.getTime()),
    lastLoginAt: String(Date.now()),
  };
}

function isId(text: unknown): text is string {
  // Neither slash nor dot is allowed, so an id stays one segment of a path and ends at the dot of
  // a refresh token. What `newId` gives must fit this, or its sessions would never be found.
  return typeof text === 'string' && /^[\w-]{1,100}$/.test(text);
}

const seconds = () => Math.floor(Date.now() / 1000);
/**
 * 24 bytes give 32 characters without padding. Serves as signing key and as `sessionInfo`.
 */
const newKey = () => randomBytes(24).toString('base64url');
/**
 * Computed from the stored session each time, so it stays the same for as long as the session
 * exists and is not itself stored.
 */
function refreshToken({ id, chave }: StoredSession): string {
  return `${id}.${hash('refresh', chave)}`;
}
