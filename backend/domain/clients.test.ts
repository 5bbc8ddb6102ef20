/*
 * Checks how the files of clients and pets keep in step with what names them: moves to another
 * phone, shown names, messages and monthly counts. The tests share one server and its database, so
 * each calls `shop` for an establishment of its own. They write documents straight to the
 * database, as a device would, or call a server function with somebody's token. Then they read the
 * stored documents right after the awaited commit, so what the triggers write must be there by
 * then.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { FormatoFidelizacao } from '../../src/app/core/enums/fidelizacao';
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import { startTestServer, type TestServer } from '../testing/server';
import type { Data } from '../types';

let back: TestServer;
beforeAll(async () => void (back = await startTestServer()));
afterAll(() => back.stop());

/**
 * All the documents go into one commit, so a trigger sees them together. Where a test needs one
 * state to stand before the next, it calls this twice.
 */
const set = (documents: Record<string, Data>) =>
  back.db.commit(Object.entries(documents).map(([path, value]) => ({ set: path, value })));
const message = ({ body }: { body: Data }) => (body['error'] as Data | undefined)?.['message'];
const allowed = { permissoes: ['Clientes - Pode atualizar telefone'] };

/**
 * Goes up with each shop, so the ids `loja1`, `loja2` and so on keep the tests from meeting each
 * other's documents in the shared database.
 */
let shops = 0;
async function shop() {
  const e = `loja${++shops}`;
  const path = `/estabelecimentos/${e}`;
  const member = await back.person({ [e]: { profissional: true } });
  await set({
    [path]: { id: e, nome: 'Loja', fusoHorario: 'America/Sao_Paulo' },
    [`${path}/profissionais/${member.id}`]: { usuario: member.id, ...allowed },
  });
  // Acts as the shop's own member, who holds the permission in `allowed`, unless a test passes
  // another token to see the call refused. `telefoneNovo` is unknown so that unreadable values can
  // be sent too.
  const move = (usuario: string, telefoneNovo: unknown, token = member.token) =>
    back.call('atualizarTelefoneCliente', { estabelecimento: e, usuario, telefoneNovo }, token);
  return { e, path, member, move };
}

const OLD = '+5551988880001';
const NEW = '+5551988880002';
const LAST = '+5551988880009';

