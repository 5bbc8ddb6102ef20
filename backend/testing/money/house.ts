/*
 * Seeds one establishment in the test server's database and is the handle through which the money
 * steps read and change it. Visits and entries are read anew at each call, so a committed write
 * shows in the next read; the payer lookups and the list of debts are built on those two reads.
 * Changes go out as writes to the database or as server calls with the administrator's token.
 * Moments and ids must be taken from the house, whose clock and counter keep them distinct.
 */
import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { FormatoFidelizacao } from '../../../src/app/core/enums/fidelizacao';
import type { Regiao } from '../../../src/app/core/format/dates';
import type { Lancamento } from '../../../src/app/finance/lancamento.model';
import { datarLancamento } from '../../../src/app/finance/lancamento.rules';
import { pendente } from '../../../src/app/finance/quem-deve.rules';
import type { RegistroFinanceiro } from '../../../src/app/finance/registro-financeiro.model';
import { registroFinanceiro } from '../../../src/app/finance/registro-financeiro.rules';
import type { Agendamento } from '../../../src/app/scheduling/agendamento.model';
import { DAY, HOUR } from '../../domain/clock';
import type { Data, Write } from '../../types';
import type { TestServer } from '../server';

export const CLIENTS = ['rui', 'eva'];
export const AGENDAS = ['bia', 'leo'];

/** An establishment with two clients, two agendas and an open tab, as the steps of a walk find and change it. */
export class House {
  readonly path: string;
  /** Payments are told apart by their moment. */
  private clock = Date.now() - HOUR;
  /**
   * Shared by the kinds, so newId('v') followed by newId('pagamento') gives v1 and pagamento2.
   */
  private ids = 0;

  private constructor(
    private readonly back: TestServer,
    readonly e: string,
    readonly token: string,
  ) {
    this.path = `/estabelecimentos/${e}`;
  }

  static async open(back: TestServer, e: string): Promise<House> {
    const { token } = await back.person({ [e]: { administrador: true } });
    const house = new House(back, e, token);
    const { path } = house;
    const today = house.day(0);
    // Gives a client 20 points from a paid visit of 40 days ago that is worth 0, so no money comes
    // with them. The id starts with "antes", by which visits() leaves it out.
    const cashback = (client: string): Write => ({
      set: `${path}/agendamentos/antes-${client}`,
      value: {
        usuario: client,
        data: house.day(40),
        inicio: '10:00',
        situacao: 'Realizado',
        situacaoPagamento: 'Pago',
        valor: 0,
        fidelizacao: { pontos: 20 },
        dataSituacaoPagamento: new Date(Date.now() - 40 * DAY),
      },
    });
    // The commissions differ by agenda: 40 - 15 * 0 = 40 for bia and 40 - 15 * 1 = 25 for leo,
    // while barba brings its own 33.3.
    await back.db.commit([
      {
        set: path,
        value: {
          id: e,
          fusoHorario: 'America/Sao_Paulo',
          funcionalidades: [Funcionalidades.fidelizacao],
        },
      },
      {
        set: `${path}/config/fidelizacao`,
        value: {
          formato: FormatoFidelizacao.Cashback,
          percentual: 5,
          cashback: { utilizacaoCliente: true },
        },
      },
      { set: `${path}/comandas/mesa`, value: { id: 'mesa', data: today, situacao: 'Aberta' } },
      ...CLIENTS.map((id) => ({ set: `${path}/clientes/${id}`, value: { usuario: id, nome: id } })),
      ...CLIENTS.map(cashback),
      ...AGENDAS.map((id, i) => ({
        set: `${path}/agenda/${id}`,
        value: { nome: id, ativa: true, comissaoEstabelecimento: 40 - 15 * i },
      })),
      { set: `${path}/servicos/corte`, value: { nome: 'Corte' } },
      { set: `${path}/servicos/barba`, value: { nome: 'Barba', comissaoEstabelecimento: 33.3 } },
    ]);
    return house;
  }

  get db() {
    return this.back.db;
  }

