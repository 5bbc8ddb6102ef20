/*
 * Runs the triggers and `sendDue` against a new store for each test, then reads what reached the
 * clients' inbox or the WhatsApp list. News of a change comes from committing it, and the triggers
 * are handed no moment; reminders and waiting messages come from `pass()`, which does hand one to
 * `sendDue`. So some tests count from NOON and others from the real clock. `shop()` builds the
 * house and the helpers, and a rule has to be stored before the change or the pass that it should
 * govern.
 */
import { expect, test } from 'vitest';
import { montarTipos } from '../../../src/app/admin/notifications/tipos-notificacao.rules';
import { TipoNotificacaoCliente as Tipo } from '../../../src/app/core/enums/notificacao';
import { openStores } from '../../documents/stores';
import type { Data, Documents } from '../../types';
import { triggers } from '../triggers';
import { sendDue } from './due';

const E = '/estabelecimentos/e';
const RULE = '/notificacoes/info/configuracoes/r';
const INBOX = '/notificacoes/metodos/aplicativo';
const WHATSAPP = '/notificacoes/metodos/whatsapp';
/** Noon in São Paulo. */
const NOON = new Date('2031-03-10T15:00:00Z');
/**
 * Counts from NOON, in fractions too: `hours(19.5)` is 07:30 of the next morning in São Paulo,
 * `hours(0.1)` six minutes past noon.
 */
const hours = (number: number) => new Date(NOON.getTime() + number * 3_600_000);

/**
 * Ana has an account, a file with a recent visit and her birthday on NOON's date; Iris has just a
 * file, named by her phone. The tests on WhatsApp and birthdays rest on these differences.
 */
async function shop() {
  const db = (await openStores(null, triggers)).get('teste').documents;
  // All records go into one commit, and null deletes the one at its path.
  const put = (records: Record<string, Data | null>) =>
    db.commit(
      Object.entries(records).map(([path, value]) =>
        value ? { set: path, value } : { delete: path },
      ),
    );
  await put({
    [E]: { id: 'e', nome: 'Navalha', fusoHorario: 'America/Sao_Paulo' },
    [`${E}/servicos/corte`]: { nome: 'Corte', ativo: true },
    [`${E}/agenda/a`]: { nome: 'Diego', ativa: true },
    '/usuarios/ana': { nome: 'Ana' },
    [`${E}/clientes/ana`]: {
      usuario: 'ana',
      nome: 'Ana',
      telefone: '+5551911110001',
      diaMesAniversario: '10/03',
      dataUltimoAcesso: hours(-24),
    },
    [`${E}/clientes/+5551911110002`]: { nome: 'Iris', telefone: '+5551911110002' },
  });
  // Always writes to the same path, so a second call replaces the first rule instead of adding
  // one. `fields` changes the settings of the kind, `more` those of the whole rule; as `more` is
  // spread last, it can even replace `tipos`.
  const rule = (tipo: Tipo, fields: Data = {}, more: Data = {}) => {
    const [kind] = montarTipos([tipo], []);
    return put({
      [RULE]: {
        estabelecimento: 'e',
        metodo: 'Aplicativo',
        horario: { inicio: '07:30', termino: '22:30' },
        tipos: [{ ...kind, ...fields }],
        ...more,
      },
    });
  };
  // Sets the whole record, so booking an id again drops what was there. By default it starts an
  // hour and a half after NOON: near enough for the usual reminder, too far for one with
  // `horasAntecedencia: 1`.
  const book = (id: string, value: Data = {}) =>
    put({
      [`${E}/agendamentos/${id}`]: {
        usuario: 'ana',
        data: '2031-03-10',
        inicio: '13:30',
        agendas: ['a'],
        servicos: ['corte'],
        situacao: 'Confirmado',
        valor: 50,
        ...value,
      },
    });
  return { db, put, rule, book, pass: (now = NOON) => sendDue({ id: 'e' }, now, db) };
}

/**
 * Keeps the paragraph after the first blank line, which leaves out the greeting. Messages stay in
 * the list once sent, so later expectations include the earlier ones.
 */
const texts = (db: Documents, collection = INBOX) =>
  db.list<Data>(collection).map(({ conteudo }) => String(conteudo).split('\n\n')[1]);

