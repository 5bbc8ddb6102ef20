/*
 * Decides whether a restaurant takes an order now and whether the way, table, place, delivery
 * option, date and time chosen for it are still on offer. Everything is compared with the
 * establishment's settings and published lists as they are at the moment of the call, and a choice
 * that is no longer there ends in an ErroNegocio that asks to choose again. The option that
 * deliveryOption returns has the type checkHandOver takes as asked.delivery, because the dates on
 * offer can depend on it. What checkHandOver returns is built from checked values, with null for
 * whatever the chosen way doesn't need.
 */
import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { FormaRetirada } from '../../../src/app/core/enums/pedido';
import type { Estabelecimento } from '../../../src/app/core/establishment/estabelecimento.model';
import { motivoFechado } from '../../../src/app/core/establishment/estabelecimento.rules';
import type { Opcao } from '../../../src/app/core/utils/opcao.model';
import type { Cardapio } from '../../../src/app/restaurant/cardapio-publicado.model';
import {
  comData,
  datasDoPedido,
  foraDoHorario,
  proximasDatas,
  type OpcaoData,
} from '../../../src/app/restaurant/datas-entrega.rules';
import { categoriasDosItens } from '../../../src/app/restaurant/itens-pedido.rules';
import type { Pedido } from '../../../src/app/restaurant/pedido.model';
import { motivoSemPedidos } from '../../../src/app/restaurant/pedido.rules';
import type { OpcaoTeleEntrega } from '../../../src/app/restaurant/restaurante.model';
import { entregaAosClientes } from '../../../src/app/restaurant/retirada.rules';
import type { Documents } from '../../types';
import { ErroNegocio } from '../call';
import { clockOf, MINUTE } from '../clock';
import { published, settingsOf } from './settings';

/** How, where and when an order is handed over, as the customer chose it. */
export interface HandOver {
  formaRetirada: string;
  mesa?: string;
  localRetirada?: string;
  data?: string;
  horario?: string;
}

/**
 * Items and menu give the categories, and these, with the delivery option, narrow the dates on
 * offer.
 */
interface Asked {
  itens: Pedido['itens'];
  menu: Cardapio;
  delivery: OpcaoTeleEntrega | null;
  /** The staff is offered more than customers are. */
  equipe: boolean;
}

/** So long a time stays good that passes while the customer still types the address. */
const GRACE = 10 * MINUTE;

export function checkOpen(e: string, equipe: boolean, db: Documents): void {
  const closed = foraDoHorario(wallClock(e, db), published<OpcaoData>(e, 'horarios', db));
  const establishment = db.get<Estabelecimento>(`/estabelecimentos/${e}`)!;
  // Staff get past the first rule only; motivoSemPedidos holds for them as well. The first reason
  // found is the one reported.
  const reason =
    (!equipe && motivoFechado(establishment, Funcionalidades.restaurantes)) ||
    motivoSemPedidos(settingsOf(e, db), closed);
  if (reason) throw new ErroNegocio(reason);
}

/** Where there never was an option the delivery is free; with some, one must be chosen. */
export function deliveryOption(
  e: string,
  id: string | undefined,
  equipe: boolean,
  db: Documents,
): OpcaoTeleEntrega | null {
  const all = published<OpcaoTeleEntrega>(e, 'teleEntregas', db);
  // The raw document tells "never set up" from "set up, but the list is empty": in the first case
  // the rule below gets the missing document itself, in the second an empty list.
  const known = db.get(`/estabelecimentos/${e}/restaurante/teleEntregas`);
  if (!equipe && !entregaAosClientes(known && all)) throw noSuchWay();
  // Customers choose only among options marked publica, so the id of another one is refused for
  // them but accepted from staff.
  const options = all.filter(({ extras }) => equipe || extras?.publica);
  const option = options.find(({ valor }) => valor === id);
  // With no options at all the result is null, even if an id was sent. With some, a missing or
  // unknown id falls through to the error.
  if (option || !options.length) return option ?? null;
  throw chooseAgain('a opção de entrega, a anterior não está mais disponível!');
}

