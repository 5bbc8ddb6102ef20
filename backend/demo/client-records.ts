/*
 * Builds what an establishment keeps about its clients as a list of writes, with the content
 * chosen by the establishment's key. Client files and bookings must already be in `db`, since
 * clients are picked and messages linked by reading them back. The caller commits the returned
 * writes, but the clinic part commits extra bookings itself, because its visit records are read
 * from the store afterwards, and pictures are stored as they are made. Ids come from fixed keys or
 * from booking ids, while many dates count back from now, so a repeated run meets the same
 * documents.
 */
import { CategoriaControle, SexoPet } from '../../src/app/core/enums/pet';
import { SituacoesAgendamento } from '../../src/app/core/enums/agendamento';
import type { Cliente } from '../../src/app/clients/cliente.model';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import { addDays, clockOf, DAY } from '../domain/clock';
import type { Data, Documents, Write } from '../types';
import { icon, spine, type Emblem } from './pictures';
import type { Estabelecimento } from './records';

export interface Making {
  /**
   * Writes that still wait in a returned list can't be read here; what a later step needs has to
   * be committed first.
   */
  db: Documents;
  /** Makes ids, always the same ones. */
  id: (key: string) => string;
  /** Stores a drawing for a document and gives the reference to keep there. */
  picture: (key: string, doc: string, content: string) => Promise<Data>;
}

/**
 * What an establishment knows of its clients: files in every state, pets, health plans, assessments, records of past
 * visits, and conversations. Follows the bookings, some of which it is about.
 */
export async function clientRecords(one: Estabelecimento, making: Making): Promise<Write[]> {
  const { db, id } = making;
  const path = `/estabelecimentos/${id(one.key)}`;
  // The entries are evaluated from left to right, so files and conversations read the store before
  // the clinic adds its own bookings.
  return [
    ...files(one, path, db, id),
    ...conversations(one, path, db, id),
    ...(one.key === 'clinica' ? await clinic(one, path, making) : []),
    ...(one.key === 'petshop' ? await pets(one, path, making) : []),
  ];
}

/**
 * Fractions work too: daysAgo(0.5) is twelve hours ago.
 */
export const daysAgo = (days: number) => new Date(Date.now() - days * DAY);

/** Clients whose files the staff keeps; their ids are phone numbers. */
const withoutApp = (path: string, db: Documents) =>
  db.ids(`${path}/clientes`).filter((client) => client.startsWith('+'));

/**
 * Gives the first six clients without the app one special state each, by position: `changes[i]`
 * goes to the i-th id. With fewer clients the last states are left out. These are updates with
 * just the changed fields, because the files are already stored.
 */
function files(
  one: Estabelecimento,
  path: string,
  db: Documents,
  id: (key: string) => string,
): Write[] {
  const { today } = clockOf(db.get(path));
  // Turns a distance from the establishment's today into the stored day/month form: 2026-03-05
  // becomes 05/03. Zero is a birthday today, 1 is tomorrow.
  const birthday = (days: number) => {
    const [, mes, dia] = addDays(today, days).split('-');
    return { diaMesAniversario: `${dia}/${mes}` };
  };
  const changes: Data[] = [
    {
      apelido: 'Duda',
      email: 'duda@exemplo.com.br',
      telefone2: '(51) 3333-1020',
      estadoCivil: 'Casado',
      profissao: 'Professora',
      cpf: '529.982.247/25',
      rg: '3049578812',
      endereco: 'Rua da República',
      numero: '318',
      complemento: 'ap. 402',
      bairro: 'Cidade Baixa',
      cep: '90050-320',
      cidade: 'Porto Alegre',
      observacoes: 'Prefere ser atendida de manhã.\nAvisar por telefone se houver atraso.',
      ...birthday(0),
    },
    {
      bloqueio: {
        ativo: true,
        mensagem: 'Há valores em aberto. Fale conosco para voltar a marcar horários!',
      },
      ...birthday(1),
    },
    { apelido: 'Gringo', observacoes: 'Mora em Montevidéu, vem uma vez por mês.', ...birthday(1) },
    { anoNascimento: null, ...birthday(5) },
    { diaMesAniversario: '29/02', anoNascimento: '1992' },
    { diaMesAniversario: null, anoNascimento: null },
  ];
  // This id is a hash and not a phone number, so it has no leading "+" and `withoutApp` passes
  // over this client.
  const semTelefone = id(`cliente sem telefone ${one.key}`);
  return [
    ...withoutApp(path, db)
      .slice(0, changes.length)
      .map((client, i) => ({ update: `${path}/clientes/${client}`, value: changes[i] })),
    {
      set: `${path}/clientes/${semTelefone}`,
      value: { usuario: semTelefone, nome: 'Dona Iracema', observacoes: 'Não usa telefone.' },
    },
  ];
}

