/*
 * Exercises booking from the customer's form to the stored record, through a running test server
 * and its database. Each test creates its own establishment with shop, builds what the app would
 * send with form, and submits it with book. Staff actions are written straight into the database,
 * so the server's reactions to stored changes are covered as well. The tests share one server, and
 * separate establishment ids and new people keep their data apart.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PermissoesProfissional } from '../../src/app/core/enums/profissional';
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import type { OpcaoServico } from '../../src/app/core/establishment/servico.model';
import { buscarHorarios } from '../../src/app/scheduling/slots.rules';
import { startTestServer, type TestServer } from '../testing/server';
import type { Data, Write } from '../types';
import { addDays, clockOf } from './clock';

/**
 * Started once for all tests in here. Nothing is emptied between them, so a query on a collection
 * outside the establishment has to be narrowed to a person or an establishment.
 */
let back: TestServer;
beforeAll(async () => void (back = await startTestServer()));
afterAll(() => back.stop());

const person = (roles?: Data) => back.person(roles);

/**
 * Gives each establishment an id of its own, also when one test creates two.
 */
let shops = 0;
/** Two barbers, open every day from 09:00 to 12:00 on a clock two hours behind that of São Paulo. */
async function shop(settings: Data = {}, ...more: ((path: string) => Write)[]) {
  const e = `loja${++shops}`;
  const path = `/estabelecimentos/${e}`;
  // The two durations differ on purpose. The agenda is held for 45 minutes while the client is
  // told 30, so a cut at 09:00 ends at 09:30 for the client and the next one can start at 09:45.
  const service = (id: string, value: Data) => ({
    set: `${path}/servicos/${id}`,
    value: {
      id,
      nome: id,
      idServicoPai: null,
      ativo: true,
      publico: true,
      valor: 50,
      duracao: '00:45',
      duracaoCliente: '00:30',
      agendas: ['a', 'b'],
      ...value,
    },
  });
  // The extra writes come last in the same commit, so they can update or replace the agendas and
  // services set before them.
  await back.db.commit([
    {
      set: path,
      value: {
        id: e,
        nome: e,
        fusoHorario: 'America/Rio_Branco',
        situacoesCobranca: ['Confirmado'],
        limiteAgendamentosConfirmacaoAutomatica: 2,
        mostrarBotaoCancelamento: 6,
        ...settings,
        funcionalidades: [
          Funcionalidades.agendamentos,
          ...((settings['funcionalidades'] as string[] | undefined) ?? []),
        ],
      },
    },
    ...['a', 'b'].map((id) => ({
      set: `${path}/agenda/${id}`,
      value: { id, nome: id, ativa: true, tamanhoAgenda: 5 },
    })),
    {
      set: `${path}/horariosAtendimento/h`,
      value: {
        id: 'h',
        agendas: ['a', 'b'],
        dias: [0, 1, 2, 3, 4, 5, 6],
        inicio: '09:00',
        termino: '12:00',
      },
    },
    service('corte', {}),
    service('barba', { duracao: '00:30', agendas: ['b'] }),
    service('interno', { publico: false }),
    ...more.map((write) => write(path)),
  ]);
  // Today is taken from the establishment's clock, since the test machine may already be on
  // another date. Three days ahead lies inside the five that the agendas show.
  const { today } = clockOf(back.db.get(path));
  const day = addDays(today, 3);

  /** The booking form's value, as the app sends it. */
  const form = (id: string, inicio: string, ids = ['corte'], agenda?: string): Data => {
    // The options are read from the document that the server keeps, not made up here. A service
    // missing from it makes the form throw instead of sending half a request.
    const options = JSON.parse(
      String(back.db.get(`${path}/opcoes/servicos`)!['opcoes']),
    ) as OpcaoServico[];
    const servicos = ids.map((valor) => {
      const option = options.find((one) => one.valor === valor)!;
      return { ...option, extras: { ...option.extras!, agenda } };
    });
    // Twelve quarter hours from 09:00 to 11:45: for i = 5 the hour is 9 + 1 and the minutes are
    // the second entry, which gives 10:15.
    const free = Array.from({ length: 12 }, (_, i) => ({
      horario: `${String(9 + Math.floor(i / 4)).padStart(2, '0')}:${['00', '15', '30', '45'][i % 4]}`,
    }));
    // Both agendas are presented as wholly free, whatever is booked by now. The form therefore
    // behaves like a page loaded earlier, and it is the server that has to refuse a time already
    // taken.
    const open = { fator: '00:15', horarios: free };
    const horario = buscarHorarios(servicos, { a: open, b: open }).find(
      ({ valor }) => valor === inicio,
    );
    // For a start that the rules do not offer, horario is undefined.
    return { id, estabelecimento: e, data: day, horario, servicos, valorPago: null, extras: {} };
  };
  const bookings = () => back.db.list<Data>(`${path}/agendamentos`);
  return { e, path, day, form, bookings };
}

const book = (who: { token: string }, value: Data) =>
  back.call('realizarAgendamento', value, who.token);
/**
 * Undefined after a success, which some tests use as their check that a call went through.
 */
const message = ({ body }: { body: Data }) => (body['error'] as Data | undefined)?.['message'];