test('with a new phone a file moves, with everything that names it', async () => {
  const { e, path, move } = await shop();
  const picture = (doc: string) => ({ id: 'i', doc, caminho: `${doc}/i.jpeg`, url: '/i' });
  const assessment = (client: string) => `${path}/clientes/${client}/avaliacoes/a`;
  // One document for each way of naming a client: `usuario`, `cliente`, or a place in the list
  // `responsaveis`. The other keeper, `outro`, must come through the move unchanged.
  const references = {
    'agendamentos/1': { usuario: OLD },
    'lancamentos/1': { cliente: OLD },
    'prontuariosAtendimento/1': { cliente: OLD },
    'restaurante/pedidos/realizados/1': { cliente: OLD },
    'comandas/1': { cliente: OLD },
    'pets/1': { nome: 'Rex', responsaveis: ['outro', OLD] },
  };
  // These paths begin with a slash because they lie outside the shop. The loop further down tells
  // them from the references by it, and they get the field `estabelecimento` when stored, since
  // the move looks for them by shop.
  const messages = {
    '/notificacoes/info/configuracoes/r': { clientes: ['outro', OLD] },
    '/notificacoes/metodos/whatsapp/sent': { usuario: OLD },
    '/notificacoes/info/pendentes/night': { usuario: OLD },
  };
  await set({
    [`${path}/clientes/${OLD}`]: { usuario: OLD, nome: 'Ana', telefone: OLD, cpf: '1' },
    [assessment(OLD)]: { id: 'a', imagens: { 0: picture(assessment(OLD)) } },
    '/imagens/i': picture(assessment(OLD)),
    ...Object.fromEntries(Object.entries(references).map(([id, one]) => [`${path}/${id}`, one])),
    ...Object.fromEntries(
      Object.entries(messages).map(([id, one]) => [id, { ...one, estabelecimento: e }]),
    ),
  });

  // Asked again because the answer was lost, it is the same move.
  for (let i = 0; i < 2; i++) {
    // In the second round the file at OLD is gone. The call then finds the noted move from OLD to
    // NEW and a file at NEW, and gives the same answer instead of saying that the client doesn't
    // exist.
    expect((await move(OLD, NEW)).body).toEqual({ result: { novoCliente: NEW } });
  }
  expect(back.db.get(`${path}/clientes/${OLD}`)).toBeNull();
  expect(back.db.ids(`${path}/clientes/${OLD}/avaliacoes`)).toEqual([]);
  // `nomePets` was never written here: the trigger on pets put it into the file when Rex was
  // stored, and the move carried it along.
  expect(back.db.get(`${path}/clientes/${NEW}`)).toMatchObject({
    usuario: NEW,
    nome: 'Ana',
    telefone: NEW,
    cpf: '1',
    nomePets: 'Rex',
  });
  // Only `doc` follows the move. `caminho` still holds the former number because the picture
  // itself stays where it was stored; rewriting it would point to nothing.
  expect(back.db.get(assessment(NEW))).toMatchObject({
    imagens: { 0: { doc: assessment(NEW), caminho: `${assessment(OLD)}/i.jpeg` } },
  });
  expect(back.db.get('/imagens/i')).toMatchObject({ doc: assessment(NEW) });
  // The expected state is the first one with OLD replaced by NEW wherever it stands. Matching is
  // partial, since triggers add fields such as `nomeResponsaveis`, and `id` names the document
  // when one fails.
  for (const [id, before] of Object.entries({ ...references, ...messages })) {
    const after = JSON.parse(JSON.stringify(before).replaceAll(OLD, NEW));
    expect(back.db.get(id.startsWith('/') ? id : `${path}/${id}`), id).toMatchObject(after);
  }

  // A receptionist had the booking's dialog open all the time, and the client moves on.
  expect((await move(NEW, LAST)).status).toBe(200);
  // All three still name the first phone, two moves behind. `movedTo` has to follow the chain from
  // OLD to NEW to LAST, as it stops only at an id that has a file. For `outro` no move is noted,
  // so that keeper stays, and in its place.
  await set({
    [`${path}/agendamentos/2`]: { usuario: OLD },
    [`${path}/pets/2`]: { responsaveis: [OLD, 'outro'] },
    [`${path}/clientes/${OLD}/avaliacoes/b`]: { id: 'b', diagnostico: 'Lombalgia' },
  });
  expect(back.db.get(`${path}/agendamentos/2`)).toMatchObject({ usuario: LAST });
  expect(back.db.get(`${path}/pets/2`)).toMatchObject({ responsaveis: [LAST, 'outro'] });
  expect(back.db.get(`${path}/clientes/${LAST}/avaliacoes/b`)).toMatchObject({ id: 'b' });
  expect(back.db.ids(`${path}/clientes/${OLD}/avaliacoes`)).toEqual([]);
  // A device without a connection sends what was changed, and no more.
  await set({ [`${path}/clientes/${OLD}/avaliacoes/b`]: { id: 'b', queixaPrincipal: 'Dor' } });
  // The first write of `b` was moved and deleted at the old path, so this one arrives there
  // without `diagnostico`. The move lays it over what already stands at the target; replacing the
  // target would lose the diagnosis.
  expect(back.db.get(`${path}/clientes/${LAST}/avaliacoes/b`)).toEqual({
    id: 'b',
    diagnostico: 'Lombalgia',
    queixaPrincipal: 'Dor',
  });
  // Somebody else has the first number by now.
  await set({ [`${path}/clientes/${OLD}`]: { usuario: OLD, nome: 'Caio' } });
  await set({ [`${path}/agendamentos/3`]: { usuario: OLD } });
  // A file stands at OLD again, so `movedTo` stops before it looks at the noted moves. Otherwise
  // Caio's bookings would go to the client who had the number before him.
  expect(back.db.get(`${path}/agendamentos/3`)).toMatchObject({ usuario: OLD });
});

test('who has the app keeps the file where it is; a taken or unreadable phone is refused', async () => {
  const { e, path, move } = await shop();
  const file = (usuario: string, value: Data) => ({
    [`${path}/clientes/${usuario}`]: { usuario, ...value },
  });
  await set({
    ...file('perfil', { nome: 'Ana', dataUltimoAcesso: new Date() }),
    ...file(OLD, { nome: 'Bia' }),
    ...file(NEW, { nome: 'Caio' }),
  });
  // With `dataUltimoAcesso` the id is not the phone, so only the field `telefone` changes. The
  // call returns before it looks for a file at the new number, which is why NEW passes here
  // although Caio's file has that id.
  expect((await move('perfil', NEW)).body).toEqual({ result: { novoCliente: 'perfil' } });
  expect(back.db.get(`${path}/clientes/perfil`)).toMatchObject({ nome: 'Ana', telefone: NEW });

  const stranger = await back.person({ [e]: { cliente: true } });
  const limited = await back.person({ [e]: { profissional: true } });
  // Each case fails for one reason only: the number ending in 3 is readable and free, so what
  // refuses there is the missing file or the missing permission. `limited` has the same role as
  // the member, but gets no document with `permissoes` here.
  for (const [answer, reason] of [
    [await move(OLD, NEW), 'Este telefone já está no cadastro de Caio!'],
    [await move(OLD, null), 'Informe um número de telefone válido!'],
    [await move('ninguem', '+5551988880003'), 'Este cliente não existe mais!'],
    [await move(OLD, '+5551988880003', stranger.token), /permissão/],
    [await move(OLD, '+5551988880003', limited.token), /permissão/],
  ] as const) {
    expect(answer.status).not.toBe(200);
    expect(message(answer)).toMatch(reason);
  }
  // An exact comparison, so that a refused move which had already written a field would show.
  expect(back.db.get(`${path}/clientes/${OLD}`)).toEqual({ usuario: OLD, nome: 'Bia' });
});