test('a change is told once, by the rules that cover it, and uses up a credit', async () => {
  const { db, put, rule, book } = await shop();
  const always = { horario: { inicio: '00:00', termino: '23:59' } };
  await put({
    '/notificacoes/info/creditos/c': {
      estabelecimento: 'e',
      metodo: 'Aplicativo',
      ativo: true,
      saldo: 5,
    },
  });
  await rule(Tipo.SituacaoAgendamento, { situacoes: ['Cancelado'] }, always);
  const change = (value: Data) => db.commit([{ update: `${E}/agendamentos/1`, value }]);
  // A date far ahead keeps the booking in the future by the real clock, which matters because the
  // news here comes from commits and not from a pass at NOON.
  await book('1', { data: '2099-03-10' });
  await change({ situacao: 'Realizado' });
  await change({ situacao: 'Cancelado' });
  const told =
    'Seu Horário de Corte marcado para 10/03 às 13:30 teve sua situação atualizada para Cancelado!';
  expect(texts(db)).toEqual([told]);
  // Of the two changes just one is in `situacoes`, so 5 credits become 4: the move to Realizado
  // costs nothing.
  expect(db.get('/notificacoes/info/creditos/c')!['saldo']).toBe(4);

  // The booking is on agenda `a`, so this rule does not cover it and the move to 14:00 stays
  // untold. The next message still says "de 14:00 para 15:00": it compares the two sides of its
  // own commit, not what the client last read.
  await rule(Tipo.HorarioAgendamento, {}, { ...always, agendas: ['other'] });
  await change({ situacao: 'Confirmado', inicio: '14:00' });
  await rule(Tipo.HorarioAgendamento, {}, always);
  await change({ inicio: '15:00' });
  expect(texts(db).sort()).toEqual([
    'Seu Horário de Corte foi atualizado de 10/03 às 14:00 para 10/03 às 15:00!',
    told,
  ]);
});

test('outside the hours of its rule a message waits, unless the rule is deleted', async () => {
  const { db, put, rule, book, pass } = await shop();
  await book('1');
  // Hours that open two hours from now and close one hour later, on a clock three hours behind
  // UTC. At 10:00 local time they run from 12:00 to 13:00, so the pass at `now` finds them closed
  // and the one 150 minutes later, at 12:30, finds them open.
  const closed = (now: Date) => {
    const minute = (minutes: number) =>
      new Date(now.getTime() + minutes * 60_000 - 3 * 3_600_000).toISOString().slice(11, 16);
    return { horario: { inicio: minute(120), termino: minute(180) } };
  };
  const now = new Date();
  for (const situacao of ['Cancelado', 'Confirmado']) {
    await rule(Tipo.SituacaoAgendamento, { situacoes: [situacao] }, closed(now));
    await db.commit([{ update: `${E}/agendamentos/1`, value: { situacao } }]);
    await pass(now);
    expect(texts(db)).toHaveLength(situacao === 'Cancelado' ? 0 : 1);
    // The second message is already waiting when its rule goes. The later pass must drop it: the
    // inbox stays at the one message of the first round, and nothing is left pending.
    if (situacao === 'Confirmado') await put({ [RULE]: null });
    await pass(new Date(now.getTime() + 150 * 60_000));
    expect(texts(db)).toHaveLength(1);
  }
  expect(db.count('/notificacoes/info/pendentes')).toBe(0);
});

const MOVED = { inicio: '15:00' };
const CANCELLED = { situacao: 'Cancelado' };
/**
 * Undoes either change: the time after MOVED, the situation after CANCELLED.
 */
const BACK = { situacao: 'Confirmado', inicio: '13:30' };

