/*
 * Turns a customer's booking request into the record to store, taking the customer's choices from
 * the request but looking up prices, free time, package balance and cashback again. Control starts
 * in checkedBooking, which checks the client first and then resolves the chosen services, because
 * pricing, the slot search, the answers and the points all work on that resolved list. The helpers
 * read through the same Documents and refuse by throwing ErroNegocio with a message for the
 * customer. Nothing is written here: the caller gets the finished record without an id.
 */
import type { Cliente } from '../../src/app/clients/cliente.model';
import { SituacoesAgendamento } from '../../src/app/core/enums/agendamento';
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import { SituacoesPagamento, TipoLancamento } from '../../src/app/core/enums/financeiro';
import type { Agenda } from '../../src/app/core/establishment/agenda.model';
import { fatorHorarios } from '../../src/app/core/establishment/agenda.rules';
import type { Estabelecimento } from '../../src/app/core/establishment/estabelecimento.model';
import { motivoFechado } from '../../src/app/core/establishment/estabelecimento.rules';
import type { OpcaoServico } from '../../src/app/core/establishment/servico.model';
import { filtrarOpcoesServicos } from '../../src/app/core/establishment/servico.rules';
import { arredondarReais, centavos } from '../../src/app/core/format/money';
import { isNull, obterTodasOpcoes } from '../../src/app/core/utils/opcoes';
import type { Lancamento, PacoteLancamento } from '../../src/app/finance/lancamento.model';
import { somarValores } from '../../src/app/finance/modal-pagamento/valores-pagamento.rules';
import {
  PACOTE_SEM_SALDO,
  podeAgendarComPacote,
  saldoPrevisto,
} from '../../src/app/finance/pacotes.rules';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import { clienteEsperado } from '../../src/app/scheduling/cancelamento.rules';
import type {
  DiaAgenda,
  ExtrasHorario,
  ServicoEscolhido,
} from '../../src/app/scheduling/horario.model';
import {
  informativosDosServicos,
  responderInformativo,
  TIPO_MOMENTO,
} from '../../src/app/scheduling/informativos.rules';
import {
  avisoValorMudou,
  limiteAntecedencia,
  podeAgendar,
} from '../../src/app/scheduling/pedido-agendamento.rules';
import { agendasConsideradas, horariosDoDia } from '../../src/app/scheduling/slots.rules';
import {
  somarPontosFidelizacao,
  somarValor,
  valorPadrao,
} from '../../src/app/scheduling/valores-agendamento.rules';
import { visitaComOutros, visitaLivre } from '../../src/app/scheduling/visita.rules';
import type { Documents } from '../types';
import type { BookingRequest } from './booking-request';
import { documentId, ErroNegocio } from './call';
import { clockOf, type Clock } from './clock';
import { programme, spendable } from './loyalty';
import { checkNotBlocked } from './people';

