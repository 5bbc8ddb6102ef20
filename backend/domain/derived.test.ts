/*
 * Checks the documents that triggers derive from others: roles, notices, published option lists,
 * picture addresses and trimmed logs. Each test starts with a newly opened store, commits source
 * documents through "set" or db.commit, and reads back what the triggers made of them.
 * Expectations build on the commits before them, so the order of steps within a test matters.
 */
import { beforeEach, expect, test } from 'vitest';
import { openStores } from '../documents/stores';
import type { Data, Documents } from '../types';
import { followClock } from './passing-time';
import { triggers } from './triggers';

let db: Documents;
// The void drops the assigned value, as Vitest would take a function returned from here for a
// cleanup.
beforeEach(async () => void (db = (await openStores(null, triggers)).get('teste').documents));

const E = '/estabelecimentos/e';
/**
 * All documents given go into one commit, so triggers get them as one set of changes; separate
 * calls are used where the order of writing is what is tested.
 */
const set = (documents: Record<string, Data>) =>
  db.commit(Object.entries(documents).map(([path, value]) => ({ set: path, value })));
/**
 * Option lists are stored as JSON text in one field. If the document is missing, JSON.parse gets
 * "undefined" and throws, so an absent list cannot pass for an empty one.
 */
const options = (path: string) => JSON.parse(String(db.get(path)?.['opcoes']));

test('roles follow the staff and client records', async () => {
  const roles = () => db.get('/permissoes/p')?.['estabelecimentos'];
  await set({
    '/permissoes/p': { usuario: 'p', administradorGeral: false, estabelecimentos: {} },
    [`${E}/clientes/p`]: { usuario: 'p', nome: 'P' },
  });
  // A client record alone gives no role; it counts once it has a dataUltimoAcesso, as the next
  // commit shows.
  expect(roles()).toEqual({});
  await set({
    [`${E}/clientes/p`]: { usuario: 'p', nome: 'P', dataUltimoAcesso: new Date() },
    [`${E}/profissionais/p`]: { usuario: 'p', agendas: ['a', 'b'] },
    [`${E}/administradores/q`]: { usuario: 'q' },
  });
  const none = { administrador: false, profissional: false, cliente: false, agendas: [] };
  expect(roles()).toEqual({
    e: { ...none, profissional: true, cliente: true, agendas: ['a', 'b'] },
  });
  // Being an administrator does not create a permissions document for somebody who has none.
  expect(db.get('/permissoes/q')).toBeNull();

  await db.commit([{ delete: `${E}/profissionais/p` }, { delete: `${E}/clientes/p` }]);
  // With the last role gone the establishment's key goes too, instead of staying with every flag
  // false.
  expect(roles()).toEqual({});
});

// Seven notices differ from one another in a single respect each, so that the final list shows
// which respects protect a notice from deletion.
test('who leaves the staff is told no more of its clients', async () => {
  const inbox = '/notificacoes/metodos/aplicativo';
  const notice = { usuario: 'p', estabelecimento: 'e', tipo: 'NOVO_AGENDAMENTO' };
  const message = { ...notice, tipo: 'NOVA_MENSAGEM_CLIENTE' };
  await set({
    '/permissoes/p': { usuario: 'p', estabelecimentos: {} },
    [`${E}/profissionais/p`]: { usuario: 'p' },
    [`${E}/administradores/p`]: { usuario: 'p' },
    [`${inbox}/booking`]: notice,
    [`${inbox}/chat`]: { ...message, info: { cliente: 'q' } },
    [`${inbox}/seen`]: { ...notice, dataVisualizacao: new Date() },
    [`${inbox}/elsewhere`]: { ...notice, estabelecimento: 'f' },
    [`${inbox}/colleague`]: { ...notice, usuario: 'q' },
    [`${inbox}/own`]: { ...message, info: { cliente: 'p' } },
    [`${inbox}/reminder`]: { ...notice, tipo: 'Lembrete do Agendamento' },
  });
  await db.commit([{ delete: `${E}/administradores/p` }]);
  // Still on the staff as a professional, p keeps all seven; only the loss of the last staff
  // record clears anything.
  expect(db.ids(inbox)).toHaveLength(7);
  await db.commit([{ delete: `${E}/profissionais/p` }]);
  // The unread booking notice and the unread message from client q are gone. What stays was seen
  // already, belongs to another establishment or user, concerns p as a client, or is a reminder.
  expect(db.ids(inbox).sort()).toEqual(['colleague', 'elsewhere', 'own', 'reminder', 'seen']);
});

