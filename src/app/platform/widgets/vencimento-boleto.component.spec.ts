import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { VencimentoBoletoComponent } from './vencimento-boleto.component';

it('a notice hidden on one screen is gone on the others too, until it is seen where it always shows', async () => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await entrar({ estabelecimentos: { salao: { administrador: true } } });
  await semear(ambiente, {
    '/estabelecimentos/salao/config/pagamento': { boleto: { vencimento: '2099-01-10' } },
  });
  const abrir = (podeOcultar: boolean) => {
    const tela = TestBed.createComponent(VencimentoBoletoComponent);
    tela.componentRef.setInput('podeOcultar', podeOcultar);
    tela.autoDetectChanges();
    return tela.nativeElement as HTMLElement;
  };
  const [inicio, agenda] = [abrir(true), abrir(true)];
  await expect.poll(() => inicio.innerText).toContain('Seu boleto vence no dia');
  await expect.poll(() => agenda.querySelector('[nome="Ocultar por hoje"]')).not.toBeNull();
  agenda.querySelector<HTMLElement>('[nome="Ocultar por hoje"]')!.click();
  await expect.poll(() => inicio.innerText + agenda.innerText).toBe('');

  const administracao = abrir(false);
  await expect.poll(() => administracao.innerText).toContain('Seu boleto');
  await expect.poll(() => inicio.innerText).toContain('Seu boleto');
});
