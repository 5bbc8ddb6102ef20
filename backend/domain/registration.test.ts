/*
 * Runs registration and sign-in against one real test server, through its HTTP calls, and checks
 * both the answers and what the database then holds. The server and its data are shared by all
 * tests here, so each test uses phone numbers of its own, and what one leaves behind stays for the
 * next. Some tests write documents directly to reach states that would otherwise need hours or
 * many callers.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { CODE, startTestServer, type TestServer } from '../testing/server';

let back: TestServer;
beforeAll(async () => void (back = await startTestServer()));
afterAll(() => back.stop());

/** Signs a phone in by the codes that the server itself sends. */
async function signIn(telefone: string) {
  // The code must be requested first, because validation looks up the latest one stored for the
  // number. Its result is a custom token, which still has to be exchanged for the id token that
  // calls carry. Each sign-in uses up one of the five codes that a number gets in an hour.
  await back.call('enviarSmsVerificacao', { telefone });
  const { body } = await back.call('validarCodigoSmsVerificacao', { telefone, codigo: CODE });
  const session = await back.identity('signInWithCustomToken', { token: body['result'] });
  return { id: String(session.body['localId']), token: String(session.body['idToken']) };
}

/**
 * The phone in this form belongs to none of the sign-ins, so a profile that shows the right number
 * must have taken it from the identity.
 */
const cadastro = (id: string, nome = 'Ana Souza') => ({
  id,
  nome,
  foto: null,
  diaMesAniversario: '08/04',
  anoNascimento: null,
  telefone: '+5500000000000',
  termosUso: { device: { modelo: 'x' }, localizacao: null },
});

test('the gateway answers every fault with a message and lives on', async () => {
  // Each row holds a body, a token and the expected status. `toString` is there because a plain
  // lookup by name would find the inherited method; it has to count as unknown like any other
  // name.
  const faults: [unknown, string | null, number][] = [
    ['{not json', null, 400],
    [{ data: 'text' }, null, 400],
    [{ data: { funcao: 'salvarCadastro', params: 3 } }, null, 400],
    [{ data: { funcao: 'desconhecida' } }, null, 404],
    [{ data: { funcao: 'toString' } }, null, 404],
    [{ data: { funcao: 'excluirCadastro' } }, null, 400],
    [{ data: { funcao: 'excluirCadastro' } }, 'forged', 401],
    [
      { data: { funcao: 'gerarCustomToken', params: { idToken: 'x'.repeat(2_100_000) } } },
      null,
      413,
    ],
  ];
  for (const [body, token, status] of faults) {
    const answer = await back.post('/executarFuncao', body, token);
    // The label is cut to 80 characters, or the oversized body would flood the failure message.
    expect([answer.status, answer.body], JSON.stringify(body).slice(0, 80)).toEqual([
      status,
      { error: { message: expect.any(String) } },
    ]);
  }
});

test('a code is tried five times and used once, and a phone gets five an hour', async () => {
  const telefone = '+5551900000009';
  const tryCode = (codigo: string) =>
    back.call('validarCodigoSmsVerificacao', { telefone, codigo });
  await back.call('enviarSmsVerificacao', { telefone });
  for (let i = 0; i < 5; i++) expect((await tryCode('111111')).body).toEqual({ result: null });
  // Even the right code fails now: this is attempt 5 + 1 = 6, above the limit of five.
  expect((await tryCode(CODE)).status).toBe(400);

  await back.call('enviarSmsVerificacao', { telefone });
  expect((await tryCode(CODE)).body).toEqual({ result: expect.any(String) });
  expect((await tryCode(CODE)).status).toBe(400);

  // Two codes were already sent to this number above. The next three requests find 2, 3 and 4
  // earlier ones and pass; the fourth finds 5 and is refused.
  const statuses: number[] = [];
  for (let i = 0; i < 4; i++) {
    statuses.push((await back.call('enviarSmsVerificacao', { telefone })).status);
  }
  expect(statuses).toEqual([200, 200, 200, 400]);
});

test('who asks for codes for hundreds of numbers keeps nobody else from signing in', async () => {
  const ask = (telefone: string) => back.call('enviarSmsVerificacao', { telefone });
  // Writes 400 recent requests, twice what one address may make in an hour, each for a different
  // number so that the limit per number plays no part. The ids repeat, so a later call moves the
  // same records to another address instead of adding more.
  const askedFrom = (origem: string) =>
    back.db.commit(
      Array.from({ length: 400 }, (_, i) => ({
        set: `/verificacaoSms/${i}`,
        value: { id: `${i}`, data: new Date(), telefone: `+5551800000${100 + i}`, origem },
      })),
    );
  await askedFrom('203.0.113.9');
  expect((await ask('+5551900000011')).status).toBe(200);
  await askedFrom('127.0.0.1');
  expect((await ask('+5551900000012')).status).toBe(400);
  // Takes the load off the test's own address again; otherwise the sign-ins of the following tests
  // would be refused.
  await askedFrom('203.0.113.9');
});