/** What is stored of a customer's request. Everything that the app shows or refuses is looked at again here. */
export function checkedBooking(
  request: BookingRequest,
  usuario: string,
  establishment: Estabelecimento,
  db: Documents,
): Omit<Agendamento, 'id'> {
  const { id: e } = establishment;
  const clock = clockOf(establishment);
  checkClient(usuario, establishment, db);
  const pacote = request.pacote?.valor ?? null;
  // From here on the services come from the establishment's own list. Later steps must use
  // servicos and not request.servicos, whose details are whatever the app sent.
  const servicos = chosenServices(request.servicos, pacote !== null, e, db);
  const valores = pacote ? takenFromPackage(pacote, usuario, servicos, e, db) : pricesOf(servicos);
  const valor = pacote ? somarValores(valores) : somarValor(servicos);
  // A rise in price needs the customer's consent, a drop does not: if 50 was shown and the price
  // is now 60, the request is refused, but at 45 it goes through and 45 is stored. Comparing in
  // cents keeps rounding noise from counting as a rise. Without a seen price there is nothing to
  // compare.
  if (!pacote && request.valorVisto && centavos(valor) > centavos(request.valorVisto)) {
    throw new ErroNegocio(avisoValorMudou(valor));
  }

  const data = request.data ?? '';
  const inicio = request.horario?.valor ?? '';
  // The pattern also matters for freeVisit, which puts data into a document path: text with a
  // slash must not get that far. A missing time leaves start null, just like a malformed day.
  const start = /^\d{4}-\d\d-\d\d$/.test(data) && inicio ? clock.moment(data, inicio) : null;
  if (!start) throw new ErroNegocio('Escolha o dia e o horário!');
  // A start exactly at the limit is refused too.
  if (start <= limiteAntecedencia(clock.now, establishment.horasAntecedenciaAgendamento)) {
    throw new ErroNegocio('Este horário está muito próximo ou já passou, escolha outro horário!');
  }
  // inicio comes last so that the time checked above is the one searched for, even if visita
  // brings its own.
  const offered = { ...request.visita, inicio };
  const visit = freeVisit(data, offered, servicos, establishment, db);
  if (!visit) {
    throw new ErroNegocio('Este horário não está mais disponível, escolha outro horário!');
  }

  const nomePessoa = request.extras?.nomePessoa;
  // Built before the remaining checks because otherBookings compares these very fields with the
  // stored bookings. ownPet may already refuse here.
  const booking = {
    estabelecimento: e,
    usuario,
    data,
    inicio,
    agendas: visit.agendas,
    servicos: servicos.map(({ valor }) => valor),
    pet: ownPet(request.pet?.valor, usuario, e, db),
    extras: nomePessoa ? { nomePessoa } : null,
  };
  const { future, repeated } = otherBookings(booking, clock, db);
  // Agendas and classes that take several clients at once would book it again.
  if (repeated) throw new ErroNegocio('Este horário não está mais disponível: você já o agendou!');

  const now = clock.now as unknown as Agendamento['dataCadastro'];
  // Counts confirmed visits ahead, without this one. With the default of 2, a client with none or
  // one is confirmed at once, and a client with two has to wait for the staff. A configured 0 is
  // kept by ??, so then each request waits.
  const situacao =
    future < (establishment.limiteAgendamentosConfirmacaoAutomatica ?? 2)
      ? SituacoesAgendamento.Confirmado
      : SituacoesAgendamento.AguardandoConfirmacao;
  // Without a total, no prices per service are stored either. With a package the amount owed is
  // passed as 0, so checkedPoints refuses any cashback on top of it.
  return {
    ...booking,
    termino: visit.termino,
    duracao: visit.duracao,
    duracaoCliente: visit.duracaoCliente,
    etapas: visit.etapas,
    informativos: checkedAnswers(request.informativos, servicos),
    termosServicos: checkedTerms(request.termosServicos, establishment, db),
    pacote,
    valores: valor === null ? null : valores,
    valor,
    ...checkedPoints(request.valorPago, servicos, pacote ? 0 : valor, usuario, e, db),
    situacao,
    dataSituacao: now,
    situacaoPagamento: SituacoesPagamento.Pendente,
    dataSituacaoPagamento: now,
    dataCadastro: now,
    dataAlteracaoCliente: now,
  };
}

/**
 * Goes from the establishment to the person: whether it takes bookings now, whether this client is
 * blocked, and whether its rules let this client book. The first check that fails throws and so
 * decides which message the customer sees.
 */
function checkClient(usuario: string, establishment: Estabelecimento, db: Documents): void {
  const closed = motivoFechado(establishment, Funcionalidades.agendamentos);
  if (closed) throw new ErroNegocio(closed);
  checkNotBlocked(establishment.id, { client: usuario }, db);
  const client = db.get<Cliente>(`/estabelecimentos/${establishment.id}/clientes/${usuario}`);
  if (!podeAgendar(establishment, client)) {
    throw new ErroNegocio('Entre em contato com o estabelecimento para agendar um horário!');
  }
}

/** The offered services as they are now, whatever the app sent along, with the agendas that the customer chose. */
function chosenServices(
  chosen: ServicoEscolhido[],
  withPackage: boolean,
  e: string,
  db: Documents,
): ServicoEscolhido[] {
  // The options are stored as JSON text. If the document is missing the list is empty, and any
  // chosen service is then refused below as no longer available.
  const { opcoes } = db.get<{ opcoes: string }>(`/estabelecimentos/${e}/opcoes/servicos`) ?? {};
  const offered = obterTodasOpcoes(
    filtrarOpcoesServicos(JSON.parse(opcoes ?? '[]') as OpcaoServico[], { todos: withPackage }),
  );
  if (!chosen.length) throw new ErroNegocio('Escolha um ou mais serviços!');
  // pricesOf keys its result by service, so a service chosen twice would have a single price
  // there.
  if (new Set(chosen.map(({ valor }) => valor)).size < chosen.length) {
    throw new ErroNegocio('Escolha cada serviço uma única vez!');
  }
  return chosen.map((one) => {
    const service = offered.find(({ valor }) => valor === one.valor);
    // The customer's agenda wins over the service's default. Either must be among the agendas that
    // offer the service now; having none at all is accepted and leaves the choice to the slot
    // search.
    const agenda = one.extras?.agenda ?? service?.extras?.agenda;
    if (!service?.extras || (agenda && !service.extras.agendas?.includes(agenda))) {
      throw new ErroNegocio('Um dos serviços não está mais disponível, escolha novamente!');
    }
    // The agenda is the one detail that may come from the request. The copy leaves the offered
    // option as it was.
    return { ...service, extras: { ...service.extras, agenda } };
  });
}