test('the directory names an establishment with its cities, categories and clients', async () => {
  await set({
    '/cidades/c': { id: 'c', nome: 'Gramado', localizacao: { latitude: 1, longitude: 2 } },
    '/categorias/k': {
      id: 'k',
      nome: 'Barbearias',
      palavrasChaves: 'barba',
      cor: { clara: '#fff', escura: '#000' },
    },
    [E]: {
      id: 'e',
      nome: 'Navalha',
      palavrasChaves: 'corte',
      cidades: ['c'],
      categorias: ['k'],
      admin: { ativo: true },
      filiais: [{ valor: 'a', label: 'Águas' }],
    },
    '/estabelecimentos/a': { id: 'a', nome: 'Águas' },
    [`${E}/clientes/1`]: { usuario: '1' },
    [`${E}/clientes/2`]: { usuario: '2' },
  });
  // One of two clients leaves, so the count below must go down to 1 and not merely have been right
  // at the start.
  await db.commit([{ delete: `${E}/clientes/1` }]);
  // The new city name has to reach the establishment's entry although the establishment itself is
  // not written again.
  await db.commit([
    { update: '/cidades/c', value: { nome: 'Canela' } },
    // Deleted before a change that was made offline.
    { set: '/cidades/deleted', value: { localizacao: null } },
  ]);
  const [aguas, navalha] = options('/opcoes/estabelecimentos');
  // This establishment has neither an admin field nor clients, which must give false and 0 rather
  // than leave the fields out.
  expect(aguas).toMatchObject({ valor: 'a', extras: { ativo: false, qtdClientes: 0 } });
  // The search text joins the name and keywords of the establishment, those of its category and
  // the city's current name. The establishment itself heads its list of branches.
  expect(navalha).toMatchObject({
    valor: 'e',
    label: 'Navalha',
    extras: {
      ativo: true,
      cidades: ['c'],
      categorias: ['k'],
      qtdClientes: 1,
      nomeCidade: 'Canela',
      infoBusca: 'Navalha corte Barbearias barba Canela',
      filiais: [
        { valor: 'e', label: 'Navalha' },
        { valor: 'a', label: 'Águas' },
      ],
    },
  });
  // The city that was stored without a name is not offered.
  expect(options('/opcoes/cidades')).toEqual([
    { valor: 'c', label: 'Canela', extras: { localizacao: { latitude: 1, longitude: 2 } } },
  ]);
});