test('a booking is stored as everybody reads it, and the staff hears of it', async () => {
  const [barber, client] = [await person(), await person()];
  const { path, form, bookings, day, e } = await shop({}, (p) => ({
    set: `${p}/profissionais/${barber.id}`,
    value: { usuario: barber.id, nome: 'B', agendas: ['b'] },
  }));
  // The price, the user and the admin flag are claims of the sender. The stored record must show
  // 50, the caller's own id and no admin field.
  const forged = {
    ...form('x1', '09:00', ['corte'], 'b'),
    valor: 1,
    usuario: 'outro',
    admin: true,
  };
  expect((await book(client, forged)).status).toBe(200);
  const [stored, ...others] = bookings();
  // Compared as a whole, so a second record fails the test, whatever it holds.
  expect(others).toEqual([]);
  expect(stored).toMatchObject({
    id: 'x1',
    estabelecimento: e,
    usuario: client.id,
    data: day,
    inicio: '09:00',
    termino: '09:30',
    duracao: '00:45',
    duracaoCliente: '00:30',
    etapas: null,
    agendas: ['b'],
    servicos: ['corte'],
    valor: 50,
    valorPago: null,
    extras: null,
    situacao: 'Confirmado',
    situacaoPagamento: 'Pendente',
    cobrado: true,
    realizado: true,
    quitado: false,
    // 09:00 in Rio Branco.
    dataHoraInicio: new Date(`${day}T14:00:00Z`),
    dataCadastro: expect.any(Date),
    dataAlteracaoCliente: expect.any(Date),
  });
  expect(stored).not.toHaveProperty('admin');
  // Who books is a client from then on, whose name the staff reads.
  expect(back.db.get(`${path}/clientes/${client.id}`)).toMatchObject({
    usuario: client.id,
    nome: back.db.get(`/usuarios/${client.id}`)!['nome'],
    dataUltimoAcesso: expect.any(Date),
  });
  // The free times of the day must already be recalculated when the call returns. The first is
  // 09:45 and not 09:30, because the agenda is held for the full duration.
  const free = JSON.parse(String(back.db.get(`${path}/agenda/b/dias/${day}`)!['horarios']));
  expect(free[0].horario).toBe('09:45');

  // Narrowed to the barber, because this collection is shared by the establishments of all tests.
  const inbox = back.db.list('/notificacoes/metodos/aplicativo', ['usuario', '==', barber.id]);
  expect(inbox).toMatchObject([
    { tipo: 'NOVO_AGENDAMENTO', estabelecimento: e, info: { id: 'x1', agenda: 'b' } },
  ]);
});

test('what waits for a confirmation is told to everybody who can give it, until one of them has', async () => {
  // Four roles: the barber has the agenda but no permission, the desk may confirm on the agendas
  // of others, the trainee may only book, and the administrator is added below by id.
  const [barber, desk, trainee, client] = [
    await person(),
    await person(),
    await person(),
    await person(),
  ];
  const member = (who: { id: string }, agendas: string[], permissoes: string[]) => (p: string) => ({
    set: `${p}/profissionais/${who.id}`,
    value: { usuario: who.id, agendas, permissoes },
  });
  // With a limit of 0 even the first booking waits for a confirmation.
  const { path, form, e } = await shop(
    { limiteAgendamentosConfirmacaoAutomatica: 0 },
    member(barber, ['b'], []),
    member(desk, [], [PermissoesProfissional.agendaPodeAtualizarSituacaoHorariosOutrasAgendas]),
    member(trainee, [], [PermissoesProfissional.agendaPodeAgendarHorarios]),
    (p) => ({ set: `${p}/administradores/chefe-${p.split('/')[2]}`, value: {} }),
  );
  expect((await book(client, form('espera', '09:00', ['corte'], 'b'))).status).toBe(200);
  // Notices stay in the collection after they are seen, so only those without a date of viewing
  // count here.
  const unseen = () =>
    back.db
      .list<Data>('/notificacoes/metodos/aplicativo', ['estabelecimento', '==', e])
      .filter(({ dataVisualizacao }) => !dataVisualizacao);
  const told = () =>
    unseen()
      .map(({ usuario }) => usuario)
      .sort();
  // The trainee is missing: being allowed to book does not mean being allowed to confirm.
  expect(told()).toEqual([barber.id, desk.id, `chefe-${e}`].sort());
  await back.db.commit([
    { update: `${path}/agendamentos/espera`, value: { situacao: 'Confirmado' } },
  ]);
  // The desk and the administrator were told only because they could answer. The barber keeps his
  // notice, since the visit is on his agenda.
  expect(told()).toEqual([barber.id]);

  // What he has not read by then he reads as it is.
  await back.call('cancelarAgendamento', { estabelecimento: e, id: 'espera' }, client.token);
  // Exactly one unread notice: the cancellation has taken the place of the new booking, so he does
  // not read both.
  expect(unseen()).toMatchObject([{ usuario: barber.id, tipo: 'AGENDAMENTO_CANCELADO' }]);
  await back.db.commit([
    { update: `${path}/agendamentos/espera`, value: { situacao: 'Confirmado' } },
  ]);
  // The visit is on again, and a cancellation not yet read would now be false.
  expect(unseen()).toEqual([]);
});

