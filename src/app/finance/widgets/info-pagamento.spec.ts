import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import type { PapeisEstabelecimento } from '../../core/identity/permissao-usuario.model';
import type { RegistroPago } from '../info-pagamento.rules';
import { InfoPagamentoComponent } from './info-pagamento.component';

const PAGO = { id: 'recibo', valor: 50, quitado: true, agendamentos: ['corte'] } as RegistroPago;

it.each<[string, PapeisEstabelecimento, string[]]>([
  ['staff', { profissional: true }, ['Visualizar Recibo', 'Reimprimir Recibo']],
  ['customers', { cliente: true }, ['Visualizar Recibo']],
])('offers %s what they may do with a receipt', async (_quem, salao, botoes) => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await semear(ambiente, {
    '/estabelecimentos/salao': {
      id: 'salao',
      funcionalidades: [
        Funcionalidades.financeiroReciboPagamentoClientes,
        Funcionalidades.financeiroImpressaoReciboPagamentoClientes,
      ],
    },
  });
  await entrar({ estabelecimentos: { salao } });
  const tela = TestBed.createComponent(InfoPagamentoComponent);
  tela.componentRef.setInput('tipo', 'lancamento');
  tela.componentRef.setInput('info', PAGO);
  tela.componentRef.setInput('btnDesfazerPagamento', false);
  tela.autoDetectChanges();
  const oferecidos = () =>
    [...(tela.nativeElement as HTMLElement).querySelectorAll('ion-button')].map((botao) =>
      botao.textContent?.trim(),
    );
  await expect.poll(oferecidos).toEqual(botoes);
});