test('with a new phone what was paid with cashback stays paid, and a late window spends what is left', async () => {
  const { path, move } = await shop();
  const orders = `${path}/restaurante/pedidos/realizados`;
  const order = (pontos: number) => ({
    cliente: OLD,
    dataCadastro: new Date(),
    situacao: 'Confirmado',
    valor: 30,
    itens: { 1: { id: '1', valor: 30 } },
    fidelizacao: { pontos },
  });
  // The 60 points have to be stored before anything spends them, hence a commit of their own. The
  // client needs a file as well, or there would be nothing to move.
  await set({
    [path]: { funcionalidades: [Funcionalidades.fidelizacao] },
    [`${path}/config/fidelizacao`]: { formato: FormatoFidelizacao.Cashback },
    [`${path}/clientes/${OLD}`]: { usuario: OLD },
    [`${orders}/earned`]: { ...order(60), valorPago: 30 },
  });
  const visit = { usuario: OLD, data: '2030-01-07', inicio: '10:00', dataCadastro: new Date() };
  await set({
    [`${orders}/paid`]: order(-30),
    [`${path}/agendamentos/owed`]: { ...visit, fidelizacao: { pontos: -10 } },
  });
  await move(OLD, NEW);
  // Names the former phone on purpose. The order must first find its way to NEW and then be paid
  // from that client's balance: 60 earned, less 30 for `paid` and 10 for `owed`, leaves 20.
  await set({ [`${orders}/late`]: order(-30) });
  const paid = { cliente: NEW, fidelizacao: { pontos: -30 }, valorPago: 30, quitado: true };
  expect(back.db.get(`${orders}/paid`)).toMatchObject(paid);
  expect(back.db.get(`${path}/agendamentos/owed`)).toMatchObject({ fidelizacao: { pontos: -10 } });
  // It asked for 30 and gets the 20 that are left, so `pontos` is cut to -20 and the order is not
  // settled.
  expect(back.db.get(`${orders}/late`)).toMatchObject({
    ...paid,
    fidelizacao: { pontos: -20 },
    valorPago: 20,
    quitado: false,
  });
});

test('clients and pets show each other’s present names', async () => {
  const { path } = await shop();
  // Pet 1 lists Bia's id before Ana's, while the names are expected in alphabetical order. The
  // keeper `../x` adds no name.
  await set({
    [`${path}/clientes/a`]: { usuario: 'a', nome: 'Ana' },
    [`${path}/clientes/b`]: { usuario: 'b', nome: 'Bia' },
    [`${path}/pets/1`]: { id: '1', nome: 'Thor', responsaveis: ['b', 'a', '../x'] },
    [`${path}/pets/2`]: { id: '2', nome: 'Mel', responsaveis: ['a'] },
  });
  const names = () =>
    ['clientes/a', 'clientes/b', 'pets/1', 'pets/2'].map((id) => {
      const { nomePets, nomeResponsaveis } = back.db.get(`${path}/${id}`) ?? {};
      return nomePets ?? nomeResponsaveis ?? null;
    });
  expect(names()).toEqual(['Mel, Thor', 'Thor', 'Ana, Bia', 'Ana']);
  // Both directions change in one commit. The stale `nomePets` sets off the trigger on clients,
  // which works the names out again, and Bia loses hers because the trigger on pets looks at the
  // keepers before the change as well as after it.
  await back.db.commit([
    { update: `${path}/clientes/a`, value: { nome: 'Ana Lima', nomePets: 'velho' } },
    { update: `${path}/pets/1`, value: { nome: 'Thor II', responsaveis: ['a'] } },
  ]);
  expect(names()).toEqual(['Mel, Thor II', null, 'Ana Lima', 'Ana Lima']);

  // Whoever enters pets without end makes no file that nobody can load.
  const many = Array.from({ length: 300 }, (_, i) => [
    `${path}/pets/x${i}`,
    { nome: 'x'.repeat(1000), responsaveis: ['a'] },
  ]);
  await set(Object.fromEntries(many));
  // 300 names of 1000 characters would make some 300,000. `namesOf` takes at most 100 pets, and
  // the joined text ends at 2000 characters.
  expect(names()[0]).toHaveLength(2000);
});