test('fifty customers press at the same moment: one booking, the others see why', async () => {
  const { form, bookings } = await shop();
  const clients = await Promise.all(Array.from({ length: 50 }, () => person()));
  // The calls start together and are awaited as a group, so they compete for one place on agenda
  // a.
  const answers = await Promise.all(
    clients.map((client, i) => book(client, form(`c${i}`, '10:00', ['corte'], 'a'))),
  );
  expect(bookings()).toHaveLength(1);
  const refused = answers.filter(({ status }) => status !== 200);
  expect(refused).toHaveLength(49);
  // The set folds the 49 messages into one, which shows that each loser hears the same reason and
  // none an internal error.
  expect(new Set(refused.map(message))).toEqual(
    new Set(['Este horário não está mais disponível, escolha outro horário!']),
  );
});

test('the same booking sent fifty times is one booking, and every call succeeds', async () => {
  // Three places at a time, so that a duplicate would find room. With a single place, the full
  // agenda would refuse it and hide a missing check of the id.
  const { form, bookings, path } = await shop({}, (p) => ({
    set: `${p}/agenda/a`,
    value: { id: 'a', nome: 'a', ativa: true, tamanhoAgenda: 5, atendimentosParalelos: 3 },
  }));
  const client = await person();
  const value = form('repetido', '09:00', ['corte'], 'a');
  const answers = await Promise.all(Array.from({ length: 50 }, () => book(client, value)));
  expect(new Set(answers.map(({ status }) => status))).toEqual(new Set([200]));
  expect(bookings()).toHaveLength(1);
  // A repeat must leave the record alone, its dates included, and not merely avoid creating a
  // second one.
  const stored = back.db.get(`${path}/agendamentos/repetido`);
  await book(client, value);
  expect(back.db.get(`${path}/agendamentos/repetido`)).toEqual(stored);
  // Under another id the agenda would still have room, but the customer has this visit already.
  expect((await book(client, { ...value, id: 'outro' })).status).toBe(400);
  // Nobody else learns or changes anything by the id.
  const stranger = await book(await person(), value);
  // The id exists but belongs to somebody else. The refusal must not give away the time of that
  // visit.
  expect([stranger.status, message(stranger)]).toEqual([400, expect.not.stringMatching(/09:00/)]);
});

test('another choice under the same id is refused, and the booking that exists is named', async () => {
  const client = await person();
  const { form, bookings, path, day } = await shop({}, (p) => ({
    set: `${p}/pets/rex`,
    value: { responsaveis: [client.id] },
  }));
  const value = {
    ...form('p', '09:00', ['corte'], 'a'),
    termosServicos: { dataAceitacao: '2026-01-01T12:00:00.000Z' },
  };
  expect((await book(client, value)).status).toBe(200);
  // Taken before the repeats, so that the comparison at the end covers all of them.
  const stored = bookings();
  // Accepted anew with each press.
  expect((await book(client, { ...value, termosServicos: null })).status).toBe(200);

  // Each entry differs from the first request in one respect: time, agenda, service, day, pet or
  // the person's name. Any one of these makes it another request.
  const others: Data[] = [
    form('p', '10:00', ['corte'], 'a'),
    form('p', '09:00', ['corte'], 'b'),
    form('p', '09:00', ['barba'], 'b'),
    { ...value, data: addDays(day, 1) },
    { ...value, pet: { valor: 'rex', label: 'Rex' } },
    { ...value, extras: { nomePessoa: 'Bia' } },
  ];
  for (const other of others) {
    // The message names 09:00, the time of the stored visit, also where 10:00 was asked for. The
    // customer learns what he really has.
    expect(message(await book(client, other))).toMatch(/pedido anterior foi recebido: .* às 09:00/);
  }
  expect(bookings()).toEqual(stored);

  // Once cancelled, the same request is no longer answered as a success, or the customer would
  // believe that the visit stands.
  await back.db.commit([{ update: `${path}/agendamentos/p`, value: { situacao: 'Cancelado' } }]);
  expect((await book(client, value)).status).toBe(400);
});

test('who did not choose the agenda gets another one that is free at the same time', async () => {
  // Agenda b is moved to another city first, which rules it out as a replacement for a.
  const { form, bookings, path } = await shop({}, (p) => ({
    update: `${p}/agenda/b`,
    value: { cidade: 'x' },
  }));
  const value = form('1', '09:00');
  // Without a chosen agenda the offer names the first free one, a. The later requests reuse this
  // value and so keep asking for a after it is taken.
  expect((value['horario'] as { extras: Data }).extras['agendas']).toEqual(['a']);
  expect((await book(await person(), value)).status).toBe(200);
  // In another city it is no substitute.
  expect((await book(await person(), { ...value, id: '2' })).status).toBe(400);
  await back.db.commit([{ update: `${path}/agenda/b`, value: { cidade: null } }]);
  const client = await person();
  expect((await book(client, { ...value, id: '2' })).status).toBe(200);
  // The repeat has to succeed although the stored booking is on b and the request still names a. A
  // plain comparison of agendas would refuse it.
  expect((await book(client, { ...value, id: '2' })).status).toBe(200);
  expect(bookings().map(({ agendas }) => agendas)).toEqual([['a'], ['b']]);
  // Both agendas are now taken at 09:00, so no substitute is left.
  expect((await book(await person(), { ...value, id: '3' })).status).toBe(400);
});