  /**
   * Moves on one second at each call, so two payments do not share a moment. It is an arrow field
   * because region hands it on without the house, and it must stand above region, which reads it
   * while the house is built.
   */
  readonly now = (): Date => new Date((this.clock += 1000));
  readonly region: Regiao = {
    TIMEZONE: 'America/Sao_Paulo',
    LOCALE: null,
    obterHorarioAtual: this.now,
  };
  newId = (kind: string): string => `${kind}${++this.ids}`;

  /** So many days ago, "yyyy-MM-dd". */
  day(ago: number): string {
    // The three hours taken off turn the UTC date into that of São Paulo: at 01:30 UTC on the 10th
    // it is still the 9th there. A negative number gives a day to come.
    return new Date(Date.now() - 3 * HOUR - ago * DAY).toISOString().slice(0, 10);
  }

  visit = (id: string): string => `${this.path}/agendamentos/${id}`;
  entry = (id: string): string => `${this.path}/lancamentos/${id}`;

  visits(): Agendamento[] {
    return this.db
      .entries<Agendamento>(`${this.path}/agendamentos`)
      .map(([id, one]) => ({ ...one, id }))
      .filter(({ id }) => !id.startsWith('antes'));
  }

  entries(): Lancamento[] {
    return this.db
      .entries<Lancamento>(`${this.path}/lancamentos`)
      .map(([id, one]) => ({ ...one, id }));
  }

  /** The entries that pay a record. */
  payers(id: string): Lancamento[] {
    // A payout to an agenda has valores of its own but does not pay the record, so it is left out.
    // A share of 0 still counts as paying, since the test is for undefined.
    return this.entries().filter(
      ({ valores, tipo }) => tipo !== 'Pagamento Agenda' && valores?.[id] !== undefined,
    );
  }

  /** With those that pay these in turn. */
  allPayers(id: string): Lancamento[] {
    // A Map also iterates over what is added during the loop, so payers of payers are followed to
    // the end. Setting a known id again does not bring it back into the loop, so a circle would
    // end too.
    const found = new Map(this.payers(id).map((one) => [one.id, one]));
    for (const one of found.values()) {
      for (const payer of this.payers(one.id)) found.set(payer.id, payer);
    }
    return [...found.values()];
  }

  /** What "Financeiro do Cliente" offers. */
  owed(client: string): RegistroFinanceiro[] {
    // Visits come before entries; steps choose from this list by position.
    return [
      ...this.visits()
        .filter((one) => one.cobrado && pendente(one) && one.usuario === client)
        .map((registro) => registroFinanceiro({ tipo: 'agendamento', registro })),
      ...this.entries()
        .filter((one) => pendente(one) && one.cliente === client)
        .filter(({ tipo }) => tipo === 'Entrada' || tipo === 'Pacote')
        .map((registro) => registroFinanceiro({ tipo: 'lancamento', registro })),
    ];
  }

  /** A new entry as the app stores it. */
  stored(entry: Data & { id: string }): Write {
    const value = { ...entry, usuario: 'chefe', dataCadastro: this.now() };
    return { set: this.entry(entry.id), value: datarLancamento(value, this.region) as Data };
  }

  async ask<T>(url: string, body?: object): Promise<T> {
    const init = body && { method: 'POST', body: JSON.stringify(body) };
    const answer = await fetch(`${this.back.url}/api/${url}/${this.token}`, init);
    // Throws, so that a failed report cannot pass for an empty one.
    if (answer.status !== 200) throw new Error(`${url}: ${answer.status} ${await answer.text()}`);
    return (await answer.json()) as T;
  }

  undo(tipo: 'agendamento' | 'lancamento', id: string): Promise<void> {
    return this.call('desfazerPagamento', { tipo, id });
  }

  async call(funcao: string, params: Data): Promise<void> {
    const { status, body } = await this.back.call(funcao, { e: this.e, ...params }, this.token);
    if (status !== 200) throw new Error(JSON.stringify(body));
  }
}