test('a pet whose name the staff types with a booking gets a file, once', async () => {
  const { path } = await shop();
  const visit = (id: string, cliente: Data) => ({
    set: `${path}/agendamentos/${id}`,
    value: { id, usuario: 'ana', pet: null, cliente },
  });
  const rex = { nome: null, telefone: null, pet: 'Rex' };
  // Monday and Tuesday come in one commit, when no pet is stored yet: `firstPets` remembers the
  // file that it made for the first and gives it to the second.
  await back.db.commit([
    { set: `${path}/clientes/ana`, value: { nome: 'Ana' } },
    visit('monday', rex),
    visit('tuesday', rex),
  ]);
  // By now the pet is stored, so it is found among the client's pets by its name.
  await back.db.commit([visit('later', { ...rex, nome: 'Ana L.' })]);
  const [pet, ...others] = back.db.list(`${path}/pets`);
  expect(others).toEqual([]);
  expect(pet).toMatchObject({ nome: 'Rex', responsaveis: ['ana'], nomeResponsaveis: 'Ana' });
  const named = ['monday', 'tuesday', 'later'].map((id) => {
    const { pet, cliente } = back.db.get(`${path}/agendamentos/${id}`)!;
    return [pet, cliente];
  });
  const { id } = pet;
  // A typed name of the client is kept and only `pet` is cleared. Without one nothing is left to
  // say, and `cliente` becomes null.
  expect(named).toEqual([
    ...[id, id].map((one) => [one, null]),
    [id, { nome: 'Ana L.', telefone: null, pet: null }],
  ]);
});

test('messages are read by the other side; counts follow, also on what they are about', async () => {
  const { db } = back;
  const { e, path, member } = await shop();
  const [client, other] = [await back.person(), await back.person({ [e]: { cliente: true } })];
  const general = await back.person({}, true);
  const file = `${path}/clientes/${client.id}`;
  const about = (id: string) => ({ tipo: 'agendamento', id });
  await set({
    [file]: { usuario: client.id, nome: 'Ana', dataUltimoAcesso: new Date() },
    [`${path}/agendamentos/1`]: { usuario: client.id, agendas: ['x'] },
    [`${path}/agendamentos/2`]: { usuario: 'outro' },
    [`${path}/administradores/chefe`]: { usuario: 'chefe' },
  });
  // The id also sets the time, in seconds from now, so message 3 is the latest although it is
  // written before message 2.
  const write = (id: string, usuario: string, ref: Data | null = null) =>
    set({
      [`${file}/mensagens/${id}`]: {
        id,
        usuario,
        mensagem: `Texto ${id}`,
        ref,
        dataVisualizacao: null,
        dataCadastro: new Date(Date.now() + Number(id) * 1000),
      },
    });
  await write('1', client.id, about('1'));
  await write('3', member.id, about('1'));
  await write('2', client.id, about('2'));
  // The last two values are the booking's counts of unread messages: first those waiting for the
  // shop, then those waiting for the client.
  const shown = () => [
    db.get(file)?.['ultimaMensagem'],
    db.get(file)?.['mensagensNovasParaEstabelecimento'],
    ...Object.values(db.get<Record<string, Data>>(`${path}/agendamentos/1`)?.['mensagens'] ?? {}),
  ];
  expect(shown()).toEqual(['Texto 3', true, 1, 1]);
  // A reference to somebody else's booking is none.
  expect(db.get(`${path}/agendamentos/2`)).not.toHaveProperty('mensagens');
  expect(
    db
      .list<Data>('/notificacoes/metodos/aplicativo', ['estabelecimento', '==', e])
      .map(({ usuario, titulo, conteudo }) => `${usuario}: ${titulo}, ${conteudo}`)
      .sort(),
  ).toEqual(['chefe: Ana, Texto 1', 'chefe: Ana, Texto 2', `${client.id}: Loja, Texto 3`]);

  // A chat shows the latest messages only: the first one is not among them.
  const read = ({ token }: { token: string }) =>
    back.call(
      'setarVisualizacaoMensagens',
      { estabelecimento: e, cliente: client.id, mensagens: ['2', '3', 'x'] },
      token,
    );
  expect((await read(other)).status).not.toBe(200);
  expect((await read(general)).status).not.toBe(200);
  expect(shown()).toEqual(['Texto 3', true, 1, 1]);
  await read(member);
  // Message 1 was not in the call, and yet its count falls to 0: reading the later ones covers it.
  // The client's own count stays until the client reads.
  expect(shown()).toEqual(['Texto 3', false, 0, 1]);
  await read(client);
  expect(shown()).toEqual(['Texto 3', false, 0, 0]);
  const [bell] = db.list<Data>('/notificacoes/metodos/aplicativo', ['usuario', '==', client.id]);
  expect(bell['dataVisualizacao']).toBeInstanceOf(Date);

  // A form that was open since before writes back what it had read.
  await db.commit([
    { update: file, value: { ultimaMensagem: 'velha', mensagensNovasParaEstabelecimento: true } },
  ]);
  expect(shown()).toEqual(['Texto 3', false, 0, 0]);
});