test('answers are stored as the services ask for them, and nothing else is', async () => {
  const client = await person();
  const { form, bookings } = await shop(
    {},
    ...['datahora', 'data', 'endereco'].map((tipo) => (p: string) => ({
      set: `${p}/informativosServicos/${tipo}`,
      value: { id: tipo, titulo: tipo, campoPreenchimento: true, tipo, ativo: true },
    })),
    (p) => ({
      update: `${p}/servicos/corte`,
      value: { informativos: ['datahora', 'data', 'endereco'] },
    }),
  );
  const value = form('i', '09:00');
  // Wraps a text in records and lists by turns: two levels give a list that holds a record that
  // holds the text.
  const nested = (levels: number) => {
    let inner: unknown = 'x';
    for (let i = 0; i < levels; i++) inner = i % 2 ? [inner] : { inner };
    return inner;
  };
  // Covers a null entry, values that are no list, depth that could exhaust a recursive check, a
  // word where a date belongs, and a text far above the permitted length.
  const malformed = [
    ...[[null], nested(1400), [nested(1400)], 'x', [{ id: 'data', valor: nested(1400) }]],
    [{ id: 'datahora', valor: 'ontem' }],
    [{ id: 'data', valor: 'x'.repeat(500_000) }],
  ];
  for (const informativos of malformed) {
    expect((await book(client, { ...value, informativos })).status).toBe(400);
  }
  expect(bookings()).toEqual([]);

  // The deepest answer that is allowed: a record with one more record inside, for the place on the
  // map.
  const endereco = { endereco: 'Rua A, 1', localizacao: { latitude: -29, longitude: -51 } };
  // The nested title does no harm because the title is taken from the service's own question. The
  // answer to outra is dropped, as the service does not ask for it.
  const informativos = [
    { id: 'datahora', valor: '2027-03-01T17:30:00.000Z', titulo: nested(10) },
    { id: 'data', valor: '2027-03-01' },
    { id: 'endereco', valor: endereco },
    { id: 'outra', valor: 'x' },
  ];
  expect((await book(client, { ...value, informativos })).status).toBe(200);
  // The date with a time becomes a Date, while the plain date stays text and so cannot shift with
  // a time zone.
  expect(bookings()[0]['informativos']).toEqual([
    {
      id: 'datahora',
      titulo: 'datahora',
      tipo: 'datahora',
      mostrar: false,
      valor: new Date('2027-03-01T17:30:00Z'),
    },
    expect.objectContaining({ id: 'data', valor: '2027-03-01' }),
    expect.objectContaining({ id: 'endereco', valor: endereco }),
  ]);
});

test('two services on two agendas are booked as offered, and only while both are free', async () => {
  const { form, bookings } = await shop();
  const [one, two] = [await person(), await person()];
  // No agenda is chosen. The cut goes to a from 09:00 to 09:45, and the beard, which only b
  // offers, follows until 10:15: 45 and 30 minutes make 01:15.
  const value = form('v1', '09:00', ['corte', 'barba']);
  expect((await book(one, value)).status).toBe(200);
  expect(bookings()[0]).toMatchObject({
    agendas: ['a', 'b'],
    termino: '10:15',
    duracao: '01:15',
    etapas: [
      { servico: 'corte', agenda: 'a', inicio: '09:00', termino: '09:45' },
      { servico: 'barba', agenda: 'b', inicio: '09:45', termino: '10:15' },
    ],
  });
  // Agenda b is held from 09:45 by the second step of the visit, although the visit itself began
  // at 09:00.
  const late = form('v2', '09:45', ['barba']);
  expect((await book(two, late)).status).toBe(400);
  // Thirty minutes from 09:15 end at 09:45, just when the other step begins. Touching ends are no
  // conflict.
  expect((await book(two, form('v3', '09:15', ['barba']))).status).toBe(200);
});