/** Each line begins with who wrote it: ">" the client, "<" the staff. */
interface Conversation {
  /**
   * A key such as 'ana', which `id` turns into the user's id.
   */
  client: string;
  lines: string[];
  /** How many of the last lines the other side has not read. */
  unread?: number;
  /** Hours since the last line. */
  ago: number;
  /**
   * Links every message of the conversation to the client's latest booking.
   */
  aboutBooking?: boolean;
}

/**
 * The Record type asks for an entry for each emblem, so a new emblem won't compile until it has a
 * list here, even an empty one.
 */
const CONVERSATIONS: Record<Emblem, Conversation[]> = {
  barbearia: [
    {
      client: 'ana',
      ago: 0.4,
      unread: 2,
      aboutBooking: true,
      lines: [
        '> Oi! Posso levar meu filho junto no horário?',
        '< Claro, Ana! Tem café e um sofá para ele esperar.',
        '> Ótimo, obrigada!',
        '> E dá para cortar o cabelo dele também, se sobrar tempo?',
      ],
    },
    {
      client: 'camila',
      ago: 20,
      unread: 1,
      lines: [
        '> Vocês vendem aquela pomada que o Diego usou?',
        '< Vendemos sim, R$ 45. Guardamos uma para você: https://www.exemplo.com.br/pomada',
      ],
    },
    {
      client: 'otavio',
      ago: 50,
      lines: Array.from({ length: 18 }, (_, i) => [
        `> Bom dia! Tem horário para a barba na semana ${i + 1}?`,
        '< Bom dia, Otávio! Tem sim, é só escolher pelo aplicativo.',
      ]).flat(),
    },
  ],
  clinica: [
    {
      client: 'julia',
      ago: 2,
      unread: 1,
      lines: ['< Oi, Júlia, como está o ombro?', '> Bem melhor! Já consigo erguer o braço.'],
    },
    {
      client: 'ana',
      ago: 70,
      aboutBooking: true,
      lines: [
        '> Preciso levar os exames antigos?',
        '< Traga, por favor, principalmente o raio X.',
        '> Combinado.',
      ],
    },
  ],
  petshop: [
    {
      client: 'camila',
      ago: 1,
      unread: 1,
      aboutBooking: true,
      lines: [
        '> O Thor está com medo do secador, vocês podem secar só com a toalha?',
        '< Podemos! Vai levar uns vinte minutos a mais.',
        '> Sem problema, obrigada!',
      ],
    },
    { client: 'pedro', ago: 120, lines: ['< O Frajola já pode vir buscar você!', '> A caminho!'] },
  ],
  restaurante: [
    {
      client: 'ana',
      ago: 30,
      lines: ['> Vocês têm massa sem glúten?', '< Temos três, Ana. É só avisar ao chegar.'],
    },
  ],
};

