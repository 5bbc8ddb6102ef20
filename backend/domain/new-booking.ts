import { SituacoesAgendamento } from '../../src/app/core/enums/agendamento';
import { Funcionalidades, MostrarBotaoAgendeAgora } from '../../src/app/core/enums/estabelecimento';
import { SituacoesPagamento, TipoLancamento } from '../../src/app/core/enums/financeiro';
import type { Agenda } from '../../src/app/core/establishment/agenda.model';
import { fatorHorarios } from '../../src/app/core/establishment/agenda.rules';
import type { Estabelecimento } from '../../src/app/core/establishment/estabelecimento.model';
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
import type { Data, Documents } from '../types';
import { documentId, ErroNegocio } from './call';
import { clockOf, type Clock } from './clock';
import { programme, spendable } from './loyalty';

/** Situations in which the client still expects to come. */
export const EXPECTED: string[] = [
  SituacoesAgendamento.Confirmado,
  SituacoesAgendamento.AguardandoConfirmacao,
];

const HOUR = 60 * 60 * 1000;

/** What is stored of a customer's request. Everything that the app shows or refuses is looked at again here. */
export function checkedBooking(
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
    pet: ownPet(params['pet'], usuario, e, db),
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

function ownPet(option: unknown, usuario: string, e: string, db: Documents): string | null {
  const id = optionValue(option);
  if (!id) return null;
  const pet = db.get<{ responsaveis?: string[] }>(`/estabelecimentos/${e}/pets/${documentId(id)}`);
  if (!pet?.responsaveis?.includes(usuario)) {
    throw new ErroNegocio('Este pet não está mais no seu cadastro, escolha novamente!');
  }
  return id;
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

const listOf = <T>(sent: T[] | null | undefined): T[] =>
  Array.isArray(sent) ? sent.filter(Boolean) : [];

function optionValue(option: unknown): string | null {
  const value = (option as Opcao | null | undefined)?.valor ?? option;
  return typeof value === 'string' && value ? value : null;
}