test('refusals tell the customer why', async () => {
  const client = await person();
  const { form, bookings, path, day } = await shop();
  // The valid request from which most cases below are made by changing one thing. It is booked at
  // the very end, which shows that the changes caused the refusals.
  const good = form('r', '09:00');
  const horario = good['horario'] as { extras: Data };
  // The pet exists but has another owner, so the refusal is about the right to it and not about a
  // missing record.
  await back.db.commit([{ set: `${path}/pets/rex`, value: { responsaveis: ['outro'] } }]);
  const refusals: [Data, RegExp][] = [
    [{ ...good, data: addDays(day, -10) }, /já passou/],
    [{ ...good, data: addDays(day, 30) }, /não está mais disponível/],
    [{ ...good, data: '../x' }, /Escolha o dia/],
    [{ ...good, horario: null }, /Escolha o dia/],
    [{ ...good, servicos: [] }, /Escolha um ou mais serviços/],
    [form('r', '09:00', Array<string>(300).fill('corte')), /uma única vez/],
    [form('r', '09:00', ['interno']), /não está mais disponível/],
    [form('r', '09:00', ['corte'], 'z'), /não está mais disponível/],
    [{ ...good, valorPago: 20 }, /cashback/],
    [{ ...good, pacote: { valor: 'p', label: '' } }, /pacote/],
    [{ ...good, pet: { valor: 'rex', label: '' } }, /pet/],
    [{ ...good, id: '../../x' }, /incompletos/],
    [{ ...good, id: '__x__' }, /incompletos/],
    [{ ...good, estabelecimento: 'nenhum' }, /não existe/],
    // Claims that the visit takes less time than its services need.
    [
      {
        ...good,
        horario: {
          ...horario,
          extras: {
            ...horario.extras,
            etapas: [{ agenda: 'a', inicio: '09:00', termino: '09:15' }],
          },
        },
      },
      /não está mais disponível/,
    ],
  ];
  for (const [value, why] of refusals) {
    const answer = await book(client, value);
    // The pattern serves as the label, so that a failure tells which case it was.
    expect([answer.status, message(answer)], String(why)).toEqual([
      400,
      expect.stringMatching(why),
    ]);
  }
  const { agendamentos, termosServicos: comTermos } = Funcionalidades;
  // The base for the two closed states: each of them overrides one field, so the second also
  // restores what the first switched off.
  const open = { admin: { ativo: true }, funcionalidades: [agendamentos] };
  for (const [closed, why] of [
    [{ ...open, admin: { ativo: false } }, /inativo/],
    [{ ...open, funcionalidades: [] }, /não recebe agendamentos/],
  ] as const) {
    await back.db.commit([{ update: path, value: closed }]);
    expect(message(await book(client, good))).toMatch(why);
  }
  // Four days are 96 hours. The visit is three days ahead at 09:00, at most 81 hours away, so it
  // is too near at whatever time the test runs.
  await back.db.commit([
    { update: path, value: { ...open, horasAntecedenciaAgendamento: 24 * 4 } },
  ]);
  expect(message(await book(client, good))).toMatch(/muito próximo/);
  // The notice period goes back to 0 here, or it would go on refusing and hide the next reason.
  await back.db.commit([
    {
      update: path,
      value: {
        horasAntecedenciaAgendamento: 0,
        mostrarBotaoAgendeAgora: 'Somente clientes habilitados',
      },
    },
  ]);
  expect(message(await book(client, good))).toMatch(/Entre em contato/);
  // The client is now allowed to book but is blocked, and the establishment's own message is
  // passed on word for word.
  await back.db.commit([
    {
      set: `${path}/clientes/${client.id}`,
      value: { permiteAgendar: true, bloqueio: { ativo: true, mensagem: 'Fale conosco!' } },
    },
  ]);
  expect(message(await book(client, good))).toBe('Fale conosco!');
  await back.db.commit([
    { update: `${path}/clientes/${client.id}`, value: { bloqueio: { ativo: false } } },
    { set: `${path}/config/termosServicos`, value: { tipo: 'Texto', texto: 'x' } },
    { update: path, value: { funcionalidades: [agendamentos, comTermos] } },
  ]);
  // A bare true is not an acceptance: without a date of acceptance the terms count as not agreed
  // to.
  expect(message(await book(client, { ...good, termosServicos: true }))).toMatch(/concordar/);
  // Without a token there is no customer to book for.
  expect((await back.call('realizarAgendamento', good)).status).toBe(400);
  // None of the refused calls may have left a record behind.
  expect(bookings()).toEqual([]);

  const termosServicos = { dataAceitacao: '2026-01-01T12:00:00.000Z', device: '{}' };
  expect((await book(client, { ...good, termosServicos })).status).toBe(200);
  expect(bookings()[0]['termosServicos']).toMatchObject({
    dataAceitacao: new Date(termosServicos.dataAceitacao),
  });
});

test('cashback is spent up to the balance, and points are earned by the programme', async () => {
  const client = await person();
  // Done and paid, so its 12.5 points form the balance that the client can spend.
  const past = { situacao: 'Realizado', situacaoPagamento: 'Pago', data: '2026-01-05' };
  const { form, path, e } = await shop(
    { funcionalidades: ['Fidelização / Pontos'] },
    (p) => ({
      set: `${p}/config/fidelizacao`,
      value: { formato: 'Cashback (R$)', percentual: 5, cashback: { utilizacaoCliente: true } },
    }),
    (p) => ({
      set: `${p}/agendamentos/velho`,
      value: {
        id: 'velho',
        usuario: client.id,
        inicio: '09:00',
        ...past,
        fidelizacao: { pontos: 12.5 },
      },
    }),
  );
  // The points in the request are a claim of the sender and must not reach the record.
  const value = { ...form('c1', '09:00'), fidelizacao: { pontos: 9999 } };
  // One cent more than the balance, a negative amount and a fraction of a cent are refused in
  // turn. The exact balance then goes through, so the limit itself is included.
  expect((await book(client, { ...value, valorPago: 12.51 })).status).toBe(400);
  expect((await book(client, { ...value, valorPago: -5 })).status).toBe(400);
  expect((await book(client, { ...value, valorPago: 0.001 })).status).toBe(400);
  expect((await book(client, { ...value, valorPago: 12.5 })).status).toBe(200);
  // Spending is kept on the booking as negative points, and the balance is the sum: 12.5 - 12.5 =
  // 0.
  expect(back.db.get(`${path}/agendamentos/c1`)).toMatchObject({ fidelizacao: { pontos: -12.5 } });
  expect((await book(client, { ...form('c2', '10:00'), valorPago: 1 })).status).toBe(400);
  expect((await book(client, form('c3', '10:00'))).status).toBe(200);
  // Five percent of 50. The next booking earns again, since no cashback was used on it.
  expect(back.db.get(`${path}/agendamentos/c3`)).toMatchObject({ fidelizacao: { pontos: 2.5 } });

  const read = async (kind: string, token: string) =>
    (await fetch(`${back.url}/api/fidelizacao/${kind}/${e}/${client.id}/${token}`)).json();
  // The balance stays at 0 although c3 already carries 2.5 points.
  expect(await read('cashback', client.token)).toEqual({ saldo: 0 });
  expect(await read('pontuacao', client.token)).toMatchObject([{ saldo: 12.5 }, { saldo: 0 }]);
  expect(await read('cashback', (await person()).token)).toEqual({ error: expect.any(String) });
});

