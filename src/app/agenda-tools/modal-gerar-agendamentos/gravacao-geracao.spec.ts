/*
 * Runs the storing class against the test backend and makes the second batch of bookings fail. It
 * then checks that whole packages were stored, that a second call on the same instance sends the
 * rest, and that the end result has no duplicates. The same instance matters, because what was
 * stored and the ids given out are remembered in it.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { FirestoreService } from '../../core/data/firestore.service';
import type { Lancamento } from '../../finance/lancamento.model';
import type { Agendamento } from '../../scheduling/agendamento.model';
import type { ConfigPacote, LinhaGerada } from './geracao.rules';
import { GravacaoGeracao } from './gravacao-geracao';

const E = '/estabelecimentos/salao';
const clientes = Array.from({ length: 60 }, (_, i) => `c${i}`);
const config: ConfigPacote = {
  gerar: true,
  tipo: 'Quantidade Sessões',
  regraValorMensal: 'Sem Valor',
  sessoes: 20,
  limitePacotes: null,
  categorias: null,
  descricao: 'Programa',
  valor: 200,
};
/** A programme of 20 sessions for 60 clients: 1200 bookings and 60 packages. */
const linhas = Array.from({ length: 20 }, (_, i): LinhaGerada => {
  // Twenty different days, so client and date together identify a booking.
  const data = `2030-05-${String(i + 1).padStart(2, '0')}`;
  return {
    horario: {
      estabelecimento: 'salao',
      data,
      inicio: '09:00',
      termino: '09:30',
      duracao: '00:30',
      agendas: ['a'],
      servicos: ['s'],
      informativos: [{ id: 'q', titulo: 'Peso', valor: i }],
    },
    cliente: { valor: clientes, label: '' },
    servicos: '',
    agendas: '',
    pacote: 'Pacote 1',
  };
});

it('is cut off midway: whole packages are stored, the rest follows with the next press, nothing twice', async () => {
  const { ambiente, banco, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await semear(ambiente, { [E]: { id: 'salao', nome: 'Salão' } });
  await entrar({ administradorGeral: true });
  const gravacao = TestBed.runInInjectionContext(() => new GravacaoGeracao());
  const avancos: string[] = [];
  // Lines and settings are the same on each call, as when the button is pressed again without
  // changes.
  const salvar = () =>
    gravacao.salvar(linhas, config, '2030-01-01', (feitos, total) =>
      avancos.push(`${feitos} / ${total}`),
    );
  const ler = <T>(colecao: string) =>
    firstValueFrom(banco.obterDocs<T>(`${E}/${colecao}`, [], false)).then((lista) => lista ?? []);
  // Reads until the expected number of bookings is there, and then the packages stored with them.
  const guardados = async (quantos: number) => {
    const agendamentos = await vi.waitFor(async () => {
      const lidos = await ler<Agendamento>('agendamentos');
      expect(lidos).toHaveLength(quantos);
      return lidos;
    });
    return { agendamentos, pacotes: await ler<Lancamento>('lancamentos') };
  };

  const firestore = TestBed.inject(FirestoreService);
  // Bound before the spy replaces the method, so that the batches let through still reach the real
  // one.
  const gravar = firestore.gravarTudo.bind(firestore);
  let lotes = 0;
  vi.spyOn(firestore, 'gravarTudo').mockImplementation((escritas) => {
    // Writes that touch no booking pass without being counted, so lotes numbers the booking
    // batches alone.
    const daGeracao = escritas.some(({ caminho }) => caminho?.includes('/agendamentos/'));
    return daGeracao && ++lotes === 2
      ? Promise.reject(Object.assign(new Error('cut'), { code: 'unavailable' }))
      : gravar(escritas);
  });
  expect(await salvar()).toBeNull();
  // The first batch held 23 packages of 20 bookings, 460 in all, which leaves 740 of 1200.
  expect(modais.erros.at(-1)).toContain('740 de 1200 registros não foram salvos.');
  expect(gravacao.incompleta).toBe(true);
  const metade = await guardados(460);
  expect(metade.pacotes).toHaveLength(23);
  // A package without all its bookings would show that a batch had cut through it.
  for (const { id } of metade.pacotes) {
    expect(metade.agendamentos.filter(({ pacote }) => pacote === id)).toHaveLength(20);
  }

  expect(await salvar()).toBe(true);
  expect(gravacao.incompleta).toBe(false);
  // Two batches in the first call, the second of them rejected, and two in the next: 460 and the
  // last 280.
  expect(lotes).toBe(4);
  // The second call starts its progress at 460, not at zero, because stored groups count as done.
  expect(avancos).toEqual([
    ...['0 / 1200', '460 / 1200'],
    ...['460 / 1200', '920 / 1200', '1200 / 1200'],
  ]);
  const todos = await guardados(1200);
  // A booking sent twice under a new id would make the list longer than this set of distinct
  // pairs.
  expect(new Set(todos.agendamentos.map(({ usuario, data }) => `${usuario} ${data}`)).size).toBe(
    1200,
  );
  expect(todos.pacotes).toHaveLength(60);
});