// The changes happen while the rule's hours are closed, and null deletes the booking. What is told
// joins the state before the first change to the state at opening, so two moves make one message
// from 13:30 to 15:00, and a change that was undone makes none. A cancellation after a move names
// 13:30, the time that the client knows, since he never heard of 15:00.
test.each<[name: string, changes: (Data | null)[], told: string[]]>([
  [
    'moved twice',
    [MOVED, { data: '2099-03-11' }],
    ['Seu Horário de Corte foi atualizado de 10/03 às 13:30 para 11/03 às 15:00!'],
  ],
  ['moved, and back', [MOVED, BACK], []],
  ['cancelled, and back', [CANCELLED, BACK], []],
  [
    'moved, then cancelled',
    [MOVED, CANCELLED],
    [
      'Seu Horário de Corte marcado para 10/03 às 13:30 teve sua situação atualizada para Cancelado!',
    ],
  ],
  ['cancelled, then deleted', [CANCELLED, null], []],
  ['moved, then given to somebody else', [MOVED, { usuario: 'bia' }], []],
])('in the morning the client reads what has become of it: %s', async (_, changes, told) => {
  const { db, put, rule, book, pass } = await shop();
  await put({ '/usuarios/bia': { nome: 'Bia' } });
  await book('1', { data: '2099-03-10' });
  const now = new Date();
  const local = (minutes: number) =>
    new Date(now.getTime() + (minutes - 180) * 60_000).toISOString().slice(11, 16);
  const [situacao] = montarTipos([Tipo.SituacaoAgendamento], []);
  // The `tipos` given here replace the list that `rule()` builds from its first two arguments, so
  // one rule covers both situation and time. With two calls the second rule would overwrite the
  // first.
  await rule(
    Tipo.HorarioAgendamento,
    {},
    {
      horario: { inicio: local(120), termino: local(180) },
      tipos: [
        { ...situacao, situacoes: ['Cancelado', 'Confirmado'] },
        ...montarTipos([Tipo.HorarioAgendamento], []),
      ],
    },
  );
  const path = `${E}/agendamentos/1`;
  // A pass after each change, still outside the hours, shows that waiting messages survive it and
  // are brought up to date by the next change.
  for (const value of changes) {
    await db.commit([value ? { update: path, value } : { delete: path }]);
    await pass(now);
  }
  expect(texts(db)).toEqual([]);
  // Both passes are inside the hours, a minute apart; the second would show a message that was
  // sent twice.
  for (const minutes of [150, 151]) await pass(new Date(now.getTime() + minutes * 60_000));
  expect(texts(db)).toEqual(told);
  expect(db.count('/notificacoes/info/pendentes')).toBe(0);
});

test('who comes before the hours of a rule begin is reminded before they end', async () => {
  const { db, rule, book, pass } = await shop();
  await rule(Tipo.LembreteAgendamento);
  for (const inicio of ['07:00', '08:00', '10:00']) {
    await book(inicio, { data: '2031-03-11', inicio });
  }
  const told = async (number: number) => {
    await pass(hours(number));
    // The text ends in the time and an exclamation mark, so `slice(-6, -1)` takes 07:00 out of "às
    // 07:00!".
    return texts(db)
      .map((text) => text.slice(-6, -1))
      .sort();
  };
  // The rule may send from 07:30 to 22:30.
  expect(await told(9)).toEqual([]);
  // At 22:00 the evening before, 07:00 is told, because the rule opens again at 07:30, when that
  // client has already come. 08:00 is not: at 06:00 it still waits, and goes out at 07:30, just in
  // time. The booking at 10:00 is not near enough even then.
  expect(await told(10)).toEqual(['07:00']);
  expect(await told(18)).toEqual(['07:00']);
  expect(await told(19.5)).toEqual(['07:00', '08:00']);
});

test('WhatsApp is for those who do not use the app, and needs a credit', async () => {
  const { db, put, rule, book, pass } = await shop();
  await put({
    '/notificacoes/info/creditos/c': {
      estabelecimento: 'e',
      metodo: 'Whatsapp',
      ativo: true,
      saldo: 1,
    },
  });
  // Ana uses the app and gets no WhatsApp message. The single credit goes to Iris; Rui's message
  // is recorded with another status and takes none, so the balance ends at 0 and not below. The
  // second pass adds no records.
  await rule(Tipo.LembreteAgendamento, {}, { metodo: 'Whatsapp' });
  await book('1');
  await book('2', { usuario: '+5551911110002' });
  await book('3', { usuario: null, cliente: { nome: 'Rui', telefone: '+5551911110003' } });
  await pass();
  await pass();
  const sent = db.list<Data>(WHATSAPP).map(({ nome, status }) => [nome, status]);
  expect(sent).toEqual([
    ['Iris', '0'],
    ['Rui', '-2'],
  ]);
  expect(db.get('/notificacoes/info/creditos/c')!['saldo']).toBe(0);
});

const PEDIDOS = `${E}/restaurante/pedidos`;
/**
 * Has no pick-up time yet. Tests add `dataPrevisaoEntrega`, or `data` with `horario`, which counts
 * when the former is absent.
 */
const PICK_UP = {
  cliente: 'ana',
  numero: 7,
  situacao: 'Confirmado',
  formaRetirada: 'Retirar no Local',
  dataCadastro: NOON,
};