test('each service of a booking keeps the price that it had, however it is paid', async () => {
  const client = await person();
  const entry = { tipo: 'Pacote', cliente: client.id, valor: 500 };
  // Two kinds of package: one without a service holds plain money, the other holds ten cuts at 50
  // each, less than the price of 65.
  const { form, path } = await shop(
    { funcionalidades: ['Fidelização / Pontos'] },
    (p) => ({ update: `${p}/servicos/corte`, value: { valor: 65 } }),
    (p) => ({ update: `${p}/servicos/barba`, value: { valor: 40 } }),
    (p) => ({
      set: `${p}/config/fidelizacao`,
      value: { formato: 'Cashback (R$)', cashback: { utilizacaoCliente: true } },
    }),
    (p) => ({
      set: `${p}/agendamentos/velho`,
      value: {
        usuario: client.id,
        data: '2026-01-05',
        inicio: '09:00',
        situacao: 'Realizado',
        situacaoPagamento: 'Pago',
        fidelizacao: { pontos: 12.5 },
      },
    }),
    (p) => ({ set: `${p}/lancamentos/dinheiro`, value: { ...entry, pacote: {} } }),
    (p) => ({
      set: `${p}/lancamentos/visitas`,
      value: { ...entry, pacote: { servico: 'corte', sessoes: 10, valorSessao: 50 } },
    }),
  );
  const both = ['corte', 'barba'];
  // Cashback and a money package change how the visit is paid, not what its services cost. Only
  // the package of visits sets a price of its own, 50 in place of 65.
  const cases: [Data, Data][] = [
    [form('owed', '09:00', both, 'b'), { corte: 65, barba: 40 }],
    [
      { ...form('cashback', '09:15', both, 'b'), valorPago: 10 },
      { corte: 65, barba: 40 },
    ],
    [
      { ...form('money', '09:30', both, 'b'), pacote: { valor: 'dinheiro' } },
      { corte: 65, barba: 40 },
    ],
    [{ ...form('visits', '09:45', ['corte'], 'b'), pacote: { valor: 'visitas' } }, { corte: 50 }],
  ];
  for (const [value, valores] of cases) {
    const booking = `${path}/agendamentos/${String(value['id'])}`;
    expect(message(await book(client, value))).toBeUndefined();
    expect(back.db.get(booking)).toMatchObject({ valores });
    // Cancelled after each case, because both services together take 75 minutes and the next case
    // starts only 15 minutes later on the same agenda.
    await back.db.commit([{ update: booking, value: { situacao: 'Cancelado' } }]);
  }
});

