/*
 * Builds the financial documents of a demo establishment and returns them as writes for the caller
 * to store. Ids come from making.id over readable keys, so one part can point at a record made by
 * another by repeating its key. Clients are picked by position and their completed bookings are
 * read from making.db, so those bookings have to be there before either exported function runs.
 * Amounts and entries go through the app's rules, and the results are turned into writes here.
 * Payouts have their own entry point because they are computed from statements that read the same
 * db as it stands at that moment.
 */
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import { FormatoFidelizacao } from '../../src/app/core/enums/fidelizacao';
import {
  SituacoesPagamento as Pagamentos,
  TipoLancamento as Tipos,
} from '../../src/app/core/enums/financeiro';
import type { Editado } from '../../src/app/core/data/record-service';
import type { Regiao } from '../../src/app/core/format/dates';
import { centavos, proporcao, reais } from '../../src/app/core/format/money';
import { formatarValor } from '../../src/app/core/format/numbers';
import { calcularPagamentoAgenda } from '../../src/app/finance/extrato-agendas.rules';
import { parcelarPacote } from '../../src/app/finance/formulario-lancamento/formulario-lancamento.rules';
import type { Lancamento } from '../../src/app/finance/lancamento.model';
import { datarLancamento } from '../../src/app/finance/lancamento.rules';
import { planejarPagamento } from '../../src/app/finance/plano-pagamento.rules';
import { registroFinanceiro } from '../../src/app/finance/registro-financeiro.rules';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import { addDays, clockOf } from '../domain/clock';
import { agendaStatement } from '../domain/finance/payouts';
import { plannedWrites } from '../domain/finance/planned-writes';
import type { Data, Write } from '../types';
import { daysAgo, type Making } from './client-records';
import { proof } from './pictures';
import type { Estabelecimento } from './records';

/**
 * The money of an establishment in every state: ways to pay, a cash book, and clients who bought a package, paid a part,
 * wait for their proof to be looked at, or owe. It is made by the app's own rules from the bookings of those who have
 * the app.
 */
export async function demoFinance(one: Estabelecimento, making: Making): Promise<Write[]> {
  // The ways to pay come before the payments that refer to them. Loyalty depends on a feature
  // tested here, while packageSold tests its own. Only proofWaiting has to be awaited, because it
  // makes a picture.
  const book = new DemoBook(one, making);
  return [
    ...book.waysToPay(),
    ...book.cashBook(),
    ...(one.funcionalidades.includes(Funcionalidades.fidelizacao) ? book.loyalty() : []),
    ...book.packageSold(),
    ...book.partlyPaid(),
    ...(await book.proofWaiting()),
  ];
}

/** Follows everything that the agendas have earned from. */
export const demoPayouts = (one: Estabelecimento, making: Making): Promise<Write[]> =>
  new DemoBook(one, making).payouts();

/**
 * Keeps the base path and the client ids that the parts share. Nothing changes them after
 * construction, so the public methods can be called in any combination, as demoPayouts does with
 * just one.
 */
class DemoBook {
  private readonly path: string;
  /**
   * Ids in the order of one.clientes. The position decides the role: 0 buys the package, 1 pays a
   * part, 2 sends a proof and 3 owes, so reordering the clients moves these roles.
   */
  private readonly clients: string[];

  constructor(
    private readonly one: Estabelecimento,
    private readonly making: Making,
  ) {
    this.path = `/estabelecimentos/${making.id(one.key)}`;
    // The id function is passed on its own here and destructured in other methods, so it must work
    // without making as its receiver.
    this.clients = Object.keys(one.clientes).map(making.id);
  }

  /**
   * The name of a way becomes part of its key. Both partlyPaid and proofWaiting rebuild the key of
   * 'forma Pix', so renaming Pix here alone would leave them pointing at a record that does not
   * exist.
   */
  waysToPay(): Write[] {
    const chave = `financeiro@${this.one.key}.exemplo.com.br`;
    const ways: Data[] = [
      { formaPadrao: Pagamentos.Dinheiro, nome: 'Dinheiro', publica: false },
      {
        formaPadrao: Pagamentos.Pix,
        nome: 'Pix',
        descricao: 'Pague pelo aplicativo do seu banco e nos envie o comprovante.',
        informacoes: [
          { valor: 'Chave Pix (e-mail)', label: chave },
          { valor: 'Favorecido', label: this.one.nome },
        ],
        publica: true,
      },
      { formaPadrao: Pagamentos.CartaoDebito, nome: 'Maquininha débito', tarifa: 1.4 },
      { formaPadrao: Pagamentos.CartaoCredito, nome: 'Maquininha crédito', tarifa: 3.2 },
    ];
    // Defaults come first so that a way can override them: Pix turns public, while the two card
    // machines, which do not mention it, stay private.
    return ways.map((way) =>
      this.record('formasPagamento', `forma ${way['nome']}`, {
        publica: false,
        ativa: true,
        ...way,
      }),
    );
  }

