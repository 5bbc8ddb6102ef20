import { SituacoesAgendamento } from '../../src/app/core/enums/agendamento';
import { Funcionalidades, MostrarBotaoAgendeAgora } from '../../src/app/core/enums/estabelecimento';
import { SituacoesPagamento, TipoLancamento } from '../../src/app/core/enums/financeiro';
import { TipoNotificacao } from '../../src/app/core/enums/notificacao';
import type { Agenda } from '../../src/app/core/establishment/agenda.model';
import { fatorHorarios } from '../../src/app/core/establishment/agenda.rules';
import type { Estabelecimento } from '../../src/app/core/establishment/estabelecimento.model';
import { configPadraoAgendamentos } from '../../src/app/core/establishment/estabelecimento.rules';
import type { OpcaoServico } from '../../src/app/core/establishment/servico.model';
import { filtrarOpcoesServicos } from '../../src/app/core/establishment/servico.rules';
import { somarDuracao } from '../../src/app/core/format/durations';
import type { Opcao } from '../../src/app/core/utils/opcao.model';
import { obterTodasOpcoes } from '../../src/app/core/utils/opcoes';
import type { Agendamento, EtapaAgendamento } from '../../src/app/scheduling/agendamento.model';
import type {
  DiaAgenda,
  ExtrasHorario,
  HorarioAgenda,
  OpcaoHorario,
  ServicoEscolhido,
} from '../../src/app/scheduling/horario.model';
import { agendasConsideradas, buscarHorarios } from '../../src/app/scheduling/slots.rules';
import {
  somarPontosFidelizacao,
  somarValor,
} from '../../src/app/scheduling/valores-agendamento.rules';
import type { Change, Data, Documents, Write } from '../types';
import { clockOf, type Clock } from './clock';
import { callerProfile, ErroNegocio, type Call, type ServerFunction } from './function';
import { programme, spendable } from './loyalty';
import { notify, staffOfAgendas } from './notifications';
import { on } from './on';
import { staffProfile } from './rights';

export const functions: Record<string, ServerFunction> = {
  realizarAgendamento,
  cancelarAgendamento,
  atualizarAgendamentoConfirmacaoPresenca,
  notificarProfissionaisAgendamentoInternamente,
};

/** What the server alone knows of a booking, whoever wrote it: staff write bookings themselves. */
export const triggers = [
  on('/estabelecimentos/*/agendamentos/*', ([e, id], change, db) => {
    const value = derivedFields(change, db.get<Estabelecimento>(`/estabelecimentos/${e}`));
    return value ? [{ update: `/estabelecimentos/${e}/agendamentos/${id}`, value }] : [];
  }),
];

const HOUR = 60 * 60 * 1000;
/** Situations in which the client still expects to come. */
const EXPECTED: string[] = [
  SituacoesAgendamento.Confirmado,
  SituacoesAgendamento.AguardandoConfirmacao,
];

function derivedFields({ before, after }: Change, establishment: Estabelecimento | null) {
  if (!after) return null;
  const { data, inicio, situacao, pacote, quitado, situacaoPagamento } =
    after as unknown as Agendamento;
  const charged = establishment?.situacoesCobranca ?? configPadraoAgendamentos.situacoesCobranca;
  return {
    dataHoraInicio: clockOf(establishment).moment(data, inicio),
    cobrado: (charged as string[]).includes(situacao),
    quitado: quitado ?? false,
    // The package was paid before.
    ...(!before &&
      pacote &&
      situacaoPagamento === SituacoesPagamento.Pendente && {
        situacaoPagamento: SituacoesPagamento.Pago,
        dataSituacaoPagamento: new Date(),
      }),
  };
}

/**
 * A customer books. Everything that the app shows or refuses is looked at again here, and between the look and the
 * write nothing else happens: there is no `await` in between.
 */