function conversations(
  one: Estabelecimento,
  path: string,
  db: Documents,
  id: (key: string) => string,
): Write[] {
  // `unread` counts from the end, whoever wrote the lines, so it should not exceed the run of
  // closing lines by one side.
  return CONVERSATIONS[one.key].flatMap(({ client, lines, unread = 0, ago, aboutBooking }) => {
    const cliente = id(client);
    // Finds the latest booking by its date text. The start value's empty date sorts before a real
    // one, so it gives way to the first booking. On equal dates the one later in the list wins.
    // The inner `one` is a booking and hides the establishment.
    const booking = db
      .list<Agendamento>(`${path}/agendamentos`, ['usuario', '==', cliente])
      .reduce((latest, one) => (latest.data > one.data ? latest : one), { data: '', id: '' });
    return lines.map((line, i) => {
      // Lines lie 0.3 hours, or 18 minutes, apart, counted back from `ago`: with `ago` 2 and two
      // lines, the first is 2.3 hours old and the last 2. `left` also settles what was read: with
      // `unread` 1 just the last line, where `left` is 0, has no `dataVisualizacao`; the others
      // were seen a minute after sending.
      const left = lines.length - i - 1;
      const dataCadastro = daysAgo((ago + left * 0.3) / 24);
      const ofStaff = line.startsWith('<');
      // The position in the key keeps apart lines with the same text, such as the repeated answers
      // to 'otavio'.
      const key = id(`mensagem ${one.key} ${client} ${i}`);
      return {
        set: `${path}/clientes/${cliente}/mensagens/${key}`,
        value: {
          id: key,
          estabelecimento: ofStaff,
          mensagem: line.slice(2),
          dataCadastro,
          usuario: ofStaff ? id(one.profissionais[0]) : cliente,
          ref: aboutBooking ? { tipo: 'agendamento', id: booking.id } : null,
          dataVisualizacao: left < unread ? null : new Date(dataCadastro.getTime() + 60_000),
        },
      };
    });
  });
}

/**
 * The name is stored and also hashed into the id, so renaming a template makes another document.
 */
const TEMPLATES = {
  'Avaliação inicial': 'Queixa:\nHistórico:\nExame físico:\nConduta:',
  'Evolução de fisioterapia': 'Dor (0 a 10):\nExercícios realizados:\nOrientações para casa:',
};

const VISITS = [
  'Dor 6 ao chegar, 3 ao sair.\nAlongamento de cadeia posterior e mobilização de ombro.',
  'Sem dor em repouso. Fortalecimento de manguito com elástico, três séries de doze.\nOrientada a compressa morna à noite.',
  'Melhora da postura sentada. Revisamos a altura da cadeira: https://www.exemplo.com.br/ergonomia',
  'Faltou aos exercícios de casa nesta semana. Retomamos do início, sem carga.',
];

/**
 * Pairs of `diagnostico` and `queixaPrincipal`, dealt out in turn; the second may be null.
 */
const ASSESSMENTS = [
  ['Hiperlordose lombar leve, encurtamento de isquiotibiais.', 'Dor nas costas ao fim do dia.'],
  ['Boa evolução: amplitude de ombro de 95 para 140 graus.', 'Ainda dói ao erguer peso.'],
  ['Escoliose discreta, sem mudança desde a última avaliação.', null],
] as const;

/** Pilates is done in groups: others come at the same time as who has booked around today. */
function classmates(today: string, path: string, { db, id }: Making): Write[] {
  // Files of people with the app are written with `dataUltimoAcesso`, so its absence picks those
  // the staff keeps. When there are classes this list must not be empty: the index below would be
  // NaN and taking `usuario` out of nothing would throw.
  const others = db
    .list<Cliente>(`${path}/clientes`)
    .filter(({ dataUltimoAcesso }) => !dataUltimoAcesso);
  // Keeps the days from three back to tomorrow, both included; as year-month-day text they compare
  // in date order.
  const classes = db
    .list<Agendamento>(`${path}/agendamentos`, [
      'servicos',
      'array-contains',
      id('clinica Pilates'),
    ])
    .filter(({ data }) => data >= addDays(today, -3) && data <= addDays(today, 1));
  // Copies each booking twice, with the same time and service but another client and id. The steps
  // of 7 and 3 spread the picks: with 60 others, class 2 gets clients 14 and 17.
  return classes.flatMap((booking, n) =>
    [0, 1].map((place) => {
      const { usuario } = others[(7 * n + 3 * place) % others.length];
      const key = id(`turma ${booking.id} ${place}`);
      return { set: `${path}/agendamentos/${key}`, value: { ...booking, id: key, usuario } };
    }),
  );
}