  /** Months of rent, supplies and sales, with their categories. */
  cashBook(): Write[] {
    // These names are also keys: category() derives the same id from them, so the entries below
    // must spell them alike. A missing third value is stored as null.
    const categories: [nome: string, tipo: Tipos, valor?: number][] = [
      ['Venda de produtos', Tipos.Entrada, 35],
      ['Gorjeta', Tipos.Entrada],
      ['Aluguel', Tipos.Saida, 2400],
      ['Material', Tipos.Saida],
      ['Comissão', Tipos.Pagamento],
      ['Vale', Tipos.Pagamento],
    ];
    // The days are part of the key, which gives the three rents three ids. The same day twice
    // within a category would produce two writes to one document.
    const spent = (days: number, categoria: string, descricao: string, valor: number) =>
      this.entry(`${categoria} ${days}`, daysAgo(days), {
        tipo: Tipos.Saida,
        categorias: [this.category(categoria)],
        situacaoPagamento: Pagamentos.Pix,
        descricao,
        valor,
      });
    // Called with 35 plus the days, so the amounts differ: 35 for today, 52 for seventeen days
    // ago.
    const sold = (days: number, descricao: string, valor: number) =>
      this.entry(`venda ${days}`, daysAgo(days), {
        tipo: Tipos.Entrada,
        categorias: [this.category('Venda de produtos')],
        situacaoPagamento: Pagamentos.Dinheiro,
        descricao,
        valor,
      });
    // At least one agenda is required, since its campos are read without a check. The advance is
    // written only if this first agenda has a commission other than zero.
    const [agenda] = this.one.agendas;
    return [
      ...categories.map(([nome, tipo, valor]) =>
        this.record('categoriasLancamentos', `categoria ${nome}`, {
          nome,
          tipo,
          valor: valor ?? null,
          ativa: true,
        }),
      ),
      ...[8, 38, 68].map((days) => spent(days, 'Aluguel', 'Aluguel do mês', 2400)),
      ...[3, 26, 51].map((days) => spent(days, 'Material', 'Reposição de material', 189.9)),
      ...[0, 1, 4, 9, 17, 33].map((days) => sold(days, 'Venda no balcão', 35 + days)),
      ...(agenda.campos?.['comissaoEstabelecimento']
        ? [
            this.entry('vale', daysAgo(6), {
              tipo: Tipos.Pagamento,
              categorias: [this.category('Vale')],
              agendaDestino: this.making.id(agenda.key),
              agendas: [this.making.id(agenda.key)],
              situacaoPagamento: Pagamentos.Dinheiro,
              descricao: 'Adiantamento',
              valor: 50,
            }),
          ]
        : []),
    ];
  }

  /** The programme, and what past visits of everybody with the app have earned. */
  loyalty(): Write[] {
    const cashback = ['barbearia', 'restaurante'].includes(this.one.key);
    // Has to agree with the texts below. At 5 % the cashback text holds; at 10 %, the 100 points
    // of the other text are reached after spending 1000.
    const percentual = cashback ? 5 : 10;
    return [
      {
        set: `${this.path}/config/fidelizacao`,
        value: {
          formato: cashback ? FormatoFidelizacao.Cashback : FormatoFidelizacao.Pontos,
          percentual,
          apenasRegistrosCliente: false,
          cashback: { utilizacaoCliente: cashback, limiteUtilizacaoPorVez: 20 },
          mesesValidade: 12,
          informacoes: cashback
            ? '<p>A cada visita, 5% voltam para você como desconto.</p>'
            : '<p>Junte 100 pontos e ganhe um banho.</p>',
        },
      },
      ...this.clients.flatMap((client) =>
        this.visits(client).flatMap(({ id, valor }) => {
          // The share is taken in cents and then turned back: a visit of 80.00 at 10 % is 8000
          // cents, of which 800 remain, giving 8 points.
          const pontos = reais(proporcao(centavos(valor), percentual, 100));
          const update = `${this.path}/agendamentos/${id}`;
          // A visit that earns nothing yields an empty list, which flatMap drops, so its booking
          // is left untouched.
          return pontos ? { update, value: { fidelizacao: { pontos } } } : [];
        }),
      ),
    ];
  }