async function realizarAgendamento(params: Data, call: Call): Promise<void> {
  const { db } = call;
  const usuario = callerProfile(call);
  const establishment = establishmentOf(params['estabelecimento'], db);
  const path = `/estabelecimentos/${establishment.id}/agendamentos/${documentId(params['id'])}`;

  const existing = db.get<Agendamento>(path);
  // The answer to the first call was lost: the booking is made, and safe once this resolves.
  if (existing?.usuario === usuario) return db.commit([]);
  if (existing) throw new ErroNegocio('Não foi possível realizar o agendamento, tente novamente!');

  const booking = checkedBooking(params, usuario, establishment, db);
  await db.commit([
    { set: path, value: { ...booking, id: params['id'] } },
    ...tellStaff(TipoNotificacao.NovoAgendamento, booking, String(params['id']), usuario, db),
  ]);
}

function checkedBooking(
  params: Data,
  usuario: string,
  establishment: Estabelecimento,
  db: Documents,
): Omit<Agendamento, 'id'> {
  const { id: e } = establishment;
  const clock = clockOf(establishment);
  checkClient(usuario, establishment, db);
  const pacote = optionValue(params['pacote']);
  const servicos = chosenServices(params['servicos'], pacote !== null, e, db);
  if (pacote) checkPackage(pacote, usuario, servicos, e, db);

  const { valor: inicio, extras: sent } = (params['horario'] ?? {}) as Partial<OpcaoHorario>;
  const data = String(params['data']);
  const start = /^\d{4}-\d\d-\d\d$/.test(data) ? clock.moment(data, inicio) : null;
  if (!start || !inicio || !sent) throw new ErroNegocio('Escolha o dia e o horário!');
  const notice = (establishment.horasAntecedenciaAgendamento ?? 0) * HOUR;
  if (start.getTime() <= clock.now.getTime() + notice) {
    throw new ErroNegocio('Este horário está muito próximo ou já passou, escolha outro horário!');
  }
  const visit = freeVisit({ data, inicio, sent, servicos }, establishment, db);
  if (!visit) {
    throw new ErroNegocio('Este horário não está mais disponível, escolha outro horário!');
  }

  const extras = (params['extras'] ?? {}) as { nomePessoa?: string };
  const booking = {
    estabelecimento: e,
    usuario,
    data,
    inicio,
    agendas: visit.agendas,
    servicos: servicos.map(({ valor }) => valor),
    pet: optionValue(params['pet']),
    extras: extras.nomePessoa ? { nomePessoa: String(extras.nomePessoa) } : null,
  };
  const { future, repeated } = otherBookings(booking, clock, db);
  // Agendas and classes that take several clients at once would book it again.
  if (repeated) throw new ErroNegocio('Este horário não está mais disponível: você já o agendou!');

  const now = clock.now as unknown as Agendamento['dataCadastro'];
  const situacao =
    future < (establishment.limiteAgendamentosConfirmacaoAutomatica ?? 2)
      ? SituacoesAgendamento.Confirmado
      : SituacoesAgendamento.AguardandoConfirmacao;
  return {
    ...booking,
    ...{ termino: visit.termino, duracao: visit.duracao, duracaoCliente: visit.duracaoCliente },
    etapas: visit.etapas,
    informativos: (params['informativos'] ?? null) as Agendamento['informativos'],
    termosServicos: checkedTerms(params['termosServicos'], establishment, db),
    pacote,
    ...checkedValues(params['valorPago'], servicos, pacote !== null, usuario, e, db),
    ...{ situacao, dataSituacao: now },
    ...{ situacaoPagamento: SituacoesPagamento.Pendente, dataSituacaoPagamento: now },
    ...{ dataCadastro: now, dataAlteracaoCliente: now },
  };
}

function checkClient(usuario: string, establishment: Estabelecimento, db: Documents): void {
  const { id, mostrarBotaoAgendeAgora } = establishment;
  if (
    (mostrarBotaoAgendeAgora || MostrarBotaoAgendeAgora.Todos) === MostrarBotaoAgendeAgora.Todos
  ) {
    return;
  }
  const client = db.get<{ permiteAgendar?: boolean }>(
    `/estabelecimentos/${id}/clientes/${usuario}`,
  );
  if (!client?.permiteAgendar) {
    throw new ErroNegocio('Entre em contato com o estabelecimento para agendar um horário!');
  }
}