// Each row gives the kind of rule, its changed settings, the records laid over the three standard
// bookings, and what Ana has read after a pass at NOON. An empty record deletes the one at its
// path: without booking 1 she has no visit ahead, so the invitation to return is sent. In the row
// with `pontos: -12.5`, 50 less 12.50 leaves R$ 37,50 to pay.
test.each<[tipo: Tipo, fields: Data, records: Record<string, Data>, told: string[]]>([
  [
    Tipo.LembreteAgendamento,
    {},
    {},
    [
      'Estamos dando uma passadinha para lembrar do seu Horário de Corte marcado para 10/03 às 13:30!',
    ],
  ],
  [Tipo.LembreteAgendamento, { horasAntecedencia: 1 }, {}, []],
  [
    Tipo.ConfirmacaoPresencaAgendamento,
    {},
    {},
    [
      'Referente ao seu Horário de Corte marcado para 10/03 às 13:30, gostariamos que você nos confirme se poderá ou não comparecer!',
    ],
  ],
  [
    // A month's pause: the second booking is not mentioned.
    Tipo.LembretePagamentoAgendamento,
    { frequenciaReenvioDias: 30 },
    {
      [`${E}/agendamentos/4`]: {
        usuario: 'ana',
        data: '2031-03-11',
        inicio: '10:00',
        situacao: 'Confirmado',
        valor: 30,
      },
    },
    [
      'Estamos dando uma passadinha para lembrar do pagamento do seu Horário de Corte marcado para 10/03 às 13:30!',
    ],
  ],
  [
    Tipo.LembretePagamentoAgendamento,
    { notificacao: { titulo: '', conteudo: 'Olá\n\nR$ [valor], por mês R$ [valorMensal]' } },
    {
      [`${E}/servicos/corte`]: { nome: 'Corte', ativo: true, valorMensal: 180 },
      // Cashback was taken off it.
      [`${E}/agendamentos/1`]: {
        usuario: 'ana',
        data: '2031-03-10',
        inicio: '13:30',
        servicos: ['corte'],
        situacao: 'Confirmado',
        valor: 50,
        fidelizacao: { pontos: -12.5 },
      },
    },
    ['R$ 37,50, por mês R$ 180,00'],
  ],
  [
    Tipo.LembretePagamentoPacote,
    {},
    {
      [`${E}/lancamentos/p`]: {
        tipo: 'Pacote',
        cliente: 'ana',
        valor: 180,
        descricao: 'Março',
        situacaoPagamento: 'Pendente',
        pacote: { inicio: '2031-03-11' },
      },
    },
    [
      'Estamos dando uma passadinha para lembrar do pagamento do seu Pacote de R$ 180,00, que inicia 11/03/2031 (Março)!',
    ],
  ],
  // She is about to come back.
  [Tipo.AvisoRetornoServico, {}, {}, []],
  [
    Tipo.AvisoRetornoServico,
    { diasAposUltimoAtendimento: 7 },
    { [`${E}/agendamentos/1`]: {}, [`${E}/agendamentos/4`]: {} },
    ['Marque seu próximo horário, já fazem alguns dias desde seu último 03/03 às 10:00 - Corte!'],
  ],
  [
    Tipo.PedidoAndamento,
    {},
    { [`${PEDIDOS}/andamento/ana`]: { dataCadastro: hours(-1) } },
    [
      'Seu Pedido atualizado pela última vez as 10/03 às 11:00 ainda não foi concluído / enviado, para que possamos realizá-lo, lembre-se de concluir o seu pedido!',
    ],
  ],
  [Tipo.PedidoAndamento, {}, { [`${PEDIDOS}/andamento/ana`]: { dataCadastro: hours(-9) } }, []],
  [
    Tipo.AvisoRetiradaPedido,
    {},
    { [`${PEDIDOS}/realizados/o`]: { ...PICK_UP, dataPrevisaoEntrega: hours(1) } },
    ['Seu Pedido 7 (10/03 às 12:00), estará pronto para retirada 10/03 às 13:00!'],
  ],
  [
    // At the time that the client chose; the others are over, or not near yet.
    Tipo.AvisoRetiradaPedido,
    { horasAntecedencia: 2 },
    {
      [`${PEDIDOS}/realizados/a`]: { ...PICK_UP, data: '2031-03-10', horario: '11:30' },
      [`${PEDIDOS}/realizados/b`]: { ...PICK_UP, data: '2031-03-10', horario: '13:30' },
      [`${PEDIDOS}/realizados/c`]: { ...PICK_UP, data: '2031-03-10', horario: '14:30' },
    },
    ['Seu Pedido 7 (10/03 às 12:00), estará pronto para retirada 10/03 às 13:30!'],
  ],
  [Tipo.Aniversario, {}, {}, ['Feliz aniversário!']],
  [Tipo.Aniversario, { horarioEnvio: '12:30' }, {}, []],
  [Tipo.Avulsa, { dataEnvio: hours(-1), aprovada: true }, {}, ['Meu recado...!']],
  [Tipo.Avulsa, { dataEnvio: hours(-1) }, {}, []],
  [Tipo.Avulsa, { dataEnvio: hours(1), aprovada: true }, {}, []],
])('%s %j is sent when it is due, and once', async (tipo, fields, records, told) => {
  const { db, put, rule, book, pass } = await shop();
  await rule(tipo, fields);
  await book('1');
  // Cancelled, so no reminder may mention it, though it is as near as the bookings that some rows
  // add.
  await book('2', { data: '2031-03-11', inicio: '11:00', situacao: 'Cancelado' });
  await book('3', { data: '2031-03-03', inicio: '10:00', situacao: 'Realizado' });
  // Comes after the bookings, because several rows replace or delete one of them.
  for (const [path, value] of Object.entries(records)) {
    await put({ [path]: Object.keys(value).length ? value : null });
  }
  await pass();
  expect(texts(db)).toEqual(told);
  // Who comes later has nothing to do with it.
  await put({ '/usuarios/bia': { nome: 'Bia' }, [`${E}/clientes/bia`]: { nome: 'Bia' } });
  await pass(new Date(NOON.getTime() + 60_000));
  expect(texts(db)).toEqual(told);
});