/**
 * The visit that was on offer, if it is still free. Where somebody else has taken an agenda that the customer didn't
 * choose, another one in the same city may do it.
 */
function freeVisit(
  data: string,
  visit: BookingRequest['visita'] & { inicio: string },
  servicos: ServicoEscolhido[],
  establishment: Estabelecimento,
  db: Documents,
): ExtrasHorario | undefined {
  const path = (id: string) => `/estabelecimentos/${establishment.id}/agenda/${id}`;
  const cityOf = (id: string) => db.get<Agenda>(path(id))?.cidade ?? null;
  // Maps agenda ids to that day's times, with the factor that belongs to the agenda's settings. It
  // is called again for the fallback, with a wider or narrower set of agendas.
  const daysOf = (agendas: string[]) =>
    Object.fromEntries(
      agendas.map((id) => {
        const horarios = horariosDoDia(db.get<DiaAgenda>(`${path(id)}/dias/${data}`));
        return [id, { fator: fatorHorarios(db.get<Agenda>(path(id)), establishment), horarios }];
      }),
    );
  const agendas = agendasConsideradas(servicos);
  // Starting from the agendas that fit the services drops any id in the request that has nothing
  // to do with them. Agendas without a city count as one city, since null equals null.
  const cities = agendas.filter((id) => visit.agendas.includes(id)).map(cityOf);
  // The offered visit is tried as it stands, and others are considered if that fails. If A and B
  // are in one city and C in another, a visit offered on A may move to B but not to C.
  return (
    visitaLivre(visit, servicos, daysOf(agendas)) ??
    visitaComOutros(visit, servicos, daysOf(agendas.filter((id) => cities.includes(cityOf(id)))))
  );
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
  // The pet and the named person are part of the comparison, so a client can book the same service
  // at the same time for a second pet or for somebody else.
  const key = ({ data, inicio, servicos, pet, extras }: typeof booking) =>
    JSON.stringify([data, inicio, servicos, pet ?? null, extras?.nomePessoa ?? null]);
  const ahead = db
    .list<Agendamento>(
      `/estabelecimentos/${booking.estabelecimento}/agendamentos`,
      ['usuario', '==', booking.usuario],
      ['dataHoraInicio', '>', clock.now],
    )
    .filter(clienteEsperado);
  // The two results look at different sets: unconfirmed visits don't use up the limit for
  // automatic confirmation, but they do count as repeats.
  return {
    future: ahead.filter(({ situacao }) => situacao === SituacoesAgendamento.Confirmado).length,
    repeated: ahead.some((other) => key(other) === key(booking)),
  };
}

/**
 * No pet is a valid choice and gives null. A pet that is gone and one that belongs to others get
 * the same refusal.
 */
function ownPet(id: string | undefined, usuario: string, e: string, db: Documents): string | null {
  if (!id) return null;
  const pet = db.get<{ responsaveis?: string[] }>(`/estabelecimentos/${e}/pets/${documentId(id)}`);
  if (!pet?.responsaveis?.includes(usuario)) {
    throw new ErroNegocio('Este pet não está mais no seu cadastro, escolha novamente!');
  }
  return id;
}

/** Of each service. Prices change, but not those of a booking. */
const pricesOf = (servicos: ServicoEscolhido[], pacote?: PacoteLancamento) =>
  Object.fromEntries(servicos.map((one) => [one.valor, valorPadrao(one, {}, pacote) ?? 0]));