/** The offered services as they are now, whatever the app sent along, with the agendas that the customer chose. */
function chosenServices(
  sent: unknown,
  withPackage: boolean,
  e: string,
  db: Documents,
): ServicoEscolhido[] {
  const { opcoes } = db.get<{ opcoes: string }>(`/estabelecimentos/${e}/opcoes/servicos`) ?? {};
  const offered = obterTodasOpcoes(
    filtrarOpcoesServicos(JSON.parse(opcoes ?? '[]') as OpcaoServico[], { todos: withPackage }),
  );
  const chosen = (Array.isArray(sent) ? sent : []) as ServicoEscolhido[];
  if (!chosen.length) throw new ErroNegocio('Escolha um ou mais serviços!');
  return chosen.map((one) => {
    const service = offered.find(({ valor }) => valor === one?.valor);
    const agenda = one?.extras?.agenda ?? service?.extras?.agenda;
    if (!service?.extras || (agenda && !service.extras.agendas?.includes(agenda))) {
      throw new ErroNegocio('Um dos serviços não está mais disponível, escolha novamente!');
    }
    return { ...service, extras: { ...service.extras, agenda } };
  });
}

interface Wish {
  data: string;
  inicio: string;
  sent: ExtrasHorario;
  servicos: ServicoEscolhido[];
}

/** The chosen visit, if it is still free: the search runs on the times that it takes, and must find it there again. */
function freeVisit(wish: Wish, establishment: Estabelecimento, db: Documents) {
  const { data, inicio, sent, servicos } = wish;
  const duracao = servicos.reduce(
    (sum, { extras }) => somarDuracao(sum, extras!.duracao!),
    '00:00',
  );
  const whole = { inicio, termino: somarDuracao(inicio, duracao) };
  const stages = listOf(sent.etapas);
  const taken: Pick<EtapaAgendamento, 'agenda' | 'inicio' | 'termino'>[] = stages.length
    ? stages
    : listOf(sent.agendas).map((agenda) => ({ ...whole, agenda }));
  const inside = (agenda: string, { horario }: HorarioAgenda) =>
    taken.some(
      (one) =>
        one.agenda === agenda &&
        one.inicio <= horario &&
        (horario < one.termino || one.termino === '00:00'),
    );

  const agendas = agendasConsideradas(servicos).map((id) => {
    const path = `/estabelecimentos/${establishment.id}/agenda/${id}`;
    const day = db.get<DiaAgenda>(`${path}/dias/${data}`);
    const free = JSON.parse(day?.horarios ?? '[]') as HorarioAgenda[];
    return [
      id,
      {
        fator: fatorHorarios(db.get<Agenda>(path), establishment),
        horarios: free.filter((slot) => inside(id, slot)),
      },
    ] as const;
  });
  return buscarHorarios(servicos, Object.fromEntries(agendas)).find(({ valor }) => valor === inicio)
    ?.extras;
}

/** How many visits the client has ahead, and whether this one is among them. */
function otherBookings(
  booking: Pick<
    Agendamento,
    'estabelecimento' | 'usuario' | 'data' | 'inicio' | 'servicos' | 'pet' | 'extras'
  >,
  clock: Clock,
  db: Documents,
) {
  const key = ({ data, inicio, servicos, pet, extras }: typeof booking) =>
    JSON.stringify([data, inicio, servicos, pet ?? null, extras?.nomePessoa ?? null]);
  const ahead = db
    .list<Agendamento>(
      `/estabelecimentos/${booking.estabelecimento}/agendamentos`,
      ['usuario', '==', booking.usuario],
      ['dataHoraInicio', '>', clock.now],
    )
    .filter(({ situacao }) => EXPECTED.includes(situacao));
  return {
    future: ahead.filter(({ situacao }) => situacao === SituacoesAgendamento.Confirmado).length,
    repeated: ahead.some((other) => key(other) === key(booking)),
  };
}

interface PackageEntry {
  tipo: string;
  cliente: string;
  pacote?: { servico?: string | null; sessoesSaldo?: number } | null;
}

