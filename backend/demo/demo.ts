/*
 * Fills a project in a fixed order of commits, because later steps read what earlier ones stored:
 * platform documents, people, establishments, bookings, then the records of one establishment
 * after another, and last the site and the finished mark. People are signed up through the app's
 * own function with a session of their own, while establishments are written directly as
 * documents. `id` ties all this together: documents refer to each other by hashing the same key,
 * so generated ids need not be passed around, and a second run after a stop writes to the same
 * ids.
 */
import { createHash } from 'node:crypto';
import app from '../../package.json' with { type: 'json' };
import { TipoTermosServicos } from '../../src/app/core/enums/estabelecimento';
import { PermissoesProfissional } from '../../src/app/core/enums/profissional';
import { configPadraoAgendamentos } from '../../src/app/core/establishment/estabelecimento.rules';
import { reserved } from '../documents/path';
import type { Call } from '../domain/call';
import { functions } from '../domain/functions';
import type { Data, Documents, Write } from '../types';
import type { Files } from '../wire/files';
import { demoBookings, weeklyVisit } from './bookings';
import { clientRecords } from './client-records';
import { clientFiles } from './clients';
import { demoClientNotifications, demoSentNotifications } from './client-notifications';
import { demoFinance, demoPayouts } from './finance';
import { demoInvoices } from './invoices';
import { demoMenu } from './menu';
import { demoOrders } from './orders';
import { icon, logo, portrait, theme, wallpaper } from './pictures';
import { CATEGORIAS, CIDADES, ESTABELECIMENTOS, PESSOAS, type Estabelecimento } from './records';
import { demoSite } from './site';
import { demoTabs } from './tabs';

/**
 * Stored empty at the start and with `data` at the end; only with `data` does the demo count as
 * made.
 */
const MADE = `${reserved('demo')}/feita`;

/**
 * The session is left out because nobody is signed in at this point; `register` adds one for each
 * person.
 */
export type DemoCall = Omit<Call, 'session'> & { files: Files };

/**
 * Fills an empty project with establishments, their people and what they offer, by the same functions and
 * documents that the app uses. Ids follow from the names: a start that was cut short is simply made again. Where
 * stored documents were `damaged` the mark may be among them, and what people changed since must stay.
 */
export async function makeDemo(call: DemoCall, damaged = false): Promise<void> {
  const { db } = call;
  // A mark without `data` comes from a run that stopped midway, so everything is made again.
  if (db.get(MADE)?.['data']) return;
  // Sets the mark without filling anything when establishments are there. A damaged store that has
  // none goes on and is filled from the start.
  if (damaged && db.count('/estabelecimentos')) return db.commit([mark()]);
  // In front of all that people may change: where the file is cut, it is the last to go.
  await db.commit([{ set: MADE, value: {} }, ...platform()]);
  // Has to come before the establishments, whose staff and client files copy names and photos from
  // the stored profiles.
  for (const number of PESSOAS.keys()) await register(number, call);
  // The establishments can be built at the same time because from the store they read just the
  // profiles, not each other. Their documents then land in one commit.
  await db.commit([
    { update: `/permissoes/${id('helena')}`, value: { administradorGeral: true } },
    ...(
      await Promise.all(ESTABELECIMENTOS.map((one, number) => establishment(one, number, call)))
    ).flat(),
  ]);
  // Stored in a commit of their own, because `clientRecords` and `demoSentNotifications` read the
  // bookings back later.
  await db.commit(
    ESTABELECIMENTOS.flatMap((one) => demoBookings(id(one.key), regulars(one), id, db)),
  );
  await db.commit(weeklyVisit(id('petshop'), db));
  // One establishment at a time, with a commit between steps. `clientRecords` comes before the
  // sent messages because for the clinic it adds bookings, and the messages are chosen from the
  // bookings in the store.
  for (const one of ESTABELECIMENTOS) {
    const making = {
      db,
      id,
      picture: (key: string, doc: string, content: string) => picture(key, doc, content, call),
    };
    await db.commit(await demoMenu(one, making));
    await demoOrders(one, making);
    await db.commit(await demoFinance(one, making));
    await db.commit(await demoPayouts(one, making));
    await db.commit(await clientRecords(one, making));
    await db.commit([...demoTabs(one, making), ...demoSentNotifications(one, making)]);
  }
  const site = await demoSite({
    id,
    picture: (key, doc, content) => picture(key, doc, content, call),
  });
  // The mark is part of the last commit, so a stop before this point leaves it without `data` and
  // the next start makes the demo again.
  await db.commit([...demoInvoices(id), ...site, mark()]);
}

