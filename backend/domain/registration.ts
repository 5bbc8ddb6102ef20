import type { Data, Documents, Write } from '../types';
import { documentId, ErroNegocio, type Call, type ServerFunction } from './call';
import { HOUR, MINUTE } from './clock';
import { person, phoneOfBlocked } from './people';
import * as read from './reading';
import { callerProfile, profileOf } from './rights';

/** Registration and sign-in beyond what the identity client does itself. */
export const functions: Record<string, ServerFunction> = {
  gerarCustomToken,
  verificarUsuarioCadastrado,
  enviarSmsVerificacao,
  validarCodigoSmsVerificacao,
  salvarCadastro,
  atualizarCadastro,
  excluirCadastro,
  salvarAceitacaoTermosUso,
};

const CODE_MINUTES = 10;
const MAX_ATTEMPTS = 5;
/**
 * Text messages cost money, and annoy whose number somebody else types. Many share an address, but whoever uses up what it
 * has stops nobody elsewhere.
 */
const CODES_AN_HOUR = { toOne: 5, fromOne: 200 };

/** One phone number leads to one identity, whichever way the person signs in. */
async function gerarCustomToken({ idToken }: Data, { identity, project }: Call): Promise<string> {
  const phone = identity.session(text(idToken))?.phone;
  if (!phone) throw new ErroNegocio('Não foi possível confirmar o seu acesso, tente novamente!');
  return identity.customToken(project, await identity.accountByPhone(project, phone));
}

/** For somebody who is registered under another identity: a way into that one. */
async function verificarUsuarioCadastrado({ idToken }: Data, { identity, project, db }: Call) {
  const asking = identity.session(text(idToken));
  if (!asking?.phone || asking.project !== project || profileOf(db, asking)) return null;
  for (const { id } of db.list<{ id: string }>('/usuarios', ['telefone', '==', asking.phone])) {
    const uid = identitiesOf(id, db).find((other) => identity.exists(project, other));
    if (!uid || uid === asking.uid) continue;
    // The app uses the token only once nobody is signed in: the identity that asked must end.
    await identity.deleteAccount(project, asking.uid);
    return identity.customToken(project, uid);
  }
  return null;
}

interface Verificacao {
  id: string;
  data: Date;
  telefone: string;
  /** The network address of who asked for the code. */
  origem: string;
  tentativas?: number;
  validada?: boolean;
}

async function enviarSmsVerificacao({ telefone }: Data, { db, sms, address }: Call): Promise<void> {
  const phone = text(telefone);
  if (!/^\+\d{8,15}$/.test(phone)) throw new ErroNegocio('Informe um número de telefone válido!');
  const lately = db.list<Verificacao>('/verificacaoSms', [
    'data',
    '>',
    new Date(Date.now() - HOUR),
  ]);
  const toOne = lately.filter((sent) => sent.telefone === phone).length;
  const fromOne = lately.filter((sent) => sent.origem === address).length;
  if (toOne >= CODES_AN_HOUR.toOne || fromOne >= CODES_AN_HOUR.fromOne) {
    throw new ErroNegocio('Muitos códigos foram solicitados, aguarde uma hora e tente novamente!');
  }
  const id = db.newId();
  const value = { id, data: new Date(), telefone: phone, origem: address };
  await db.commit([{ set: `/verificacaoSms/${id}`, value }]);
  sms.send(phone);
}

/** A custom token for the right code, null for a wrong one. */
async function validarCodigoSmsVerificacao({ telefone, codigo }: Data, call: Call) {
  const { db, identity, project, sms, address } = call;
  const [latest] = db
    .list<Verificacao>('/verificacaoSms', ['telefone', '==', text(telefone)])
    .sort((a, b) => b.data.getTime() - a.data.getTime());
  const until = latest ? latest.data.getTime() + CODE_MINUTES * MINUTE : 0;
  if (!latest || latest.validada || until < Date.now()) {
    throw new ErroNegocio('O código de verificação expirou, solicite um novo código!');
  }
  const tentativas = (latest.tentativas ?? 0) + 1;
  if (tentativas > MAX_ATTEMPTS) {
    throw new ErroNegocio('Foram feitas muitas tentativas, solicite um novo código!');
  }
  const answer = sms.check(codigo, address);
  if (answer === 'too many') {
    throw new ErroNegocio('Foram feitas muitas tentativas, aguarde uma hora e tente novamente!');
  }
  const validada = answer === 'right';
  await db.commit([{ update: `/verificacaoSms/${latest.id}`, value: { tentativas, validada } }]);
  if (!validada) return null;
  return identity.customToken(project, await identity.accountByPhone(project, latest.telefone));
}

/**
 * Makes the profile. The app reads it at once through "/contas/", so everything is there when this answers;
 * sending the same form again changes nothing else.
 */