function checkPackage(
  id: string,
  usuario: string,
  servicos: ServicoEscolhido[],
  e: string,
  db: Documents,
): void {
  const entry = db.get<PackageEntry>(`/estabelecimentos/${e}/lancamentos/${documentId(id)}`);
  const covered = entry?.pacote?.servico;
  const own = entry?.tipo === TipoLancamento.Pacote && entry.cliente === usuario;
  if (!own || (covered && servicos.some(({ valor }) => valor !== covered))) {
    throw new ErroNegocio('Este pacote não vale para os serviços escolhidos!');
  }
  if (entry.pacote?.sessoesSaldo === 0) {
    throw new ErroNegocio('Este pacote não possui mais saldo!');
  }
}

/** Prices, points and cashback come from here: a call may claim anything. */
function checkedValues(
  cashback: unknown,
  servicos: ServicoEscolhido[],
  withPackage: boolean,
  usuario: string,
  e: string,
  db: Documents,
) {
  const valor = somarValor(servicos, withPackage);
  const valorPago = typeof cashback === 'number' && cashback !== 0 ? cashback : null;
  if (valorPago !== null) {
    const allowed = Math.min(spendable(e, usuario, db), valor ?? 0);
    if (!(valorPago > 0 && valorPago <= allowed)) {
      throw new ErroNegocio('Seu saldo de cashback mudou, confira o valor e tente novamente!');
    }
  }
  const loyalty = programme(e, db);
  const pontos = valorPago ? -valorPago : somarPontosFidelizacao(servicos, loyalty?.percentual);
  return { valor, valorPago, fidelizacao: loyalty && pontos ? { pontos } : null };
}

function checkedTerms(accepted: unknown, establishment: Estabelecimento, db: Documents) {
  const asked =
    establishment.funcionalidades?.includes(Funcionalidades.termosServicos) &&
    db.get(`/estabelecimentos/${establishment.id}/config/termosServicos`);
  if (!asked) return null;
  const { dataAceitacao, device, localizacao } = (accepted ?? {}) as Data;
  const date = new Date(String(dataAceitacao));
  if (Number.isNaN(date.getTime())) {
    throw new ErroNegocio('Você precisa concordar com os termos e condições!');
  }
  return { dataAceitacao: date, device: device ?? null, localizacao: localizacao ?? null };
}

async function cancelarAgendamento(params: Data, call: Call): Promise<void> {
  const { booking, establishment, usuario } = ownBooking(params, call);
  // Pressed twice, or asked again after the answer was lost.
  if (booking.situacao === SituacoesAgendamento.Cancelado) return call.db.commit([]);
  const { mostrarBotaoCancelamento: setting } = establishment;
  const hours = setting === true ? 6 : Number(setting);
  const start = booking.dataHoraInicio as unknown as Date;
  const allowed =
    EXPECTED.includes(booking.situacao) &&
    !booking.dataConfirmacaoPresenca &&
    hours > 0 &&
    start.getTime() > Date.now() + hours * HOUR;
  if (!allowed) {
    throw new ErroNegocio(
      'Este horário não pode mais ser cancelado pelo aplicativo, fale com o estabelecimento!',
    );
  }
  await cancel(booking, {}, establishment, usuario, call.db);
}

/** The client's answer to "will you be there?". */
async function atualizarAgendamentoConfirmacaoPresenca(params: Data, call: Call): Promise<void> {
  const { db } = call;
  const { booking, establishment, usuario } = ownBooking(params, call);
  const declines = params['situacao'] === SituacoesAgendamento.Cancelado;
  const dataConfirmacaoPresenca = new Date();
  if (declines && booking.situacao === SituacoesAgendamento.Cancelado) return db.commit([]);
  if (!EXPECTED.includes(booking.situacao)) {
    throw new ErroNegocio('Este horário não está mais marcado!');
  }
  if (declines) {
    const motivoCancelamento = String(params['motivoCancelamento'] ?? '') || null;
    const answer = { dataConfirmacaoPresenca, motivoCancelamento };
    return cancel(booking, answer, establishment, usuario, db);
  }
  await db.commit([{ update: pathOf(booking), value: { dataConfirmacaoPresenca } }]);
}