test('the third booking waits for the staff; cancelling frees the time while it may', async () => {
  const client = await person();
  const { e, path, form, day } = await shop({
    funcionalidades: ['Agendamentos - Histórico de Situações Agendamento'],
  });
  // Each cut starts when the one before ends, 45 minutes later, so the three fit on one agenda and
  // only the limit of two tells them apart.
  for (const [id, inicio] of [
    ['1', '09:00'],
    ['2', '09:45'],
    ['3', '10:30'],
  ]) {
    expect((await book(client, form(id, inicio, ['corte'], 'a'))).status).toBe(200);
  }
  const stored = (id: string) => back.db.get(`${path}/agendamentos/${id}`)!;
  expect(['1', '2', '3'].map((id) => stored(id)['situacao'])).toEqual([
    ...['Confirmado', 'Confirmado', 'Aguardando Confirmação'],
  ]);

  const cancel = (id: string, who = client) =>
    back.call('cancelarAgendamento', { estabelecimento: e, id }, who.token);
  expect((await cancel('1', await person())).status).toBe(400);
  expect((await cancel('1')).status).toBe(200);
  // A second press succeeds too. The history below still has a single entry, so the repeat
  // recorded nothing.
  expect((await cancel('1')).status).toBe(200);
  expect(stored('1')).toMatchObject({
    situacao: 'Cancelado',
    cobrado: false,
    realizado: false,
    historicoSituacoes: [{ situacao: 'Confirmado', data: expect.any(Date) }],
  });
  // The freed time can be booked by somebody else straight away.
  expect((await book(await person(), form('4', '09:00', ['corte'], 'a'))).status).toBe(200);

  // Staff write records themselves: one that names a booking of another establishment does not lead there.
  const other = await shop();
  // This id also exists in the first establishment. Followed by its fields, the forged copy would
  // lead to this booking, which must stay confirmed.
  expect((await book(client, other.form('1', '09:00'))).status).toBe(200);
  const forged = { ...other.bookings()[0], dataConfirmacaoPresenca: null };
  await back.db.commit([{ set: `${path}/agendamentos/forged`, value: forged }]);
  expect((await cancel('forged')).status).toBe(200);
  expect([other.bookings()[0], stored('forged')].map(({ situacao }) => situacao)).toEqual([
    ...['Confirmado', 'Cancelado'],
  ]);

  const presence = (id: string, answer: Data = {}) =>
    back.call(
      'atualizarAgendamentoConfirmacaoPresenca',
      { estabelecimento: e, id, ...answer },
      client.token,
    );
  // One millisecond off the stored start stands for a client who answers about a time that has
  // changed since. Neither yes nor no is accepted then, and the message gives the current time.
  const monday = {
    dataHoraInicio: new Date(Number(stored('2')['dataHoraInicio']) - 1).toISOString(),
  };
  for (const answer of [monday, { ...monday, situacao: 'Cancelado' }]) {
    expect(message(await presence('2', answer))).toMatch(/foi alterado para \d\d\/\d\d às 09:45/);
  }
  expect((await presence('2')).status).toBe(200);
  expect(stored('2')).toMatchObject({
    situacao: 'Confirmado',
    dataConfirmacaoPresenca: expect.any(Date),
  });
  // Who said "I will be there" talks to the establishment.
  expect((await cancel('2')).status).toBe(400);
  // Moved, the visit is another question.
  const answered = stored('2');
  // The answer was given for the old day, so moving the visit clears it. The next line writes the
  // answered record back for the steps that follow.
  await back.db.commit([{ update: `${path}/agendamentos/2`, value: { data: addDays(day, 1) } }]);
  expect(stored('2')).toMatchObject({ dataConfirmacaoPresenca: null, motivoCancelamento: null });
  await back.db.commit([{ set: `${path}/agendamentos/2`, value: answered }]);
  const declined = { situacao: 'Cancelado', motivoCancelamento: 'Viagem' };
  // Saying no cancels the booking and keeps the reason, also while it still waits for the staff.
  expect((await presence('3', declined)).status).toBe(200);
  expect(stored('3')).toMatchObject({ ...declined, dataConfirmacaoPresenca: expect.any(Date) });
  // A cancelled visit cannot be brought back by confirming presence.
  expect((await presence('3')).status).toBe(400);
  // Four days before the booking day is yesterday, too late for an answer.
  const over = { ...stored('2'), id: 'over', data: addDays(day, -4) };
  await back.db.commit([{ set: `${path}/agendamentos/over`, value: over }]);
  expect((await presence('over', declined)).status).toBe(400);

  // Cancelling now needs ten days' notice, which a visit three days ahead cannot meet. Booking it
  // is still possible.
  await back.db.commit([{ update: path, value: { mostrarBotaoCancelamento: 24 * 10 } }]);
  const late = form('5', '11:15', ['corte'], 'a');
  expect([(await book(client, late)).status, (await cancel('5')).status]).toEqual([200, 400]);
  // Nor by saying no to what nobody has asked.
  expect((await presence('5', declined)).status).toBe(400);
  // The stored question is what gives the right to decline in spite of the notice period. Apart
  // from it, the call that succeeds is the one refused just before.
  const question = { usuario: client.id, estabelecimento: e, info: { id: '5' } };
  const tipo = 'Confirmação de Presença Agendamento';
  await back.db.commit([
    { set: '/notificacoes/metodos/aplicativo/q', value: { id: 'q', tipo, ...question } },
  ]);
  expect((await presence('5', declined)).status).toBe(200);
  expect(stored('5')['data']).toBe(day);
});

// The columns are the name, the package's terms, its total, what is left after two visits, and the
// reason for refusing the third. Two visits of 45 leave 10 of 100. Two of 33.33 leave a cent of
// 66.67, which must count as 0. As plain money, 130 less two cuts at 50 leaves 30, too little for
// a third.
test.each([
  ['visits', { sessoes: 2, valorSessao: 45 }, 100, 10, /não possui mais saldo/],
  ['visits rounded down', { sessoes: 2, valorSessao: 33.33 }, 66.67, 0, /não possui mais saldo/],
  ['money', {}, 100, 0, /não possui mais saldo/],
  ['money with a rest', {}, 130, 30, /não é suficiente/],
])(
  'a package of %s pays no more than it has, also while the staff has not answered yet',
  async (_, of, total, left, why) => {
    const client = await person();
    // Only the first booking is confirmed by itself. The one that still waits has to reserve its
    // share of the package as well.
    const { form, path } = await shop({ limiteAgendamentosConfirmacaoAutomatica: 1 });
    const pacote = { servico: 'corte', ...of };
    const entry = { tipo: 'Pacote', cliente: client.id, valor: total, pacote };
    await back.db.commit([{ set: `${path}/lancamentos/p`, value: entry }]);
    const use = (id: string, time: string) =>
      book(client, { ...form(id, time), pacote: { valor: 'p', label: '' } });
    // Sent together at times that do not overlap, so only the package can be the reason for a
    // refusal.
    const answers = await Promise.all([use('1', '09:00'), use('2', '10:00'), use('3', '11:00')]);
    // Sorting puts undefined last, so the one refusal comes first whichever of the three calls
    // lost.
    expect(answers.map((answer) => message(answer)).sort()).toEqual([
      expect.stringMatching(why),
      undefined,
      undefined,
    ]);
    // Confirming what waited must not take its share a second time: the balance below is the one
    // after two visits.
    for (const { id } of back.db.list(`${path}/agendamentos`)) {
      await back.db.commit([
        { update: `${path}/agendamentos/${id}`, value: { situacao: 'Confirmado' } },
      ]);
    }
    expect(back.db.get(`${path}/lancamentos/p`)).toMatchObject({ pacote: { valorSaldo: left } });
  },
);