/**
 * With `usuario` null there is no file to go by, so the phone alone tells Rui from Leo.
 */
const RUI = { usuario: null, cliente: { nome: 'Rui', telefone: '+5551911110003' } };
const LEO = { usuario: null, cliente: { nome: 'Leo', telefone: '+5551911110004' } };

// Rui's first booking takes the only credit and Leo goes without. Once there are credits again,
// Leo is told, so a failed attempt must not start his pause of 30 days. Rui's booking at 15:00
// stays untold, because the pause runs for his phone and not for one booking.
test('clients without a file are told apart by their phone, and who could not be told for lack of credit is told later', async () => {
  const { db, put, rule, book, pass } = await shop();
  const credits = (saldo: number) =>
    put({
      '/notificacoes/info/creditos/c': {
        estabelecimento: 'e',
        metodo: 'Whatsapp',
        ativo: true,
        saldo,
      },
    });
  const pause = { frequenciaReenvioDias: 30 };
  await rule(Tipo.LembretePagamentoAgendamento, pause, { metodo: 'Whatsapp' });
  await book('1', RUI);
  await book('2', { ...LEO, inicio: '14:00' });
  await book('3', { ...RUI, inicio: '15:00' });
  const told = () =>
    db.list<Data>(WHATSAPP).flatMap(({ nome, status }) => (status === '0' ? [nome] : []));
  await credits(1);
  await pass();
  expect(told()).toEqual(['Rui']);
  await pass();
  expect(told()).toEqual(['Rui']);
  await credits(5);
  // Two passes, at 12:06 and 12:12: Leo's message has to arrive once, not twice.
  for (const number of [0.1, 0.2]) await pass(hours(number));
  expect(told()).toEqual(['Rui', 'Leo']);
});