async function salvarCadastro(params: Data, call: Call): Promise<void> {
  const { db, session, identity } = call;
  const given = record(params['usuario']);
  const identities = ['telefone', 'facebook', 'apple']
    .map((kind) => params[kind])
    .filter((one) => one !== null && one !== undefined)
    .map((one) => {
      const { id, token } = record(one);
      const proven = identity.session(text(token));
      if (!proven || proven.uid !== id || proven.project !== call.project) {
        throw new ErroNegocio('Seu acesso expirou, entre novamente para concluir o cadastro!');
      }
      return proven;
    });
  if (!identities.length && session) identities.push({ ...session, project: call.project });
  if (!identities.length) throw new ErroNegocio('Você precisa estar logado para se cadastrar!');

  const known = identities.map((one) => profileOf(db, one)).find((profile) => profile !== null);
  const id = known ?? documentId(given['id']);
  if (!known && isTaken(id, db)) {
    throw new ErroNegocio('Este cadastro pertence a outra pessoa!');
  }
  if (!text(given['nome']).trim()) throw new ErroNegocio('Informe o seu nome!');

  const phone = identities.find((one) => one.phone);
  const value: Data = {
    ...db.get(`/usuarios/${id}`),
    ...profileFields(given),
    id,
    idContaTelefone: phone?.uid ?? null,
    telefone: phone?.phone ?? null,
    idContaFacebook: given['idContaFacebook'] ?? null,
    email: person(given).email ?? null,
    termosUso: given['termosUso'] ? acceptedTerms(given['termosUso'], db) : null,
    dataUltimoAcesso: new Date(),
  };
  const roles = { usuario: id, administradorGeral: false, estabelecimentos: {} };
  await db.commit([
    { set: `/usuarios/${id}`, value },
    ...(db.get(`/permissoes/${id}`) ? [] : [{ set: `/permissoes/${id}`, value: roles }]),
    ...identities.map(({ uid }) => ({
      set: `/contas/${uid}`,
      value: { id: uid, usuario: id },
    })),
  ]);
}

/**
 * Also by who has left, or never had an account: whoever got such an id would get the files, bookings and roles that
 * establishments keep under it. Under a phone they may do so any day.
 */
function isTaken(profile: string, db: Documents): boolean {
  const kept = ['clientes', 'profissionais', 'administradores'];
  return (
    profile.startsWith('+') ||
    db.get(`/usuarios/${profile}`) !== null ||
    db
      .ids('/estabelecimentos')
      .some((e) => kept.some((kind) => db.get(`/estabelecimentos/${e}/${kind}/${profile}`)))
  );
}

async function atualizarCadastro(params: Data, call: Call): Promise<void> {
  const id = callerProfile(call);
  if (params['id'] !== undefined && params['id'] !== id) {
    throw new ErroNegocio('Você só pode alterar o seu próprio cadastro!');
  }
  const value = profileFields(params);
  if ('nome' in value && !text(value['nome']).trim()) throw new ErroNegocio('Informe o seu nome!');
  await call.db.commit([{ update: `/usuarios/${id}`, value }]);
}

/** When somebody last opened the app, to the hour: every change of a profile goes to all who see it. */
export async function keepLastAccess(uid: string, db: Documents): Promise<void> {
  const id = profileOf(db, { uid });
  const profile = id && db.get<{ dataUltimoAcesso?: Date }>(`/usuarios/${id}`);
  if (!profile || Date.now() - Number(profile.dataUltimoAcesso ?? 0) < HOUR) return;
  await db.commit([{ update: `/usuarios/${id}`, value: { dataUltimoAcesso: new Date() } }]);
}

/** Bookings stay: they are the establishments' records too. */
async function excluirCadastro(_: Data, call: Call): Promise<void> {
  const { db, identity, project } = call;
  const id = callerProfile(call);
  const identities = identitiesOf(id, db);
  const below = (collection: string, field: string): Write[] =>
    db
      .list<{ id: string }>(collection, [field, '==', id])
      .map((record) => ({ delete: `${collection}/${record.id}` }));
  await db.commit([
    ...db
      .list<{ id: string }>(`/usuarios/${id}/cartoes`)
      .map((card) => ({ delete: `/usuarios/${id}/cartoes/${card.id}` })),
    ...below('/notificacoes/info/tokens', 'usuario'),
    ...below('/notificacoes/metodos/aplicativo', 'usuario'),
    ...below('/notificacoes/metodos/whatsapp', 'usuario'),
    ...phoneOfBlocked(id, db),
    ...identities.map((uid) => ({ delete: `/contas/${uid}` })),
    { delete: `/permissoes/${id}` },
    { delete: `/usuarios/${id}` },
  ]);
  for (const uid of identities) await identity.deleteAccount(project, uid);
}

async function salvarAceitacaoTermosUso({ termosUso }: Data, call: Call): Promise<void> {
  const value = { termosUso: acceptedTerms(termosUso, call.db) };
  await call.db.commit([{ update: `/usuarios/${callerProfile(call)}`, value }]);
}

/** What a person may change in the own profile; the phone number is that of the sign-in. */
function profileFields(given: Data): Data {
  const { email: _, telefone: _phone, ...told } = person(given);
  const informativos = read.orNull(read.listOf(read.anything))(given['informativos']);
  return { ...told, ...(informativos !== undefined && { informativos }) };
}

/**
 * Terms dated ahead count as accepted too: nobody is asked for the same ones again. Those that came while somebody was
 * reading the ones of before do not.
 */
function acceptedTerms(given: unknown, db: Documents): Data {
  const { device, localizacao, versao } = record(given);
  const changed =
    read.date(db.get('/configuracoes/termosUso')?.['dataAtualizacao'])?.getTime() ?? 0;
  const shown = Date.parse(text(versao));
  const dataAceitacao = new Date(shown < changed ? shown : Math.max(Date.now(), changed));
  return { dataAceitacao, device: device ?? null, localizacao: localizacao ?? null };
}

function identitiesOf(profile: string, db: Documents): string[] {
  return db.list<{ id: string }>('/contas', ['usuario', '==', profile]).map(({ id }) => id);
}

const text = (value: unknown) => (typeof value === 'string' ? value : '');

function record(value: unknown): Data {
  return value && typeof value === 'object' && !Array.isArray(value) ? (value as Data) : {};
}