test('the service tree holds what booking needs', async () => {
  // The defaults describe an active, public, top-level service of half an hour; each case below
  // states just what differs.
  const service = (id: string, value: Data) => ({
    [`${E}/servicos/${id}`]: {
      id,
      nome: id,
      idServicoPai: null,
      ativo: true,
      publico: true,
      duracao: '00:30',
      ...value,
    },
  });
  await set({
    ...service('dez', { ordem: 10, agendas: ['a'] }),
    ...service('sem', { agendas: ['a'] }),
    ...service('dois', { ordem: 2, agendas: ['x'] }),
    ...service('filho', { idServicoPai: 'dois', agendas: ['b'], duracaoCliente: '00:20' }),
    ...service('filha', { idServicoPai: 'dois', agendas: ['a', 'b'], etapas: ['t'] }),
    ...service('fora', { ativo: false }),
    [`${E}/etapasServicos/t`]: {
      id: 't',
      nome: 'Lavar',
      duracao: '00:10',
      ocupaQuantasAgendas: 0,
      agendas: ['a', 'b'],
    },
  });
  const tree = options(`${E}/opcoes/servicos`);
  // The order is numeric, since as text "10" would come before "2". A service without "ordem"
  // comes last, and the inactive one is missing.
  expect(tree.map(({ valor }: Data) => valor)).toEqual(['dois', 'dez', 'sem']);
  // A parent is offered on the agendas of its children: b from one and a, b from the other give a,
  // b, and its own x does not appear.
  expect(tree[0].extras.agendas).toEqual(['a', 'b']);
  expect(tree[0].filhos).toMatchObject([
    {
      valor: 'filha',
      labelCompleto: 'dois filha',
      extras: { etapas: [{ valor: 't', extras: { duracao: '00:10', ocupa: 0 } }] },
    },
    { valor: 'filho', extras: { duracao: '00:30', duracaoCliente: '00:20' } },
  ]);
  // An empty list of stages would make the service unbookable.
  expect(tree[1].extras).not.toHaveProperty('etapas');
  // No children is null, not an empty list.
  expect(tree[1].filhos).toBeNull();
  // The result is also written back to the service's own document, over the agendas that were set
  // there.
  expect(db.get(`${E}/servicos/dois`)).toMatchObject({
    possuiEspecializacaoAdmin: true,
    agendas: ['a', 'b'],
  });

  const deactivate = (id: string) =>
    db.commit([{ update: `${E}/servicos/${id}`, value: { ativo: false } }]);
  // Only the child on agenda b is left active, so a disappears from the parent.
  await deactivate('filha');
  expect(options(`${E}/opcoes/servicos`)[0].extras.agendas).toEqual(['b']);
  // Without specialisations it is again done by whom it was set up for.
  await deactivate('filho');
  // The agendas field was overwritten with a, b earlier, so this x has to come from a copy kept
  // elsewhere. Losing that copy would leave the parent with its children's agendas.
  expect(options(`${E}/opcoes/servicos`)[0].extras.agendas).toEqual(['x']);
});

test('a service made of steps follows them when one is changed or deleted', async () => {
  // Each step has an agenda of the same name, so the agendas of the service show which steps it
  // still has.
  const step = (id: string, duracao: string, ocupaQuantasAgendas: number) => ({
    [`${E}/etapasServicos/${id}`]: { id, nome: id, duracao, ocupaQuantasAgendas, agendas: [id] },
  });
  await set({
    ...step('andre', '00:20', 1),
    ...step('pausa', '00:10', 0),
    ...step('marina', '00:30', 1),
  });
  // The duration is 20 + 30 = 50 minutes, as the pause occupies no agenda. The 55 minutes for
  // customers match no sum: all three steps together take 60.
  await set({
    [`${E}/servicos/s`]: {
      nome: 'Fisioterapia',
      ativo: true,
      etapas: ['andre', 'pausa', 'marina'],
      agendas: ['andre', 'pausa', 'marina'],
      duracao: '00:50',
      duracaoCliente: '00:55',
    },
  });
  // Reads the published list and requires the service's document to agree with it, so each call
  // checks both places.
  const offered = () => {
    const { agendas, duracao, duracaoCliente } = options(`${E}/opcoes/servicos`)[0].extras;
    expect(db.get(`${E}/servicos/s`)).toMatchObject({ agendas, duracao, duracaoCliente });
    return [agendas.join(), duracao, duracaoCliente];
  };
  // What customers are told was typed.
  expect(offered()).toEqual(['andre,pausa,marina', '00:50', '00:55']);
  // A new name changes no time, so the typed 55 minutes must survive it.
  await db.commit([{ update: `${E}/etapasServicos/andre`, value: { nome: 'Dr. André' } }]);
  expect(offered()).toEqual(['andre,pausa,marina', '00:50', '00:55']);
  await set(step('andre', '01:15', 1));
  // With 75 minutes for the first step the service takes 75 + 30 = 105, or 01:45. The typed value
  // now gives way to the sum of all steps, 75 + 10 + 30 = 115, or 01:55.
  expect(offered()).toEqual(['andre,pausa,marina', '01:45', '01:55']);
  await db.commit([{ delete: `${E}/etapasServicos/andre` }]);
  // The deleted step takes its agenda and its time along: 30 minutes remain, and 10 + 30 = 40 for
  // customers.
  expect(offered()).toEqual(['pausa,marina', '00:30', '00:40']);
});