const mark = (): Write => ({ set: MADE, value: { data: new Date() } });

/** The ways into the demo, as the terminal shows them. */
export function demoSignIns(): string[] {
  // The filter has already dropped people without a `papel`, hence the `!`. The pattern removes
  // +55, puts the next two digits in brackets and sets a dash after the five that follow.
  return PESSOAS.filter(({ papel }) => papel).map(
    ({ papel, telefone, nome }) =>
      `${papel!.padEnd(28)} ${telefone.replace(/^\+55(..)(.....)/, '($1) $2-')}   ${nome}`,
  );
}

/** Looks like the ids that the app makes, but is always the same for the same name. */
export function id(key: string): string {
  // Base64 may contain "+", "/" and "=", which the pattern strips, so letters and digits remain.
  // The key alone decides the result: 'ana' has the same id under /usuarios and under an
  // establishment's clients. Changing a key in one place therefore breaks references built from
  // the old one elsewhere.
  const text = createHash('sha256').update(key).digest('base64').replace(/\W/g, '');
  return text.slice(0, 20);
}

function platform(): Write[] {
  // Stored twice below, under its own number and as `atual`.
  const current = {
    versao: app.version,
    atual: { android: true, ios: true, web: true },
    revisao: {},
  };
  const terms =
    '<p>Este é um ambiente de demonstração: as pessoas e os estabelecimentos são fictícios.</p>';
  // The rest patterns collect every field but `key` and `nome`, so a field added to `CIDADES` ends
  // up in `localizacao`, and one added to `CATEGORIAS` in `cor`.
  return [
    { set: `/versoesAplicativo/${app.version}`, value: current },
    { set: '/versoesAplicativo/atual', value: current },
    {
      set: '/configuracoes/termosUso',
      value: {
        dataAtualizacao: new Date('2026-01-01T12:00:00Z'),
        texto: { tipo: 'texto', html: terms, texto: null },
      },
    },
    ...CIDADES.map(({ key, nome, ...localizacao }) =>
      record('/cidades', key, { nome, localizacao }),
    ),
    ...CATEGORIAS.map(({ key, nome, ...cor }) =>
      record('/categorias', key, { nome, cor, palavrasChaves: '' }),
    ),
  ];
}

/** Signs a person up as the app does after the first sign-in. */
async function register(number: number, call: DemoCall): Promise<void> {
  const { identity, project } = call;
  const { key, nome, telefone, diaMesAniversario, cabeloLongo } = PESSOAS[number];
  // The uid belongs to the account of this phone number, so the function called below acts as that
  // person and not as an administrator.
  const session = { uid: await identity.accountByPhone(project, telefone), phone: telefone };
  const profile = `/usuarios/${id(key)}`;
  // Stored ahead of the profile, which carries the reference to it.
  const foto = await picture(`foto ${key}`, profile, portrait(number, !!cabeloLongo), call);
  const usuario = {
    id: id(key),
    nome,
    foto,
    diaMesAniversario,
    anoNascimento: String(1980 + number),
    termosUso: { device: null, localizacao: null },
  };
  await functions['salvarCadastro']({ usuario }, { ...call, session });
}

async function establishment(
  one: Estabelecimento,
  number: number,
  call: DemoCall,
): Promise<Write[]> {
  const { key, nome, cores } = one;
  const path = `/estabelecimentos/${id(key)}`;
  // In the establishment's document later fields win, so `one.campos` can replace the defaults
  // before it. The Set drops repeats, since a professional may also be administrator or client and
  // needs one file. Pets are keyed by who is responsible, so a second pet of the same person would
  // overwrite the first.
  return [
    record('/estabelecimentos', key, {
      nome,
      palavrasChaves: one.palavrasChaves,
      descricao: one.descricao,
      endereco: one.endereco,
      localizacao: {
        localizacao: one.localizacao,
        endereco: one.endereco,
        pontoReferencia: null,
        completo: null,
      },
      fusoHorario: 'America/Sao_Paulo',
      icone: await picture(`icone ${key}`, path, icon(key, cores), call),
      logomarca: await picture(`logomarca ${key}`, path, logo(key, cores), call),
      papelParede: await picture(`papelParede ${key}`, path, wallpaper(key, cores), call),
      categorias: [id(one.categoria)],
      cidades: [id(one.cidade)],
      funcionalidades: one.funcionalidades,
      bucketAmazonS3: `demo-${key}`,
      informativos: [],
      admin: {
        ativo: true,
        nome: key,
        descricao: one.descricao,
        coresDesign: theme(cores),
        manifest: JSON.stringify({ name: nome, short_name: nome, theme_color: cores.primary }),
      },
      ...configPadraoAgendamentos,
      mostrarValor: true,
      ...one.campos,
    }),
    ...staff(one, path, call.db),
    // Staff are chosen among the clients.
    ...[...new Set([...Object.keys(one.clientes), one.administrador, ...one.profissionais])].map(
      (client) => clientFile(path, client, call.db),
    ),
    ...clientFiles(number, CLIENT_FILES).map((file) => ({
      set: `${path}/clientes/${file.usuario}`,
      value: file,
    })),
    ...(one.pets ?? []).map(({ nome, responsavel, campos }) =>
      record(`${path}/pets`, `pet ${responsavel}`, {
        nome,
        responsaveis: [id(responsavel)],
        ...campos,
      }),
    ),
    ...texts(one, path),
    ...demoClientNotifications(one, { id }),
    { set: `${path}/feriados/${CHRISTMAS}`, value: { data: CHRISTMAS, nome: 'Natal' } },
    ...catalogue(one, path, call.db),
  ];
}

