/*
 * Tests the boleto notice in the real component, over a seeded backend and a signed-in
 * administrator. `montar` prepares both and returns three helpers: one writes the boleto, one
 * opens the notice on a screen and one imitates leaving and coming back. Several components opened
 * in one test share their services, which is how hiding in one shows in another.
 */
import { TestBed } from '@angular/core/testing';
import { filter, firstValueFrom } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { VencimentoBoletoComponent } from './vencimento-boleto.component';

async function montar() {
  // The signed-in person has to be an administrator of the open establishment, or the component
  // would ask for neither invoices nor configuration.
  const { ambiente, entrar, store } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await entrar({ estabelecimentos: { salao: { administrador: true } } });
  return {
    cobrar: () =>
      semear(ambiente, {
        '/estabelecimentos/salao/config/pagamento': { boleto: { vencimento: '2099-01-10' } },
      }),
    abrir: (podeOcultar: boolean) => {
      const tela = TestBed.createComponent(VencimentoBoletoComponent);
      tela.componentRef.setInput('podeOcultar', podeOcultar);
      tela.autoDetectChanges();
      return tela.nativeElement as HTMLElement;
    },
    /** What it says to who comes back from another screen. */
    aoVoltar: (tela: HTMLElement) => () => {
      // Going away and back makes the component allow a new notice at once. The helper is polled,
      // so this repeats until the data has come and the text is there.
      for (const caminho of ['/outra', '/']) {
        store.reset({ ...store.snapshot(), NavegacaoState: { historico: [caminho], modais: 0 } });
      }
      return tela.innerText;
    },
  };
}

it('a notice hidden on one screen is gone on the others too, until it is seen where it always shows', async () => {
  const { abrir, aoVoltar, cobrar } = await montar();
  await cobrar();
  const [inicio, agenda] = [abrir(true), abrir(true)];
  await expect.poll(aoVoltar(inicio)).toContain('Seu boleto vence no dia');
  await expect.poll(() => agenda.querySelector('[nome="Ocultar por hoje"]')).not.toBeNull();
  agenda.querySelector<HTMLElement>('[nome="Ocultar por hoje"]')!.click();
  // Only the notice of `agenda` was hidden; `inicio` empties as well because the hidden days are
  // kept in a shared service.
  await expect.poll(() => inicio.innerText + agenda.innerText).toBe('');

  // With `false` the notice cannot be hidden, and opening it there takes back the hiding for
  // `inicio` too.
  const administracao = abrir(false);
  await expect.poll(aoVoltar(administracao)).toContain('Seu boleto');
  await expect.poll(aoVoltar(inicio)).toContain('Seu boleto');
});

it('a notice that comes late pushes nothing away: it waits until the screen is left alone', async () => {
  const { abrir, cobrar } = await montar();
  const agenda = abrir(true);
  // Longer than the 30 ms after which the screen counts as seen, so the boleto seeded next comes
  // late.
  await new Promise((resolve) => setTimeout(resolve, 100));
  await cobrar();
  const config$ = TestBed.inject(EstabelecimentosService).obterConfigPagamento('salao');
  await firstValueFrom(config$.pipe(filter((config) => !!config?.boleto)));

  // RxJS timers run on `setInterval`. With only that faked, the clock of the component can be
  // pushed ahead while `setTimeout` below still waits in real time for the drawing.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  // The press starts the quiet time afresh, now on the faked clock.
  document.dispatchEvent(new Event('pointerdown'));
  const passar = async (ms: number) => {
    vi.advanceTimersByTime(ms);
    await new Promise((resolve) => setTimeout(resolve, 100));
    return agenda.innerText;
  };
  // 10 s after the press, less than the 15 s of quiet that are needed; the next step makes it 20
  // s.
  expect(await passar(10_000)).toBe('');
  expect(await passar(10_000)).toContain('Seu boleto');
});