test('places of a restaurant are published, and categories know whether others are below them', async () => {
  const R = `${E}/restaurante`;
  await set({
    [`${R}/teleEntregas/todas/a`]: { id: 'a', nome: 'Bairros', ordem: 2, ativa: true, valor: 9 },
    [`${R}/teleEntregas/todas/b`]: { id: 'b', nome: 'Centro', ordem: 1, ativa: true },
    [`${R}/teleEntregas/todas/c`]: { id: 'c', nome: 'Praia', ordem: 0, ativa: false },
    [`${R}/cardapio/categorias/a`]: { id: 'a', idCategoriaPai: null },
    [`${R}/cardapio/categorias/b`]: { id: 'b', idCategoriaPai: 'a' },
  });
  // The inactive place is left out although its "ordem" of 0 would put it first. The price is
  // published both as a number and as text for display.
  expect(options(`${R}/teleEntregas`)).toMatchObject([
    { valor: 'b', label: 'Centro' },
    { valor: 'a', extras: { valor: 9, strValor: 'R$ 9,00' } },
  ]);
  // A category that never had others below it may lack the field, which counts as false here.
  const parents = () =>
    ['a', 'b'].map((id) => db.get(`${R}/cardapio/categorias/${id}`)!['possuiFilhas'] ?? false);
  expect(parents()).toEqual([true, false]);
  await db.commit([{ delete: `${R}/cardapio/categorias/b` }]);
  // Read without a default: once the last child is deleted, false must really be stored.
  expect(db.get(`${R}/cardapio/categorias/a`)!['possuiFilhas']).toBe(false);
});

test('the ways to pay are published by their order', async () => {
  const way = { formaPadrao: 'Pix', tarifa: 1, informacoes: [{ valor: 'Chave', label: 'a@b' }] };
  await set({
    [`${E}/formasPagamento/a`]: { ...way, nome: 'Banco A' },
    [`${E}/formasPagamento/b`]: { ...way, nome: 'Banco B', ordem: 1, publica: false },
    [`${E}/formasPagamento/c`]: { ...way, nome: 'Banco C', ativa: false },
  });
  // The fee is taken out of the expected extras, and toEqual would fail if it were published. The
  // list also shows that a way with an "ordem" precedes one without, that "publica" is true unless
  // set otherwise, and that inactive ways are left out.
  const { tarifa: _, ...extras } = way;
  expect(options(`${E}/opcoes/formasPagamento`)).toEqual([
    { valor: 'b', label: 'Banco B', extras: { ...extras, publica: false } },
    { valor: 'a', label: 'Banco A', extras: { ...extras, publica: true } },
  ]);
});

test('a picture’s address reaches its owner, whichever is written last', async () => {
  // What an owner stores about its picture has no url; the address is known only from the document
  // in /imagens.
  const reference = (id: string) => ({ id, doc: E, caminho: `${E}/${id}.jpeg` });
  const file = (id: string) => ({
    ...reference(id),
    url: `http://x/${id}`,
    mimeType: 'image/jpeg',
  });
  // The owner carries a date so that the test notices if writing the address into it turns the
  // date into something else.
  const date = new Date();

  await set({ [E]: { id: 'e', nome: 'E', icone: reference('i'), dataCadastro: date } });
  // Here the owner exists first and the picture's document follows.
  await set({ '/imagens/i': file('i') });
  expect(db.get(E)).toMatchObject({ icone: { url: 'http://x/i' }, dataCadastro: date });

  await set({ '/imagens/j': file('j') });
  // Now the other way round: the picture is already known when the owner is saved again without an
  // address, as an app would do that has only the reference.
  await set({ [E]: { id: 'e', nome: 'E', icone: reference('i') } });
  // The reference lies deep inside the content, and in another document than the one its "doc"
  // names; it gets its address all the same.
  await set({ [`${E}/sobre/principal`]: { conteudo: { 0: { imagem: reference('j') } } } });
  expect(db.get(E)).toMatchObject({ icone: { url: 'http://x/i' } });
  expect(db.get(`${E}/sobre/principal`)).toMatchObject({
    conteudo: { 0: { imagem: { url: 'http://x/j' } } },
  });
});

