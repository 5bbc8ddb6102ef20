/*
 * Checks which ids stay with an order once its way of handing over is known, how a client's
 * address is put together, and how long a table stays taken. The destination rows share one stock
 * of two tables, two places and two delivery options; a row overrides only the part of that offer
 * it is about. Expected results are laid over the empty destination, so any id a row does not name
 * must come back null.
 */
import type { Cliente } from '../clients/cliente.model';
import { FormaRetirada } from '../core/enums/pedido';
import { enderecoCliente, escolherDestino, mesaAtual, type Destino } from './retirada.rules';

const { Imediata, Mesa, Local, TeleEntrega } = FormaRetirada;
const opcoes = (...ids: string[]) => ids.map((valor) => ({ valor, label: valor }));
const oferta = {
  mesas: opcoes('m1', 'm2'),
  locais: opcoes('l1', 'l2'),
  teleEntregas: opcoes('centro', 'bairro'),
};
const tudo: Destino = { mesa: 'm2', localRetirada: 'l2', opcao: 'bairro' };
const nada: Destino = { mesa: null, localRetirada: null, opcao: null };

describe('where an order goes', () => {
  // Columns are title, way of handing over, current choice, changes to the offer and the ids
  // expected to be left.
  it.each([
    ['what was chosen stays', TeleEntrega, tudo, {}, { opcao: 'bairro' }],
    ['what belongs to another way goes', Imediata, tudo, {}, {}],
    ['the first delivery option', TeleEntrega, nada, {}, { opcao: 'centro' }],
    ['in place of one that is gone', TeleEntrega, { ...nada, opcao: 'x' }, {}, { opcao: 'centro' }],
    ['unless everybody has to choose', TeleEntrega, nada, { quantidadeOpcoesTeleEntrega: 0 }, {}],
    ['the only table', Mesa, tudo, { mesas: opcoes('m7') }, { mesa: 'm7' }],
    ['no table of several', Mesa, nada, {}, {}],
    ['the only place', Local, nada, { locais: opcoes('l1') }, { localRetirada: 'l1' }],
    ['no place where there is none', Local, tudo, { locais: [] }, {}],
  ])('%s', (_, forma, atual, outra, esperado) => {
    expect(escolherDestino(forma, atual, { ...oferta, ...outra })).toEqual({
      ...nada,
      ...esperado,
    });
  });

  it.each([
    [{ localizacao: { endereco: 'Rua A, 1' }, endereco: 'Rua B' }, { endereco: 'Rua A, 1' }],
    [{ endereco: 'Rua B', numero: '', bairro: 'Centro', cep: null }, { endereco: 'Rua B, Centro' }],
    [{}, null],
  ])('the address of %j', (cliente, esperado) => {
    expect(enderecoCliente(cliente as Cliente)).toEqual(esperado);
  });

  it('the table of an order that is not paid, unless it is of another day', () => {
    // Three hours after the first order, though the date has changed: hours decide, not the
    // calendar day, so that table still counts. The December order is weeks past the twelve-hour
    // limit.
    const agora = new Date('2027-01-10T01:00:00Z');
    const em = (momento: string) => ({ mesa: 'm5', dataCadastro: new Date(momento) as never });
    expect(mesaAtual(em('2027-01-09T22:00:00Z'), agora)).toBe('m5');
    expect(mesaAtual(em('2026-12-05T22:00:00Z'), agora)).toBeNull();
    expect(mesaAtual(null, agora)).toBeNull();
  });
});