test('who writes for the first time gets a file, without which no list would show the conversation', async () => {
  const { db } = back;
  const { e, path, member } = await shop();
  const [asking, silent] = [await back.person(), await back.person()];
  const write = (client: string, usuario: string) =>
    set({
      [`/usuarios/${client}`]: { id: client, nome: 'Pedro' },
      [`${path}/administradores/chefe`]: { usuario: 'chefe' },
      [`${path}/clientes/${client}/mensagens/1`]: {
        usuario,
        mensagem: 'Abrem sábado?',
        dataCadastro: new Date(),
      },
    });
  await write(asking.id, asking.id);
  expect(db.get(`${path}/clientes/${asking.id}`)).toMatchObject({
    nome: 'Pedro',
    ultimaMensagem: 'Abrem sábado?',
    mensagensNovasParaEstabelecimento: true,
  });
  const [told] = db.list<Data>('/notificacoes/metodos/aplicativo', ['estabelecimento', '==', e]);
  expect(told).toMatchObject({ usuario: 'chefe', titulo: 'Pedro' });

  await write(silent.id, member.id);
  // Only a client's message makes a file; one from the staff leaves none behind.
  expect(db.get(`${path}/clientes/${silent.id}`)).toBeNull();
});

test('records and assessments are counted by month, for the client where the clinic shows them', async () => {
  const { e, path, member } = await shop();
  const client = await back.person();
  // The first moment is already January in UTC, at 02:30, but still December in the shop's time
  // zone, by which the months are counted.
  const moments = ['2026-12-31T23:30:00-03:00', '2026-12-01T12:00:00Z', '2027-01-02T12:00:00Z'];
  await set({
    [`${path}/agendamentos/0`]: { usuario: client.id },
    ...Object.fromEntries(
      moments.flatMap((moment, i) => [
        [`${path}/prontuariosAtendimento/${i}`, { cliente: client.id, data: new Date(moment) }],
        [`${path}/clientes/${client.id}/avaliacoes/${i}`, { dataAvaliacao: new Date(moment) }],
      ]),
    ),
    [`${path}/prontuariosAtendimento/x`]: { cliente: 'outro', data: new Date() },
  });
  const ask = async (kind: string, { token }: { token: string }) => {
    const answer = await fetch(`${back.url}/api/${kind}/${e}/${client.id}/${token}`);
    return answer.ok ? answer.json() : null;
  };
  for (const kind of ['prontuarios', 'avaliacoes']) {
    expect(await ask(kind, member)).toEqual({
      quantidade: 3,
      meses: [
        { mes: '2027-01', quantidade: 1, [kind]: ['2'] },
        { mes: '2026-12', quantidade: 2, [kind]: ['0', '1'] },
      ],
    });
    // The staff see both kinds at once. The client is refused until the shop turns on the setting
    // below, and that opens the records only, not the assessments.
    expect(await ask(kind, client)).toBeNull();
  }
  await back.db.commit([
    {
      update: path,
      value: { funcionalidades: ['Clínicas - Mostrar Prontuários dos Clientes'] },
    },
  ]);
  expect(await ask('prontuarios', client)).toMatchObject({ quantidade: 3 });
  expect(await ask('avaliacoes', client)).toBeNull();

  const marked = () => back.db.get(`${path}/agendamentos/0`)?.['prontuarioAtendimento'];
  expect(marked()).toBe(true);
  await back.db.commit([{ delete: `${path}/prontuariosAtendimento/0` }]);
  // Records 1 and 2 of the same client remain, so the mark follows the record with the booking's
  // own id.
  expect(marked()).toBe(false);
});