test('a booking never takes the id of what entries pay or are, also when that is gone', async () => {
  const client = await person();
  const { form, path } = await shop();
  const entry = { tipo: 'Entrada', cliente: client.id, valor: 100 };
  // The id divida is that of an entry. The id apagado belongs to no stored booking, but an entry
  // still names it as paid, so a new booking under it would seem to be paid already.
  await back.db.commit([
    { set: `${path}/lancamentos/divida`, value: entry },
    {
      set: `${path}/lancamentos/parcela`,
      value: { ...entry, agendamentos: ['apagado'], lancamentos: ['divida'] },
    },
  ]);
  for (const id of ['divida', 'apagado']) {
    expect(message(await book(client, form(id, '09:00')))).toMatch(/tente novamente/);
  }
  // Asked for it, every map of amounts seems to have one.
  expect(message(await book(client, form('constructor', '09:00')))).toMatch(/incompletos/);
});

test('the server’s own fields survive whatever the staff writes', async () => {
  const { path, e, day } = await shop();
  const document = `${path}/agendamentos/s`;
  // The charged flag and the start instant are wrong on purpose: a cancelled visit is not charged
  // here, and 10:00 on this clock is 15:00 UTC.
  const value = {
    id: 's',
    estabelecimento: e,
    data: day,
    inicio: '10:00',
    agendas: ['a'],
    pacote: 'p',
    duracao: '00:30',
    situacao: 'Cancelado',
    situacaoPagamento: 'Pendente',
    cobrado: true,
    dataHoraInicio: new Date(0),
  };
  await back.db.commit([{ set: document, value }]);
  const right = { cobrado: false, dataHoraInicio: new Date(`${day}T15:00:00Z`) };
  expect(back.db.get(document)).toMatchObject({ ...right, situacaoPagamento: 'Pago' });
  // The same document again: this time Pendente stays, whereas the first write of a booking with a
  // package turned it into Pago.
  await back.db.commit([{ set: document, value }]);
  expect(back.db.get(document)).toMatchObject({ ...right, situacaoPagamento: 'Pendente' });
});

test('reports are for the staff, in texts ready to show', async () => {
  const client = await person();
  const { e, path, form, day } = await shop();
  // The role is given for this establishment alone, under its id.
  const staff = await person({ [e]: { administrador: true } });
  await back.db.commit([{ set: `${path}/clientes/${client.id}`, value: { nome: 'Ana' } }]);
  await book(client, form('1', '09:00', ['corte', 'barba']));
  await book(client, form('2', '11:00', ['corte']));

  // The service is filled in but not named among the filters, so it must not narrow the result:
  // both visits are expected, though only one has a beard.
  const filter = { agenda: true, filtros: ['mensal'], mes: day.slice(0, 7), servico: ['barba'] };
  const monthly = (body: Data, { token }: { token: string }) =>
    back.post(`/api/agendamentos/mensal/${e}/${token}`, body);
  expect((await monthly(filter, client)).status).toBe(400);
  // The two services at 50 each add up to 100, and both visits are charged, so they are numbered 1
  // and 2 in order of their start.
  expect((await monthly(filter, staff)).body).toMatchObject({
    registros: [
      {
        id: '1',
        data: day.split('-').reverse().join('/'),
        cliente: 'Ana',
        agendas: 'a, b',
        servicos: 'corte, barba',
        valor: 100,
        cobrado: true,
        linha: 1,
        // Not paid yet.
        dataSituacaoPagamento: null,
      },
      { id: '2', linha: 2 },
    ],
  });
  // With the service named as a filter, the visit that is only a cut drops out.
  const onlyBeard = { ...filter, filtros: ['mensal', 'servico'] };
  expect((await monthly(onlyBeard, staff)).body['registros']).toHaveLength(1);
  const future = await fetch(
    `${back.url}/api/agendamentos/futuros/${e}/${client.id}/${staff.token}`,
  );
  // Neither booking uses a package, so both fall into the group of their month.
  expect(await future.json()).toEqual({
    quantidade: 2,
    continuos: [],
    grupos: [{ mes: day.slice(0, 7), agendamentos: ['1', '2'] }],
  });
});