/**
 * Names from `clientFiles` start to repeat beyond 60, and `pets` needs at least ten of these
 * files.
 */
const CLIENT_FILES = 60;
/**
 * The year is the one in which the module loads. The text is both the document's name and its
 * `data`.
 */
const CHRISTMAS = `${new Date().getFullYear()}-12-25`;

/** Those with the app, in turn, and what they come for. */
const regulars = ({ clientes, pets }: Estabelecimento) =>
  Object.entries(clientes).map(([client, servico]) => ({
    usuario: id(client),
    servico,
    pet: pets && id(`pet ${client}`),
  }));

function texts({ sobre, termos }: Estabelecimento, path: string): Write[] {
  // Keeps the same paragraphs in two forms: two paragraphs a and b become plain text with a blank
  // line between them, and two `p` elements as html.
  const block = (paragraphs: string[]) => ({
    tipo: 'texto',
    index: 0,
    texto: paragraphs.join('\n\n'),
    html: paragraphs.map((paragraph) => `<p>${paragraph}</p>`).join(''),
  });
  // Without `termos` no document for the terms is written.
  return [
    {
      set: `${path}/sobre/principal`,
      value: { titulo: 'Sobre nós', ativo: true, conteudo: { 0: block(sobre) } },
    },
    ...(termos
      ? [
          {
            set: `${path}/config/termosServicos`,
            value: { tipo: TipoTermosServicos.Texto, link: null, texto: block([termos]) },
          },
        ]
      : []),
  ];
}

/**
 * The same list goes to every professional, whatever the establishment offers.
 */
const STAFF_RIGHTS = [
  PermissoesProfissional.agendaPodeAgendarHorarios,
  PermissoesProfissional.agendaPodeAtualizarSituacaoHorarios,
  PermissoesProfissional.agendaPodeAtualizarProntuarioAtendimentos,
  PermissoesProfissional.agendaPodeAtualizarSituacaoPagamento,
  PermissoesProfissional.agendaPodeIndisponibilizarHorarios,
  PermissoesProfissional.agendaPodeVisualizarSuaComissao,
  PermissoesProfissional.podeVisualizarChat,
  PermissoesProfissional.clientesPodeVisualizarTelefone,
  PermissoesProfissional.restaurantesPainelPedidos,
  PermissoesProfissional.restaurantesExecucaoPedidos,
  PermissoesProfissional.restaurantesPodeAtualizarPedido,
  PermissoesProfissional.comandaPodeAdicionar,
];

function staff(one: Estabelecimento, path: string, db: Documents): Write[] {
  const administrator = id(one.administrador);
  const { nome } = profile(one.administrador, db);
  return [
    {
      set: `${path}/administradores/${administrator}`,
      value: { usuario: administrator, nome, dataCadastro: new Date() },
    },
    ...one.profissionais.map((key, ordem): Write => {
      // Name and photo are copied from the profile as it is now, so the person must be registered
      // already.
      const { nome, foto } = profile(key, db);
      // An agenda names its professional; here the link is turned round, so that the professional
      // also lists the agendas.
      const agendas = one.agendas.filter(({ profissional }) => profissional === key);
      const value = {
        usuario: id(key),
        nome,
        foto,
        ordem,
        permissoes: STAFF_RIGHTS,
        agendas: agendas.map((agenda) => id(agenda.key)),
      };
      return { set: `${path}/profissionais/${id(key)}`, value };
    }),
  ];
}