/**
 * Only what the establishment still offers, without what belongs to another way: an order for a table that is gone, or for
 * a day that is over, would be seen by nobody.
 */
export function checkHandOver(e: string, chosen: HandOver, asked: Asked, db: Documents) {
  const { formaRetirada, mesa, localRetirada } = chosen;
  const { opcoesRetiradaPedidos: staff, opcoesRetiradaPedidosCliente: customers } = settingsOf(
    e,
    db,
  );
  // Staff with a list of their own may use the customers' ways too: Mesa for staff and Local for
  // customers lets staff use both and customers only Local. Without a staff list the customers'
  // list holds for both. If that is missing too, null opens every FormaRetirada, whereas an empty
  // list allows none.
  const ways = (asked.equipe && staff ? [...staff, ...(customers ?? [])] : customers) ?? null;
  if (!(ways ?? Object.values<string>(FormaRetirada)).includes(formaRetirada)) {
    throw noSuchWay();
  }
  const offers = (document: string, id: string | undefined) =>
    published<Opcao<string>>(e, document, db).some(({ valor }) => valor === id);

  const atTable = formaRetirada === FormaRetirada.Mesa;
  if (atTable && !offers('mesas', mesa)) {
    throw chooseAgain('a mesa, a anterior não está mais disponível!');
  }
  // A place is only asked for while some are published; otherwise Local passes without one and the
  // field becomes null.
  const atPlace =
    formaRetirada === FormaRetirada.Local && published(e, 'locaisRetirada', db).length > 0;
  if (atPlace && !offers('locaisRetirada', localRetirada)) {
    throw chooseAgain('o local de retirada, o anterior não está mais disponível!');
  }
  return {
    formaRetirada,
    mesa: atTable ? mesa : null,
    localRetirada: atPlace ? localRetirada : null,
    ...dateOf(e, chosen, asked, db),
  };
}

function dateOf(
  e: string,
  { formaRetirada, data, horario }: HandOver,
  { itens, menu, delivery }: Asked,
  db: Documents,
): { data: string | null; horario: string | null } {
  const settings = settingsOf(e, db);
  // A date sent along with a way that has none is dropped, not refused.
  if (!comData(formaRetirada, settings)) return { data: null, horario: null };
  const dates = published<OpcaoData>(e, 'horarios', db);
  const categories = categoriasDosItens(itens, menu);
  const now = wallClock(e, db);
  // The present offer is tried first, then the one of ten minutes ago: at 18:05 a time that was
  // still offered at 17:55 is accepted.
  for (const moment of [now, new Date(now.getTime() - GRACE)]) {
    const { opcoes } = datasDoPedido(moment, dates, categories, formaRetirada, delivery?.valor);
    const offered = proximasDatas(opcoes, settings.quantidadeOpcoesProximosDias);
    const date = offered.find(({ valor }) => valor === data);
    const times = date?.extras?.horarios ?? [];
    // A date without times is complete by itself; a time sent with it is ignored.
    if (date && !times.length) return { data: date.valor, horario: null };
    const time = times.find(({ valor }) => valor === horario);
    if (date && time) return { data: date.valor, horario: time.valor };
  }
  throw chooseAgain('a data e o horário, os anteriores não estão mais disponíveis!');
}

/** Its reading, as the rules for dates take it. */
function wallClock(e: string, db: Documents): Date {
  const clock = clockOf(db.get(`/estabelecimentos/${e}`));
  // The text carries no offset, so Date takes it as the server's local time. Hours and weekday
  // then read as on the establishment's clock, but the value is not the true instant and must not
  // be stored or compared with one.
  return new Date(clock.read(clock.now, "yyyy-MM-dd'T'HH:mm:ss"));
}

/**
 * May use chooseAgain, which is defined after it, because it runs only when called, after the
 * module has loaded.
 */
const noSuchWay = () => chooseAgain('a forma de retirada, a anterior não está mais disponível!');
const chooseAgain = (what: string) => new ErroNegocio(`Escolha novamente ${what}`);