async function clinic(one: Estabelecimento, path: string, making: Making): Promise<Write[]> {
  const { db, id, picture } = making;
  const { today } = clockOf(db.get(path));
  // The order of `one.clientes` matters: the position `n` decides how much history a client gets.
  const clients = Object.keys(one.clientes).map(id);
  // Has to be stored before `visitRecords` runs at the end, which reads the bookings back and
  // would otherwise miss these.
  await db.commit([...earlierVisits(clients, path, db, id), ...classmates(today, path, making)]);

  const writes = Object.entries(TEMPLATES).map(([nome, descricao]) =>
    record(`${path}/modelosProntuariosAtendimento`, id(`modelo ${nome}`), { nome, descricao }),
  );
  for (const [n, client] of clients.entries()) {
    const file = `${path}/clientes/${client}`;
    // `days` counts back from today. For `n` 0 the card number reads "001 4471 9080".
    const plan = (nome: string, days: number, numeroSessoesLiberadas: number | null) =>
      record(`${file}/convenios`, id(`convenio ${client} ${nome}`), {
        nome,
        numeroSessoesLiberadas,
        data: addDays(today, -days),
        numeroCarteira: `00${n + 1} 4471 908${n}`,
      });
    // The first client has two plans, the second has one, and later clients have none.
    if (n < 2) writes.push(plan('Vida Plena Saúde', 40, 10));
    if (n === 0) writes.push(plan('Caixa dos Servidores', 400, null));

    // Gives 8, 5 and 2 assessments to clients 0, 1 and 2; from client 3 on the limit is below zero
    // and the loop doesn't run.
    for (let i = 0; i < 8 - n * 3; i++) {
      const key = id(`avaliacao ${client} ${i}`);
      const [diagnostico, queixaPrincipal] = ASSESSMENTS[(i + n) % ASSESSMENTS.length];
      // Assessments 0, 3 and 6 get a drawing, made with 10, 7 and 4. For the others `&&` leaves
      // `false`, which becomes null in `imagens`. The picture is stored right here, ahead of the
      // assessment that refers to it.
      const photo =
        i % 3 === 0 && (await picture(`foto ${key}`, `${file}/avaliacoes/${key}`, spine(10 - i)));
      // The dates go back 3, 22, 41 days and so on, 19 apart. The `% 2` expects at least two
      // professionals in the list.
      writes.push(
        record(`${file}/avaliacoes`, key, {
          diagnostico,
          queixaPrincipal,
          dataAvaliacao: daysAgo(3 + i * 19),
          profissional: id(one.profissionais[(i + n) % 2]),
          imagens: photo ? { 0: photo } : null,
        }),
      );
    }
  }
  return [...writes, ...visitRecords(one, path, db, id)];
}

/** The bookings go back three weeks; these clients also came in the months before. */
function earlierVisits(
  clients: string[],
  path: string,
  db: Documents,
  id: (key: string) => string,
): Write[] {
  return clients.flatMap((client) => {
    // Takes the first booking in the list that took place as the model for the copies. A client
    // without one gets a length of 0 below, so the callback never touches the missing `latest`.
    const [latest] = db
      .list<Agendamento & Data>(`${path}/agendamentos`, ['usuario', '==', client])
      .filter(({ situacao }) => situacao === SituacoesAgendamento.Realizado);
    return Array.from({ length: latest ? 10 : 0 }, (_, i) => {
      // Goes four to thirteen weeks back from the model, 28 to 91 days, and so keeps the weekday.
      const data = addDays(latest.data, -7 * (i + 4));
      const then = clockOf(db.get(path)).moment(data, latest.inicio);
      const times = { dataCadastro: then, dataSituacao: then, dataSituacaoPagamento: then };
      const key = id(`agendamento anterior ${client} ${i}`);
      return record(`${path}/agendamentos`, key, {
        ...latest,
        ...times,
        id: key,
        data,
        pacote: null,
      });
    });
  });
}

/** Most visits that took place have one. */
function visitRecords(
  one: Estabelecimento,
  path: string,
  db: Documents,
  id: (key: string) => string,
): Write[] {
  // The filter drops positions 0, 5, 10 and so on, which leaves about four in five. In the map `i`
  // counts anew over what is left. The booking's id serves as the record's id too, so a booking
  // has at most one record here.
  return db
    .list<Agendamento>(`${path}/agendamentos`, ['situacao', '==', SituacoesAgendamento.Realizado])
    .filter((_, i) => i % 5)
    .map(({ id: booking, usuario, dataHoraInicio }, i) =>
      record(`${path}/prontuariosAtendimento`, booking, {
        cliente: usuario,
        data: dataHoraInicio,
        descricao: VISITS[i % VISITS.length],
        usuario: id(one.profissionais[i % 2]),
        imagens: null,
      }),
    );
}