  /** The first client bought five visits by credit card, and has used some. */
  packageSold(): Write[] {
    const [client] = this.clients;
    const visits = this.visits(client);
    // The oldest visit sets the price of a session. Without a visit, or with a price of zero,
    // there is no package.
    const price = visits[0]?.valor;
    if (!price || !this.one.funcionalidades.includes(Funcionalidades.financeiroPacotesCliente)) {
      return [];
    }
    const { id } = this.making;
    // This id ties both sides together: the entries are derived from it, and the visits name it in
    // their pacote field.
    const pacote = id(`${this.one.key} pacote`);
    const bought = daysAgo(28);
    // With a first visit of 80, the package is sold for 400 and split by the rule with 3 as the
    // number of instalments. The region makes the day of purchase the current time for that rule.
    const entries = parcelarPacote(
      {
        id: pacote,
        tipo: Tipos.Pacote,
        cliente: client,
        descricao: `${Object.values(this.one.clientes)[0]} com 5 sessões.`,
        valor: price * 5,
        dataLancamento: bought,
        situacaoPagamento: Pagamentos.CartaoCredito,
        dataSituacaoPagamento: bought,
        pacote: { servico: visits[0].servicos[0], sessoes: 5, valorSessao: price },
      },
      3,
      region(bought),
    );
    return [
      ...entries.map((one) => this.stored(bought, one)),
      ...visits.map((visit) => ({
        update: `${this.path}/agendamentos/${visit.id}`,
        value: { pacote, situacaoPagamento: Pagamentos.Pago },
      })),
    ];
  }

  /** The second client paid 60 % of the latest visits. */
  partlyPaid(): Write[] {
    const [, client] = this.clients;
    // The rule has to see the visits as unpaid. They are copied for that, so the listed bookings
    // keep their own state.
    const visits = this.visits(client).map((visit) => ({
      ...visit,
      situacaoPagamento: Pagamentos.Pendente,
    }));
    // Summed in cents, because adding decimal amounts could leave fractions that no longer match
    // the payment.
    const total = visits.reduce((sum, { valor }) => sum + centavos(valor), 0);
    // This also covers a missing second client, for whom visits() gives an empty list and the sum
    // stays 0.
    if (!total) return [];
    // For a total of 15000 cents, 9000 are paid and 6000 remain. The rest is found by subtraction,
    // so both parts add up to the total even if the share was rounded.
    const paid = proporcao(total, 60, 100);
    const now = daysAgo(2);
    // The visits go in twice, as financial records and as plain bookings, and both have to come
    // from the same list. The result is a plan that plannedWrites turns into writes.
    const plan = planejarPagamento(
      {
        id: this.making.id(`${this.one.key} pagamento parcial`),
        usuario: client,
        registros: visits.map((registro) => registroFinanceiro({ tipo: 'agendamento', registro })),
        tipo: 'parcial',
        situacaoPagamento: Pagamentos.Pix,
        dataSituacaoPagamento: now,
        valorPago: reais(paid),
        valorRestante: reais(total - paid),
        pgto: { formaPagamento: this.making.id(`${this.one.key} forma Pix`) },
      },
      visits,
      {
        estabelecimento: this.making.id(this.one.key),
        regiao: region(now),
        recibo: true,
        imprimirRecibo: false,
        historicoSituacoes: false,
        autoria: { usuario: this.making.id(this.one.administrador), dataCadastro: now as never },
      },
    );
    return plannedWrites(plan);
  }

