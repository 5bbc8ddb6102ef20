/*
 * Drives the print job from the queue in the database down to a fake printer plugin, which notes
 * the title of every ticket it is handed. Each test decides through `imprimir` whether a ticket
 * succeeds or fails, then looks at what was attempted and what is left in the queue. The setup
 * signs in a professional of an establishment with the Bluetooth printing feature, because the job
 * stays idle without either.
 */
import { Injector, runInInjectionContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { LocalStorage } from '../../core/device/local-storage';
import type { LinhaImpressa } from '../../media/printer/documento-impressao.model';
import { PLUGIN_IMPRESSORA } from '../../media/printer/plugin-impressora';
import { PedidosService } from '../../restaurant/pedidos.service';
import { imprimirPedidos } from './imprimir-pedidos.job';

const BALCAO = { id: '00:11', nome: 'Balcão' };
const E = '/estabelecimentos/cantina';
const FILA = `${E}/restaurante/pedidos/impressao`;
/**
 * The minute alone orders the queue: c at 12:03, b at 12:04, a at 12:05. The id of the job is also
 * the id of its order.
 */
const trabalho = (id: string, minuto: number) => ({
  id,
  data: new Date(2027, 0, 1, 12, minuto),
  pedido: id,
  tipo: 'Ticket Completo',
});
const pedido = (id: string, numero: number) => ({
  id,
  numero,
  valor: 10,
  itens: { 1: { id: '1', nome: 'Suco', valor: 10 } },
});

/** A phone of the restaurant's staff, with two tickets in the queue, behind one of a damaged order. */
async function montar(imprimir: (titulo: string) => Promise<void>) {
  // The job returns an empty stream on any other platform, so this has to be in place before it
  // starts.
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('android');
  vi.spyOn(console, 'log').mockImplementation(() => undefined);
  const dispositivos = { dispositivos: [BALCAO] };
  const impressos: string[] = [];
  const nucleo = montarNucleo({
    casca: { estabelecimento: 'cantina' },
    providers: [
      {
        provide: PLUGIN_IMPRESSORA,
        useValue: {
          listarPareados: async () => dispositivos,
          listarConectados: async () => dispositivos,
          conectarAutomaticamente: async () => undefined,
          definirLargura: async () => undefined,
          imprimir: async ({ linhas }: { linhas: LinhaImpressa[] }) => {
            const textos = linhas.map((linha) => (linha.tipo === 'texto' ? linha.texto : ''));
            // Noted before the outcome is known, so the list holds attempts, failed ones included.
            impressos.push(textos.find((texto) => texto.startsWith('Pedido: '))!);
            await imprimir(impressos.at(-1)!);
          },
        },
      },
    ],
  });
  // Storage outlives a single test in the browser, and what an earlier one kept there could change
  // this run.
  await TestBed.inject(LocalStorage).clear();
  await semear(nucleo.ambiente, {
    [E]: { nome: 'Cantina da Serra', funcionalidades: ['Pedidos - Impressão (Bluetooth)'] },
    [`${E}/restaurante/pedidos/realizados/a`]: pedido('a', 1),
    [`${E}/restaurante/pedidos/realizados/b`]: pedido('b', 2),
    [`${E}/restaurante/pedidos/realizados/c`]: { ...pedido('c', 3), itens: { 1: null } },
    [`${FILA}/a`]: trabalho('a', 5),
    [`${FILA}/c`]: trabalho('c', 3),
    [`${FILA}/b`]: trabalho('b', 4),
  });
  // Signing in comes after the seeding, so the establishment and its queue exist when the
  // permission arrives.
  await nucleo.entrar({ estabelecimentos: { cantina: { profissional: true } } });
  // The job calls `inject`, hence the injection context; each test unsubscribes to stop the
  // station.
  const estacao = runInInjectionContext(TestBed.inject(Injector), imprimirPedidos).subscribe();
  return { ...nucleo, impressos, estacao };
}

it('prints the queue, oldest first, and empties it', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const { banco, impressos, estacao } = await montar(async () => undefined);
  // Order 3 is the oldest but its only item is null, so it never reaches the printer and must not
  // hold up the two behind it.
  await vi.waitFor(() => expect(impressos).toEqual(['Pedido: 2', 'Pedido: 1']));
  let fila: unknown;
  const leitura = banco.obterDocs(FILA).subscribe((lista) => (fila = lista));
  // Empty means that the damaged order's job has left the queue too.
  await vi.waitFor(() => expect(fila).toEqual([]));
  leitura.unsubscribe();
  estacao.unsubscribe();
});

it('a ticket that was not printed stays in the queue', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const { banco, modais, impressos, estacao } = await montar(() => Promise.reject(new Error('x')));
  // The first good ticket fails, and order 1 behind it is not attempted.
  await vi.waitFor(() => expect(impressos).toEqual(['Pedido: 2']));
  await vi.waitFor(() => expect(modais.erros).toEqual(['Não foi possível realizar a impressão!']));
  // Gives a hasty second attempt, or a late removal from the queue, time to show itself before the
  // checks below.
  await new Promise((resolve) => setTimeout(resolve, 1_000));
  // Read from the server, so that a local copy cannot hide a removal.
  const fila = ['a', 'b'].map((id) => banco.obterDocServer(`${FILA}/${id}`));
  expect(await Promise.all(fila)).toMatchObject([{ id: 'a' }, { id: 'b' }]);
  expect(impressos).toHaveLength(1);
  estacao.unsubscribe();
});

it('a ticket whose order ended while the printer had no paper is not printed', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  let falhas = 0;
  // The counter is 0 on the first call, which rejects; every later call finds it above 0 and
  // succeeds.
  const { impressos, estacao } = await montar(() =>
    falhas++ ? Promise.resolve() : Promise.reject(new Error('no paper')),
  );
  await vi.waitFor(() => expect(impressos).toEqual(['Pedido: 2']));
  const b = (await firstValueFrom(TestBed.inject(PedidosService).obterPedido('b')))!;
  const motivo = { justificativaCancelamento: 'Desistiu' };
  // Cancelling the order is what releases the queue here: order 2 must not appear a second time
  // before order 1.
  await TestBed.inject(PedidosService).mudarSituacao(b, 'Cancelado', motivo);
  // The next one doesn't wait for the paper that nobody needs any more.
  await vi.waitFor(() => expect(impressos).toEqual(['Pedido: 2', 'Pedido: 1']));
  estacao.unsubscribe();
});