test('of one order only the latest news waits to be read, and another pick-up time is told at once', async () => {
  const { db, put, rule, pass } = await shop();
  // Filtered by user, so the notice for the staff does not count. The last 26 characters are just
  // enough for "a retirada 10/03 às 13:00!".
  const unread = () =>
    db
      .list<Data>(INBOX, ['usuario', '==', 'ana'])
      .map(({ conteudo }) => String(conteudo).split('\n\n')[1].slice(-26));
  const situacoes = ['Confirmado', 'Realizado'];
  const always = { horario: { inicio: '00:00', termino: '23:59' } };
  const path = `${PEDIDOS}/realizados/o`;
  const change = (value: Data) => db.commit([{ update: path, value }]);
  await rule(Tipo.SituacaoPedido, { situacoes }, always);
  const forStaff = {
    tipo: 'NOVO_PEDIDO',
    usuario: 'boss',
    estabelecimento: 'e',
    info: { id: 'o' },
  };
  await put({
    [path]: { ...PICK_UP, situacao: 'Aguardando Confirmação' },
    [`${INBOX}/staff`]: forStaff,
  });
  for (const situacao of situacoes) {
    await change({ situacao });
    // One entry after each change: the news of Realizado takes the place of that of Confirmado
    // instead of joining it.
    expect(unread()).toEqual([expect.stringContaining(situacao)]);
    // Nobody is called any more to what others have done.
    expect(db.get(`${INBOX}/staff`) !== null).toBe(situacao === 'Confirmado');
  }

  await rule(Tipo.AvisoRetiradaPedido);
  await change({ situacao: 'Confirmado', dataPrevisaoEntrega: hours(1) });
  await pass();
  expect(unread()).toEqual(['a retirada 10/03 às 13:00!']);
  // The notice of 13:00 is now wrong, and the commit itself takes it away before any pass. The
  // passes that follow announce 18:00 once, although a pick-up notice was already sent for this
  // order.
  await change({ dataPrevisaoEntrega: hours(6) });
  expect(unread()).toEqual([]);
  for (const number of [0.1, 0.2]) await pass(hours(number));
  expect(unread()).toEqual(['a retirada 10/03 às 18:00!']);
});

// `done` is what the client does about the reminder: null deletes the record, as for an order no
// longer in progress, and a value is merged into it, as for a package that was paid.
test.each<[tipo: Tipo, record: Data, path: string, done: Data | null]>([
  [Tipo.PedidoAndamento, { dataCadastro: hours(-1) }, `${PEDIDOS}/andamento/ana`, null],
  [
    Tipo.LembretePagamentoPacote,
    {
      tipo: 'Pacote',
      cliente: 'ana',
      valor: 180,
      situacaoPagamento: 'Pendente',
      pacote: { inicio: '2031-03-11' },
    },
    `${E}/lancamentos/p`,
    { situacaoPagamento: 'Dinheiro' },
  ],
])('%s: who has done it is reminded no more', async (tipo, record, path, done) => {
  const { db, put, rule, pass } = await shop();
  await rule(tipo);
  await put({ [path]: record });
  await pass();
  const unread = () => db.list(INBOX, ['usuario', '==', 'ana']).length;
  expect(unread()).toBe(1);
  // No pass follows, so it is the trigger on this commit that withdraws the reminder.
  await db.commit([done ? { update: path, value: done } : { delete: path }]);
  expect(unread()).toBe(0);
});

// Ana's last cut was on 03/03, seven days before NOON, so the invitation is due in all the rows.
// What stops it is a coming booking for the same service, a block on her file or a closed house;
// the booking on 12/03 for `barba` does not.
test.each<[name: string, records: Record<string, Data>, told: boolean]>([
  ['who comes for something else', {}, true],
  ['who comes for the same', { [`${E}/agendamentos/next`]: { servicos: ['corte'] } }, false],
  ['whom the staff has blocked', { [`${E}/clientes/ana`]: { bloqueio: { ativo: true } } }, false],
  ['the clients of a closed house', { [E]: { admin: { ativo: false } } }, false],
])('an invitation to come back for one service: %s', async (_, records, told) => {
  const { db, put, rule, book, pass } = await shop();
  await put({
    [`${E}/servicos/corte`]: { nome: 'Feminino', nomeCompleto: 'Corte Feminino', ativo: true },
  });
  await rule(
    Tipo.AvisoRetornoServico,
    { diasAposUltimoAtendimento: 7, horarioEnvio: '08:00' },
    { servicos: ['corte'] },
  );
  await book('last', { data: '2031-03-03', inicio: '10:00', situacao: 'Realizado' });
  await book('next', { data: '2031-03-12', servicos: ['barba'] });
  // Updates, not sets: the rows name just the fields that differ and keep the rest of the house,
  // the file and the booking.
  await db.commit(Object.entries(records).map(([update, value]) => ({ update, value })));
  await pass();
  // The message has to use `nomeCompleto`, as "Feminino" alone would not say which service is
  // meant.
  expect(texts(db)).toEqual(
    told ? [expect.stringContaining('03/03 às 10:00 - Corte Feminino!')] : [],
  );
});