function cancel(
  booking: Agendamento,
  fields: Data,
  establishment: Estabelecimento,
  usuario: string,
  db: Documents,
): Promise<void> {
  const now = new Date();
  const { situacao, dataSituacao, historicoSituacoes } = booking;
  const keepsHistory = establishment.funcionalidades?.includes(
    Funcionalidades.agendamentosHistoricoSituacoes,
  );
  const value = {
    ...fields,
    ...{ situacao: SituacoesAgendamento.Cancelado, dataSituacao: now, dataAlteracaoCliente: now },
    ...(keepsHistory && {
      historicoSituacoes: [{ situacao, data: dataSituacao ?? null }, ...(historicoSituacoes ?? [])],
    }),
  };
  return db.commit([
    { update: pathOf(booking), value },
    ...tellStaff(TipoNotificacao.AgendamentoCancelado, booking, booking.id, usuario, db),
  ]);
}

/** A member of the staff put a booking on somebody else's agenda. */
async function notificarProfissionaisAgendamentoInternamente(params: Data, call: Call) {
  const { db } = call;
  const { id: e } = establishmentOf(params['e'], db);
  const caller = staffProfile(e, call);
  const booking = db.get<Agendamento>(
    `/estabelecimentos/${e}/agendamentos/${documentId(params['id'])}`,
  );
  if (!booking) throw new ErroNegocio('Este agendamento não existe mais!');
  await db.commit(tellStaff(TipoNotificacao.NovoAgendamento, booking, booking.id, caller, db));
}

function tellStaff(
  tipo: TipoNotificacao,
  booking: Omit<Agendamento, 'id'>,
  id: string,
  caller: string,
  db: Documents,
): Write[] {
  const { estabelecimento: e, usuario, cliente, data, inicio, servicos, agendas } = booking;
  const path = `/estabelecimentos/${e}`;
  const name = (document: string) => db.get<{ nome?: string }>(document)?.nome;
  const client = usuario
    ? (name(`${path}/clientes/${usuario}`) ?? name(`/usuarios/${usuario}`))
    : cliente?.nome;
  const done = (servicos ?? []).map((service) => name(`${path}/servicos/${service}`));
  const when = `${data.slice(8)}/${data.slice(5, 7)} às ${inicio}`;
  const cancelled = tipo === TipoNotificacao.AgendamentoCancelado;
  return staffOfAgendas(e, agendas ?? [], db)
    .filter((member) => member.usuario !== caller)
    .map(({ usuario: member, agenda }) =>
      notify(
        member,
        {
          tipo,
          titulo: cancelled ? 'Agendamento cancelado' : 'Novo agendamento',
          conteudo: [client, done.filter(Boolean).join(', '), when].filter(Boolean).join(' - '),
          estabelecimento: e,
          info: { id, ...(agenda && { agenda }) },
        },
        db,
      ),
    );
}

function ownBooking(params: Data, call: Call) {
  const usuario = callerProfile(call);
  const establishment = establishmentOf(params['estabelecimento'], call.db);
  const booking = call.db.get<Agendamento>(
    `/estabelecimentos/${establishment.id}/agendamentos/${documentId(params['id'])}`,
  );
  if (booking?.usuario !== usuario) throw new ErroNegocio('Este agendamento não existe mais!');
  return { usuario, establishment, booking };
}

function establishmentOf(id: unknown, db: Documents): Estabelecimento {
  const establishment = db.get<Estabelecimento>(`/estabelecimentos/${documentId(id)}`);
  if (!establishment) throw new ErroNegocio('Este estabelecimento não existe!');
  return { ...establishment, id: String(id) };
}

/** Ids become parts of paths. */
function documentId(id: unknown): string {
  if (typeof id !== 'string' || !/^[\w-]{1,100}$/.test(id)) {
    throw new ErroNegocio('Não foi possível concluir a operação, os dados estão incompletos!');
  }
  return id;
}

const pathOf = ({ estabelecimento, id }: Pick<Agendamento, 'estabelecimento' | 'id'>) =>
  `/estabelecimentos/${estabelecimento}/agendamentos/${id}`;

const listOf = <T>(sent: T[] | null | undefined): T[] =>
  Array.isArray(sent) ? sent.filter(Boolean) : [];

function optionValue(option: unknown): string | null {
  const value = (option as Opcao | null | undefined)?.valor ?? option;
  return typeof value === 'string' && value ? value : null;
}
