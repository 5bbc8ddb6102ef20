/*
 * Runs the reading of the address book against a fake phone bridge that answers, sends an event,
 * fails or stays silent, and once without a bridge, as in a browser.
 */
import { TestBed } from '@angular/core/testing';
import { PONTE_NATIVA, type Contatos, type PonteNativa } from '../core/device/ponte-nativa';
import { ContatosService } from './contatos.service';

const CONTATOS = { contatos: ['Bia', 'Ana'].map((nome) => ({ nome, numero: '1' })) };

const carregar = (ponte: Partial<PonteNativa> | null) => {
  TestBed.configureTestingModule({ providers: [{ provide: PONTE_NATIVA, useValue: ponte }] });
  return TestBed.inject(ContatosService).carregarContatos();
};

it.each(['with its answer', 'with an event', 'with an error', 'never'])(
  'takes the address book that the phone gives %s',
  async (como) => {
    // Has to come before `carregar`, so that the service's time limit starts on the fake clock.
    vi.useFakeTimers();
    const remove = vi.fn(async () => undefined);
    let ouvir: (evento: Contatos) => void;
    const contatos = carregar({
      addListener: async (_evento, ouvinte) => {
        ouvir = ouvinte;
        return { remove };
      },
      carregarContatos: async () => {
        if (como === 'with an error') throw new Error('Sem acesso');
        if (como === 'with an event') setTimeout(() => ouvir(CONTATOS), 100);
        return como === 'with its answer' ? CONTATOS : undefined;
      },
    }).then(
      (lista) => lista?.map(({ nome }) => nome).join(),
      (erro: Error) => erro.name,
    );
    // Passes the event at 100 ms and reaches the service's limit of 15,000 ms, at which the silent
    // phone ends in a `TimeoutError`.
    await vi.advanceTimersByTimeAsync(15_000);
    vi.useRealTimers();
    // The two cases that succeed are missing from the table and fall back to the names in order,
    // though the bridge gives Bia first.
    const esperado = { 'with an error': 'Error', never: 'TimeoutError' }[como] ?? 'Ana,Bia';
    expect(await contatos).toBe(esperado);
    expect(remove).toHaveBeenCalledOnce();
  },
);

it('has none in a browser', async () => {
  expect(await carregar(null)).toBeNull();
});
