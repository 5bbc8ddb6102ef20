/*
 * Checks, against a running test server, that push tokens follow the current user of a phone and
 * that the staff's report of sent notifications respects rights, age and time zone. One server
 * serves both tests and nothing is reset in between, so they work on different collections. The
 * second test is a sequence: its later expectations build on the roles, permissions and deletions
 * committed before.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PermissoesProfissional } from '../../src/app/core/enums/profissional';
import { startTestServer, type TestServer } from '../testing/server';
import type { Data } from '../types';

let back: TestServer;
// void makes the hook resolve to nothing, since Vitest would treat a returned function as a
// teardown.
beforeAll(async () => void (back = await startTestServer()));
afterAll(() => back.stop());

test('a phone that changes hands gets the pushes of its new user alone', async () => {
  const { db } = back;
  const register = (id: string, usuario: string, token: string) =>
    db.commit([{ set: `/notificacoes/info/tokens/${id}`, value: { id, usuario, token } }]);
  await register('1', 'ana', 'phone');
  await register('2', 'ana', 'tablet');
  await register('3', 'ana', 'phone');
  // Bia now holds the token 'phone', so both of Ana's entries for it go, while her tablet has
  // another token and stays. Ana's own second registration had removed nothing, because the
  // trigger spares entries of the same user.
  await register('4', 'bia', 'phone');
  expect(db.list<Data>('/notificacoes/info/tokens').map(({ id }) => id)).toEqual(['2', '4']);
});

test('the report lists what clients were sent lately, on the wall clock, to those of the staff who may see it', async () => {
  const { db, identity, post, project, server } = back;
  const uid = await server.identity.accountByPhone(project, '+5551911110001');
  const roles = (value: Data) => ({
    set: '/permissoes/ana',
    value: { usuario: 'ana', estabelecimentos: { loja: value } },
  });
  const DAY = 24 * 60 * 60 * 1000;
  const today = new Date().toISOString().slice(0, 10);
  // 15:00 UTC is 11:00 in Manaus, on the same calendar day, which is where the expected T11:00:00
  // comes from.
  const noon = new Date(`${today}T15:00:00Z`).getTime();
  const sent = (id: string, tipo: string, daysAgo = 0) => ({
    set: `/notificacoes/metodos/aplicativo/${id}`,
    value: {
      id,
      tipo,
      titulo: 'T',
      conteudo: 'C',
      usuario: 'bia',
      estabelecimento: 'loja',
      data: new Date(noon - daysAgo * DAY),
      info: { id: 'a' },
    },
  });
  // Of the three notifications the report should show just the first: the second is of a kind
  // meant for staff, and the third is 92 days old.
  await db.commit([
    { set: `/contas/${uid}`, value: { usuario: 'ana' } },
    { set: '/estabelecimentos/loja', value: { id: 'loja', fusoHorario: 'America/Manaus' } },
    { set: '/estabelecimentos/loja/clientes/bia', value: { nome: 'Bia', telefone: '+5551' } },
    sent('1', 'Situação do Agendamento'),
    sent('2', 'NOVO_AGENDAMENTO'),
    sent('old', 'Situação do Agendamento', 92),
    {
      set: '/estabelecimentos/loja/agendamentos/a',
      value: { usuario: 'bia', situacao: 'Confirmado' },
    },
    roles({ cliente: true }),
  ]);
  const { body } = await identity('signInWithCustomToken', {
    token: server.identity.customToken(project, uid),
  });
  const report = (metodo: string) =>
    post(`/api/n/relatorio/${body['idToken']}`, { e: 'loja', metodo });

  // Refused twice for different reasons: first Ana is merely a client of the establishment, then
  // she works there but lacks the permission.
  expect((await report('Aplicativo')).status).toBe(400);
  await db.commit([roles({ profissional: true })]);
  expect((await report('Aplicativo')).status).toBe(400);
  const allow = (...permissoes: PermissoesProfissional[]) =>
    db.commit([{ set: '/estabelecimentos/loja/profissionais/ana', value: { permissoes } }]);
  await allow(PermissoesProfissional.notificacoesPodeVisualizarRelatorio);
  // The phone number is stored but comes back as null, because seeing it takes a permission of its
  // own, which is granted further down.
  expect((await report('Aplicativo')).body).toEqual([
    {
      id: '1',
      tipo: 'Situação do Agendamento',
      titulo: 'T',
      conteudo: 'C',
      info: { id: 'a' },
      data: `${today}T11:00:00`,
      dataVisualizacao: null,
      cliente: { nome: 'Bia', telefone: null },
    },
  ]);
  // What she need not read any more was sent all the same.
  await db.commit([{ delete: '/estabelecimentos/loja/agendamentos/a' }]);
  // Bia's inbox is empty, yet the report still names her: withdraw stores a client's notice again
  // with usuario null and her id in cliente.
  expect(db.list('/notificacoes/metodos/aplicativo', ['usuario', '==', 'bia'])).toEqual([]);
  expect((await report('Aplicativo')).body).toMatchObject([{ cliente: { nome: 'Bia' } }]);
  const { value } = sent('3', 'Notificação Avulsa');
  const delivery = { status: '0', dataStatus: value.data, respostas: ['Ok!'] };
  await db.commit([{ set: '/notificacoes/metodos/whatsapp/3', value: { ...value, ...delivery } }]);
  // Setting the document replaces the list, so the permission for the report has to be given again
  // beside the new one.
  await allow(
    PermissoesProfissional.notificacoesPodeVisualizarRelatorio,
    PermissoesProfissional.clientesPodeVisualizarTelefone,
  );
  expect((await report('Whatsapp')).body).toMatchObject([
    {
      id: '3',
      status: '0',
      dataStatus: `${today}T11:00:00`,
      respostas: ['Ok!'],
      cliente: { telefone: '+5551' },
    },
  ]);
});