test('a file of this back end keeps no port in its address', async () => {
  const file = { id: 'i', doc: E, caminho: 'i.jpeg' };
  const at = (host: string) => `${host}/v0/b/x/o/i.jpeg?alt=media&token=t`;
  await set({ [E]: { id: 'e', nome: 'E', icone: file } });
  // Each pair gives the host sent and what should be left of it. The local host with its port is
  // cut off, leaving a path that begins with a slash, while another host stays as it is.
  for (const [sent, kept] of [
    ['http://127.0.0.1:4400', ''],
    ['https://files.example', 'https://files.example'],
  ]) {
    // The same picture is written again in each round, so its owner also has to follow a changed
    // address.
    await set({ '/imagens/i': { ...file, url: at(sent) } });
    expect(db.get('/imagens/i')).toMatchObject({ url: at(kept) });
    expect(db.get(E)).toMatchObject({ icone: { url: at(kept) } });
  }
});

test('of the apps’ reports the newest stay', async () => {
  // Ids count down from 9999 to 7700, so the newest report has the lowest id. All have four
  // digits, which keeps their order as text equal to that as numbers.
  for (let i = 0; i < 2300; i++) await set({ [`/logsBrowser/${9999 - i}`]: { i } });
  const left = db.list<{ i: number }>('/logsBrowser').map(({ i }) => i);
  // The newest report must be there, and from 2000 to 2199 in all; the margin allows for removing
  // old ones in batches rather than at each write.
  expect([Math.max(...left), left.length >= 2000, left.length < 2200]).toEqual([2299, true, true]);
  // Shows that the removed ones are the oldest, without gaps: if 2100 are left, the lowest number
  // must be 200.
  expect(Math.min(...left)).toBe(2300 - left.length);
});

test('who names ever new versions of the app fills nothing', async () => {
  const reports = (version: number) => `/erros/0.0.${version}/ocorrencias`;
  // Two reports for each version, so that a version has to be emptied entirely to vanish from the
  // count below.
  for (let i = 0; i < 30; i++)
    await set({ [`${reports(i)}/a`]: { i }, [`${reports(i)}/b`]: { i } });
  const kept = Array.from({ length: 30 }, (_, i) => i).filter((i) => db.count(reports(i)));
  // The ten versions reported last stay. Comparing version names as text would not give this,
  // since "0.0.9" sorts after "0.0.29".
  expect(kept).toEqual([20, 21, 22, 23, 24, 25, 26, 27, 28, 29]);
});