  /** The third client has sent a proof; the fourth one owes. */
  async proofWaiting(): Promise<Write[]> {
    const [, , sender, debtor] = this.clients;
    // As visits() sorts the oldest first, the last element is the most recent visit.
    const [sent] = this.visits(sender).slice(-1);
    const [owed] = debtor ? this.visits(debtor).slice(-1) : [];
    const open = { situacaoPagamento: Pagamentos.Pendente };
    // Without a priced visit of the sender nothing is written at all, not even for the debtor.
    if (!sent?.valor) return [];
    const path = `${this.path}/agendamentos/${sent.id}`;
    const drawing = proof(formatarValor(sent.valor, 'valor'), sent.data);
    const arquivo = await this.making.picture(`comprovante ${sent.id}`, path, drawing);
    // A null validacao means that nobody has decided on the proof yet, which is the state to be
    // shown.
    const pgto = {
      formaPagamento: this.making.id(`${this.one.key} forma Pix`),
      comprovante: { arquivo, data: daysAgo(1), validacao: null },
    };
    return [
      { update: path, value: { ...open, pgto } },
      ...(owed ? [{ update: `${this.path}/agendamentos/${owed.id}`, value: open }] : []),
    ];
  }

  /** What agendas earned until two weeks ago was paid to them. */
  async payouts(): Promise<Write[]> {
    const { db, id } = this.making;
    const { today } = clockOf(db.get(this.path));
    const paid = this.one.agendas.filter(({ campos }) => campos?.['comissaoEstabelecimento']);
    // If today is the 31st, this runs from the 1st to the 17th. The payment below is dated 13 days
    // ago, the day after the period ends.
    const fortnight = { first: addDays(today, -30), last: addDays(today, -14) };
    // Promise.all keeps the order of its input, so statements[i] belongs to paid[i] below.
    const statements = await Promise.all(
      paid.map(({ key }) => agendaStatement(id(this.one.key), [id(key)], fortnight, db)),
    );
    return paid.flatMap(({ key }, i) => {
      const { valor, valores, pagamento } = calcularPagamentoAgenda(statements[i].registros);
      // An agenda that earned nothing, or has a negative balance, gets no payment entry.
      if (valor <= 0) return [];
      return [
        this.entry(`acerto ${key}`, daysAgo(13), {
          tipo: Tipos.Pagamento,
          descricao: 'Acerto da quinzena',
          categorias: [this.category('Comissão')],
          agendaDestino: id(key),
          agendas: [id(key)],
          situacaoPagamento: Pagamentos.Pix,
          valor,
          valores,
          pagamento,
        }),
      ];
    });
  }

  /** Those that took place, the oldest first. */
  private visits(client: string | undefined): Agendamento[] {
    // A missing client gives an empty list, so callers may pass a position that does not exist.
    // They also rely on the ascending order: packageSold takes its price from the first visit,
    // proofWaiting takes the last.
    return client
      ? this.making.db
          .list<Agendamento>(`${this.path}/agendamentos`, ['usuario', '==', client])
          .filter(({ situacao }) => situacao === 'Realizado')
          .sort((a, b) => (a.data < b.data ? -1 : 1))
      : [];
  }

  /**
   * Must build the same key as the category records in cashBook, or entries would refer to unknown
   * categories.
   */
  private category(nome: string): string {
    return this.making.id(`${this.one.key} categoria ${nome}`);
  }

  /**
   * The establishment's key in front keeps equal names in two establishments from sharing an id.
   */
  private record(collection: string, key: string, value: Data): Write {
    const id = this.making.id(`${this.one.key} ${key}`);
    return { set: `${this.path}/${collection}/${id}`, value: { id, ...value } };
  }

  /**
   * The defaults precede the fields, so a caller can replace any of them, the dates included.
   */
  private entry(key: string, moment: Date, fields: Editado<Lancamento>): Write {
    return this.stored(moment, {
      id: this.making.id(`${this.one.key} lancamento ${key}`),
      dataLancamento: moment,
      dataSituacaoPagamento: moment,
      itemExtra: false,
      ...fields,
    });
  }

  /**
   * Dates the entry as if it had been typed in at the given moment. The user and the registration
   * date are added after the rule has run, so they win over whatever it returns.
   */
  private stored(moment: Date, fields: Editado<Lancamento>): Write {
    const usuario = this.making.id(this.one.administrador);
    const value = { ...datarLancamento(fields, region(moment)), usuario, dataCadastro: moment };
    // Drops undefined values at the top level only; null stays, and nested objects are not
    // searched.
    return {
      set: `${this.path}/lancamentos/${fields.id}`,
      value: Object.fromEntries(Object.entries(value).filter(([, inner]) => inner !== undefined)),
    };
  }
}

const region = (now: Date): Regiao => ({
  TIMEZONE: 'America/Sao_Paulo',
  LOCALE: null,
  // Time stands still at the given moment, so rules that ask for the current time work as they
  // would have on that past day.
  obterHorarioAtual: () => now,
});