/** What each service uses up of it, as long as there is so much left. */
function takenFromPackage(
  id: string,
  usuario: string,
  servicos: ServicoEscolhido[],
  e: string,
  db: Documents,
): Record<string, number> {
  const path = `/estabelecimentos/${e}`;
  const entry = db.get<Lancamento>(`${path}/lancamentos/${documentId(id)}`);
  const covered = entry?.pacote?.servico;
  const own = entry?.tipo === TipoLancamento.Pacote && entry.cliente === usuario;
  // A package without a service of its own covers whatever was chosen; otherwise one service
  // outside it refuses the whole request. A missing entry fails as not being the client's own.
  if (!own || (covered && servicos.some(({ valor }) => valor !== covered))) {
    throw new ErroNegocio('Este pacote não vale para os serviços escolhidos!');
  }
  // Requests that nobody has answered yet hold their part, though they are not charged.
  const requested = db.list<Agendamento>(
    `${path}/agendamentos`,
    ['pacote', '==', id],
    ['cobrado', '==', false],
  );
  // The balance must be reduced by the open requests before anything is priced or compared, or
  // several requests could claim the same remainder.
  const pacote = saldoPrevisto(entry.pacote, requested);
  const valores = pricesOf(servicos, pacote);
  if (!podeAgendarComPacote({ pacote })) throw new ErroNegocio(PACOTE_SEM_SALDO);
  // Packages with sessions are not measured in money. For the others the total must fit: with 80
  // left, services worth 90 are refused, while 90 left is just enough.
  if (!pacote.sessoes && centavos(pacote.valorSaldo) < centavos(somarValores(valores))) {
    throw new ErroNegocio('O saldo deste pacote não é suficiente para os serviços escolhidos!');
  }
  return valores;
}

/** Points and cashback come from here: a call may claim anything. */
function checkedPoints(
  cashback: number | null,
  servicos: ServicoEscolhido[],
  owed: number | null,
  usuario: string,
  e: string,
  db: Documents,
) {
  const valorPago = cashback ? arredondarReais(cashback) : null;
  if (valorPago !== null) {
    // With 30 to spend and 20 owed, up to 20 is accepted. An unknown price counts as 0, so
    // cashback can't be used on it.
    const allowed = Math.min(spendable(e, usuario, db), owed ?? 0);
    // Written as a negation so that NaN is refused as well, along with negative amounts and those
    // that round to 0.
    if (!(valorPago > 0 && valorPago <= allowed)) {
      throw new ErroNegocio('Seu saldo de cashback mudou, confira o valor e tente novamente!');
    }
  }
  const loyalty = programme(e, db);
  // Spending is stored as negative points, which is how spentOn in loyalty.ts recognizes it:
  // paying 15 gives -15. A booking paid in part with cashback therefore earns nothing itself.
  const pontos = valorPago ? -valorPago : somarPontosFidelizacao(servicos, loyalty?.percentual);
  return { valorPago, fidelizacao: loyalty && pontos ? { pontos } : null };
}

/** Answers to what the services ask; a kind that names a moment is stored as one. */
function checkedAnswers(
  given: BookingRequest['informativos'],
  servicos: ServicoEscolhido[],
): Agendamento['informativos'] {
  // Runs over the questions, not the answers: answers to anything the services don't ask are
  // dropped, and a question without an answer is left out without a refusal.
  const answers = (informativosDosServicos(servicos) ?? []).flatMap((question) => {
    const answer = given.find(({ id }) => id === question.id);
    if (!answer) return [];
    const { valor } = answer;
    // An empty answer must skip the conversion, or it would not be kept as empty.
    if (question.tipo !== TIPO_MOMENTO || isNull(valor)) {
      return responderInformativo(question, valor);
    }
    const moment = new Date(String(valor));
    if (Number.isNaN(moment.getTime())) {
      throw new ErroNegocio(`Confira a data e o horário: '${question.titulo}'`);
    }
    return responderInformativo(question, moment);
  });
  return answers.length ? answers : null;
}

/**
 * Terms matter if the feature is on and a terms document exists. Otherwise the result is null and
 * whatever the app sent about them is ignored. A date that can't be parsed counts as no consent.
 */
function checkedTerms(
  { dataAceitacao, device, localizacao }: BookingRequest['termosServicos'],
  establishment: Estabelecimento,
  db: Documents,
) {
  const asked =
    establishment.funcionalidades?.includes(Funcionalidades.termosServicos) &&
    db.get(`/estabelecimentos/${establishment.id}/config/termosServicos`);
  if (!asked) return null;
  const date = new Date(dataAceitacao);
  if (Number.isNaN(date.getTime())) {
    throw new ErroNegocio('Você precisa concordar com os termos e condições!');
  }
  return { dataAceitacao: date, device: device || null, localizacao: localizacao || null };
}