test('whatever somebody stored, the others keep what is made of their records', async () => {
  // Open on every weekday, so the result does not depend on the day on which the test runs.
  const hours = { agendas: ['a'], dias: [0, 1, 2, 3, 4, 5, 6], inicio: '09:00', termino: '10:00' };
  await set({
    [E]: { id: 'e', nome: 'Navalha', admin: { ativo: true } },
    [`${E}/agenda/a`]: { id: 'a', ativa: true, tamanhoAgenda: 2 },
    [`${E}/horariosAtendimento/h`]: hours,
    [`${E}/servicos/s`]: { id: 's', nome: 'Corte', ativo: true, duracao: '00:30', agendas: ['a'] },
    [`${E}/clientes/c`]: { usuario: 'c', nome: 'Ana', dataUltimoAcesso: new Date() },
    [`${E}/formasPagamento/f`]: { nome: 'Pix', ativa: true },
    '/permissoes/c': { usuario: 'c' },
    '/cidades/c': { nome: 'Gramado' },
  });
  // Picks the entries of the valid records by id, because the odd records may add entries of their
  // own to the same lists.
  const made = () => ({
    shops: options('/opcoes/estabelecimentos').find(({ valor }: Data) => valor === 'e'),
    services: options(`${E}/opcoes/servicos`).find(({ valor }: Data) => valor === 's'),
    clients: options(`${E}/opcoes/clientes`).find(({ valor }: Data) => valor === 'c'),
    ways: options(`${E}/opcoes/formasPagamento`).find(({ valor }: Data) => valor === 'f'),
    days: db.list(`${E}/agenda/a/dias`),
  });
  const before = made();

  // For each collection, the names of fields that get every odd value in turn. A field that a
  // trigger starts to read belongs here as well.
  const fields: Record<string, string> = {
    '/estabelecimentos': 'id nome admin icone cidades categorias filiais fusoHorario agendamentos',
    '/categorias': 'id nome cor',
    '/cidades': 'id nome localizacao',
    '/usuarios': 'nome foto',
    '/imagens': 'id doc url',
    '/notificacoes/info/tokens': 'token usuario',
    [`${E}/agenda`]: 'id ativa tamanhoAgenda fatorHorariosAgenda atendimentosParalelos',
    [`${E}/agenda/a/excecoes`]: 'data inicio termino',
    [`${E}/horariosAtendimento`]: 'agendas dias inicio termino servicos',
    [`${E}/servicos`]:
      'id nome idServicoPai ordem duracao agendas agendaAmbiente etapas informativos',
    [`${E}/etapasServicos`]: 'id nome duracao agendas',
    [`${E}/formasPagamento`]: 'nome ordem informacoes',
    [`${E}/profissionais`]: 'usuario agendas',
    [`${E}/clientes`]: 'usuario nome telefone foto diaMesAniversario dataUltimoAcesso',
    [`${E}/agendamentos`]: 'usuario data inicio termino duracao agendas etapas situacao replica',
    [`${E}/clientes/c/mensagens`]: 'usuario mensagem ref estabelecimento dataCadastro',
    [`${E}/clientes/c/avaliacoes`]: 'dataAvaliacao imagens',
    [`${E}/pets`]: 'nome responsaveis foto',
    [`${E}/prontuariosAtendimento`]: 'cliente data imagens',
    [`${E}/lancamentos`]: 'tipo cliente data dataLancamento valores agendamentos pacote valor',
    [`${E}/comandas`]: 'data cliente agendas',
    [`${E}/restaurante/pedidos/realizados`]: 'cliente data itens',
  };
  // The rest of each odd record looks ordinary and active, so that it is not passed over before
  // its odd field is read.
  const usual = { ativo: true, ativa: true, nome: 'X', data: '2026-01-01', inicio: '09:00' };
  // Wrong types, impossible times, numbers out of range, nested and null items, and text with
  // slashes, which would change a path if it were used as an id.
  const odd = [5, true, 'x/..', '99:99', 1e9, -1, [null], [[5]], ['x/y'], { a: null }, new Date(0)];
  const everyMinute = followClock(db);
  // Each record is a commit of its own with its own id, for example "ativa0" with the value 5, so
  // an odd value meets the triggers alone and does not overwrite another.
  for (const [collection, names] of Object.entries(fields))
    for (const name of names.split(' '))
      for (const [i, value] of odd.entries())
        await set({ [`${collection}/${name}${i}`]: { ...usual, [name]: value } });
  // The clock's work runs after all odd records are stored, so it has to cope with them too.
  await everyMinute();
  // They are clients, too.
  const extras = { ...before.shops.extras, qtdClientes: db.count(`${E}/clientes`) };
  expect(made()).toEqual({ ...before, shops: { ...before.shops, extras } });
});