function clientFile(path: string, key: string, db: Documents): Write {
  const { nome, foto, telefone, diaMesAniversario, anoNascimento } = profile(key, db);
  // `dataUltimoAcesso`, added below, sets people with the app apart: `clientFiles` leaves it out,
  // and the clinic's `classmates` are chosen by its absence.
  const value = { usuario: id(key), nome, foto, telefone, diaMesAniversario, anoNascimento };
  return {
    set: `${path}/clientes/${id(key)}`,
    value: { ...value, dataUltimoAcesso: new Date() },
  };
}

function catalogue(one: Estabelecimento, path: string, db: Documents): Write[] {
  const ids = (keys: string[]) => keys.map(id);
  // The establishment's key in front gives equal names in two establishments different ids. A
  // document and the references to it go through the same helper, so they agree. `classmates` in
  // client-records.ts spells out 'clinica Pilates' by hand, so a change of this pattern must be
  // made there too.
  const service = (nome: string) => `${one.key} ${nome}`;
  const step = (nome: string) => `${one.key} etapa ${nome}`;
  const notice = (titulo: string) => `${one.key} informativo ${titulo}`;
  // `campos` follows the defaults and can replace them, but in services `agendaAmbiente` comes
  // later still, so `sala` alone decides it. `made` holds the optional lists, which become null
  // when missing. `ordem` is the position in the list. Opening hours are even keyed by position,
  // so reordering them moves the rules to other ids.
  return [
    ...one.agendas.map(({ key, nome, profissional, campos }, ordem) =>
      record(`${path}/agenda`, key, {
        nome,
        ordem,
        ativa: true,
        oculta: false,
        mostrarValor: true,
        foto: profissional ? profile(profissional, db).foto : null,
        cidade: id(one.cidade),
        tamanhoAgenda: 30,
        atendimentosParalelos: 1,
        ...campos,
      }),
    ),
    ...(one.etapas ?? []).map(({ agendas, ...etapa }) =>
      record(`${path}/etapasServicos`, step(etapa.nome), {
        ...etapa,
        ocupaQuantasAgendas: agendas.length,
        agendas: ids(agendas),
      }),
    ),
    ...(one.informativos ?? []).map(({ titulo, descricao, campos }) =>
      record(`${path}/informativosServicos`, notice(titulo), {
        titulo,
        descricao,
        campoPreenchimento: false,
        tipo: 'texto',
        obrigatorio: null,
        ...campos,
      }),
    ),
    ...(one.modelos ?? []).map((modelo) =>
      record(`${path}/modelosProntuariosAtendimento`, `${one.key} modelo ${modelo.nome}`, modelo),
    ),
    ...one.servicos.map(({ nome, pai, agendas, sala, duracao, valor, campos, ...made }, ordem) =>
      record(`${path}/servicos`, service(nome), {
        nome,
        duracao,
        valor,
        ordem,
        ativo: true,
        publico: true,
        atendimentosSimultaneos: 1,
        nomeCompleto: nome,
        idServicoPai: pai ? id(service(pai)) : null,
        agendas: ids(agendas),
        etapas: made.etapas ? ids(made.etapas.map(step)) : null,
        informativos: made.informativos ? ids(made.informativos.map(notice)) : null,
        ...campos,
        agendaAmbiente: sala ? id(sala) : null,
      }),
    ),
    ...one.horarios.map((rule, number) =>
      record(`${path}/horariosAtendimento`, `${one.key} horario ${number}`, {
        ...rule,
        agendas: ids(one.agendas.map(({ key }) => key)),
        servicos: [],
        atendeServicos: null,
      }),
    ),
  ];
}

/**
 * The `!` takes for granted that the person was registered; with an unknown key, the callers fail
 * as they take fields out of the result.
 */
const profile = (key: string, db: Documents) => db.get(`/usuarios/${id(key)}`)!;

/**
 * Hashes the key itself, unlike the `record` in client-records.ts, which expects a finished id.
 */
function record(collection: string, key: string, value: Data): Write {
  return { set: `${collection}/${id(key)}`, value: { id: id(key), ...value } };
}

/** Stores a drawing as an uploaded picture of the document `doc` and gives the reference to keep there. */
async function picture(key: string, doc: string, content: string, call: DemoCall): Promise<Data> {
  const type = 'image/svg+xml';
  // The id and the file name come from the same key, so a repeated run uses the same path and
  // document.
  const file = { id: id(key), doc, caminho: `${doc}/${id(key)}.svg` };
  const url = await call.files.put(call.project, file.caminho, type, content);
  // Committed at once, apart from the caller's writes, so the image's document may exist before
  // the one named in `doc`.
  await call.db.commit([{ set: `/imagens/${file.id}`, value: { ...file, url, mimeType: type } }]);
  return { ...file, url };
}