/**
 * The position of a row matters: `pets` derives the photo, the people responsible and the birth
 * date from it.
 */
const PETS: [nome: string, raca: string | null, sexo: SexoPet | null][] = [
  ['Bidu', 'Poodle', 'Macho'],
  ['Nina', 'Vira-lata', 'Fêmea'],
  ['Simba', 'Maine coon', 'Macho'],
  ['Lola', 'Yorkshire', 'Fêmea'],
  ['Toby', 'Beagle', 'Macho'],
  ['Pipoca', null, 'Fêmea'],
  ['Fred', 'Buldogue francês', 'Macho'],
  ['Amora', 'Spitz alemão', 'Fêmea'],
  ['Zeus', 'Pastor alemão', 'Macho'],
  ['Luna', 'Siamês', 'Fêmea'],
  ['Chico', null, null],
  ['Belinha', 'Maltês', 'Fêmea'],
];

const CARE: [categoria: CategoriaControle, nome: string, descricao: string | null][] = [
  [CategoriaControle.Vacina, 'V10', 'Reforço anual. Lote 4471.'],
  [CategoriaControle.Vermifugo, 'Comprimido, dose única', null],
  [CategoriaControle.Antipulga, 'Pipeta 10 a 20 kg', 'Repetir em 30 dias.'],
  [CategoriaControle.Vacina, 'Antirrábica', null],
  [CategoriaControle.Medicamento, 'Colírio', 'Uma gota, duas vezes ao dia, por sete dias.'],
];

async function pets(one: Estabelecimento, path: string, making: Making): Promise<Write[]> {
  const { db, id, picture } = making;
  // At least ten such clients are needed, because pet 8 takes clients 8 and 9 by position.
  const clients = withoutApp(path, db);
  const writes: Write[] = [];
  for (const [i, [nome, raca, sexo]] of PETS.entries()) {
    const key = id(`pet ${nome}`);
    // The hue is an angle, so values past 360, such as 11 * 47 = 517, simply wrap around.
    const colours = { primary: `hsl(${i * 47} 45% 42%)`, secondary: '' };
    const foto =
      i % 3 ? await picture(`foto ${key}`, `${path}/pets/${key}`, icon('petshop', colours)) : null;
    // Pets 0, 4 and 8 get two people; the others get the client at half their position, so pets 2
    // and 3 both go to client 1. Pets at odd positions also have a birth date, 2016-04-12 for pet
    // 3; the `% 9` keeps the month to one digit after the fixed 0.
    writes.push(
      record(`${path}/pets`, key, {
        nome,
        raca,
        sexo,
        foto,
        // Some live with two people, and some people with two pets.
        responsaveis: i % 4 ? [clients[i >> 1]] : [clients[i], clients[i + 1]],
        ...(i % 2 && { dataNascimento: `${2013 + i}-0${(i % 9) + 1}-12`, castrado: i % 3 === 0 }),
        ...(i === 1 && {
          pelagem: 'Curta',
          racao: 'Sabor frango',
          observacoes: 'Não gosta de gatos.',
        }),
      }),
    );
  }
  // The care entries go under the pets of people with the app, which demo.ts stores under the key
  // `pet` plus the owner; both places must build that key alike. The entries of `CARE` date back
  // 12, 53, 94, 135 and 176 days.
  const owners = Object.keys(one.clientes);
  return [
    ...writes,
    ...owners.flatMap((owner) =>
      CARE.map(([categoria, nome, descricao], i) =>
        record(`${path}/pets/${id(`pet ${owner}`)}/controleAnimal`, id(`controle ${owner} ${i}`), {
          categoria,
          nome,
          descricao,
          data: daysAgo(12 + i * 41),
          // The owner has entered some of them.
          usuario: id(i % 2 ? owner : one.profissionais[0]),
        }),
      ),
    ),
  ];
}

/**
 * Takes a finished id and doesn't hash it. `value` is spread after `id`, so an id inside it wins;
 * that is why `earlierVisits` sets `id` again after spreading the booking it copies.
 */
const record = (collection: string, id: string, value: Data): Write => ({
  set: `${collection}/${id}`,
  value: { id, ...value },
});