test('signing up makes profile, mapping and roles at once, and again changes nothing', async () => {
  const ana = await signIn('+5551900000001');
  const params = { usuario: cadastro('ana'), telefone: { ...ana, tipo: 'telefone' } };
  for (let i = 0; i < 2; i++) {
    expect(await back.call('salvarCadastro', params, ana.token)).toMatchObject({ status: 200 });
  }
  expect(back.db.get(`/contas/${ana.id}`)).toMatchObject({ usuario: 'ana' });
  expect(back.db.get('/usuarios/ana')).toMatchObject({
    telefone: '+5551900000001',
    idContaTelefone: ana.id,
    termosUso: { dataAceitacao: expect.any(Date), device: { modelo: 'x' } },
  });
  expect(back.db.get('/permissoes/ana')).toEqual({
    usuario: 'ana',
    administradorGeral: false,
    estabelecimentos: {},
  });

  const dataAtualizacao = new Date('2099-01-01T12:00:00Z');
  await back.db.commit([{ set: '/configuracoes/termosUso', value: { dataAtualizacao } }]);
  // Without `versao` the date of acceptance is the later of now and the change of the terms, here
  // the change, which lies far ahead. With an older `versao`, as below, that older date is kept,
  // so the newer terms remain to be accepted.
  await back.call('salvarAceitacaoTermosUso', { termosUso: {} }, ana.token);
  expect(back.db.get('/usuarios/ana')).toMatchObject({
    termosUso: { dataAceitacao: dataAtualizacao },
  });
  const versao = '2098-01-01T12:00:00.000Z';
  await back.call('salvarAceitacaoTermosUso', { termosUso: { versao } }, ana.token);
  expect(back.db.get('/usuarios/ana'), 'newer terms came meanwhile').toMatchObject({
    termosUso: { dataAceitacao: new Date(versao) },
  });

  const eve = await signIn('+5551900000002');
  const asAna = { usuario: cadastro('ana', 'Eve') };
  expect((await back.call('salvarCadastro', asAna, eve.token)).status).toBe(400);
  // The token is valid but belongs to Eve, while the id is Ana's: both have to name the same
  // identity.
  const stolen = { usuario: cadastro('eve'), telefone: { id: ana.id, token: eve.token } };
  expect((await back.call('salvarCadastro', stolen, eve.token)).status).toBe(400);
  expect((await back.call('atualizarCadastro', { id: 'ana', nome: 'Eve' }, eve.token)).status).toBe(
    400,
  );

  // What an establishment keeps under an id belongs to somebody, also when no account has it.
  await back.db.commit([
    { set: '/estabelecimentos/e', value: { id: 'e' } },
    { set: '/estabelecimentos/e/administradores/left', value: { usuario: 'left' } },
    { set: '/estabelecimentos/e/clientes/5551900000009', value: { usuario: '5551900000009' } },
  ]);
  // The first two ids are found below the establishment. The third is stored nowhere and is
  // refused for its leading plus alone.
  for (const id of ['left', '5551900000009', '+5551900000010']) {
    expect((await back.call('salvarCadastro', { usuario: cadastro(id) }, eve.token)).status).toBe(
      400,
    );
  }

  const change = { id: 'ana', nome: 'Ana B. Souza', telefone: '+5551911111111', foto: null };
  await back.call('atualizarCadastro', change, ana.token);
  expect(back.db.get('/usuarios/ana')).toMatchObject({
    nome: 'Ana B. Souza',
    telefone: '+5551900000001',
    idContaTelefone: ana.id,
  });

  // Establishments take it over: their staff could not open a file with such a birthday.
  const address = {
    endereco: 'Rua A, 1',
    localizacao: null,
    pontoReferencia: null,
    completo: null,
  };
  const told = { diaMesAniversario: '05/03', anoNascimento: null, localizacao: address };
  await back.call('atualizarCadastro', told, ana.token);
  // Values of the wrong kind count as missing, so the update must leave what the call before it
  // stored.
  const wrong = { diaMesAniversario: { a: 1 }, anoNascimento: [], localizacao: { endereco: {} } };
  await back.call('atualizarCadastro', { ...wrong, foto: 5 }, ana.token);
  expect(back.db.get('/usuarios/ana')).toMatchObject({ ...told, foto: null });

  // Each start of the app looks the account up.
  const long = new Date(0);
  // Signing up has just set the last access, and it is renewed only after an hour, so it is moved
  // back first.
  await back.db.commit([{ update: '/usuarios/ana', value: { dataUltimoAcesso: long } }]);
  await back.identity('lookup', { idToken: ana.token });
  expect(back.db.get('/usuarios/ana')).not.toMatchObject({ dataUltimoAcesso: long });

  const file = '/estabelecimentos/e/clientes/ana';
  // The file holds another number than the profile. Deleting the account has to write the sign-in
  // number into it, since the profile that links the two disappears.
  const blocked = { telefone: '+5551911111111', bloqueio: { ativo: true } };
  await back.db.commit([{ set: file, value: blocked }]);
  expect((await back.call('excluirCadastro', {}, ana.token)).status).toBe(200);
  expect(back.db.get(file), 'under this phone she comes back').toMatchObject({
    telefone: '+5551900000001',
  });
  const left = [`/contas/${ana.id}`, '/usuarios/ana', '/permissoes/ana'];
  expect(left.map((path) => back.db.get(path))).toEqual([null, null, null]);
  // The token outlives the account it was issued for, but no longer opens a session.
  expect((await back.call('excluirCadastro', {}, ana.token)).status).toBe(401);
});

test('who is registered under another identity is led to that one', async () => {
  const old = await signIn('+5551900000003');
  await back.call('salvarCadastro', { usuario: cadastro('bia') }, old.token);
  const asking = await signIn('+5551900000004');
  const ask = () => back.call('verificarUsuarioCadastrado', { idToken: asking.token });
  expect((await ask()).body).toEqual({ result: null });

  // Gives the profile the number of the second identity while its account mapping still points to
  // the first. The lookup by phone now finds it, answers with a token for the first identity and
  // ends the one that asked.
  await back.db.commit([{ update: '/usuarios/bia', value: { telefone: '+5551900000004' } }]);
  const { body } = await ask();
  const session = await back.identity('signInWithCustomToken', { token: body['result'] });
  expect(session.body['localId']).toBe(old.id);
  expect(back.server.identity.session(asking.token)).toBeNull();
});
