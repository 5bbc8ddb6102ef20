/*
 * Mounts the payment widget alone and checks what appears: the receipt buttons by role, the online
 * payment by what is owed, and the refused proof by payment situation. The first two tests seed
 * the features of an establishment and sign a user in, since those buttons depend on both; the
 * last does neither. Records go in through `setInput`, as a parent would bind them.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import type { PapeisEstabelecimento } from '../../core/identity/permissao-usuario.model';
import type { RegistroPago } from '../info-pagamento.rules';
import { InfoPagamentoComponent } from './info-pagamento.component';

const PAGO = { id: 'recibo', valor: 50, quitado: true, agendamentos: ['corte'] } as RegistroPago;

// Both rows use the same features and the same record, so the role alone accounts for the extra
// reprint button.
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
  // Keeps the undo button out, so the list compared below holds receipt buttons only.
  tela.componentRef.setInput('btnDesfazerPagamento', false);
  tela.autoDetectChanges();
  const oferecidos = () =>
    [...(tela.nativeElement as HTMLElement).querySelectorAll('ion-button')].map((botao) =>
      botao.textContent?.trim(),
    );
  await expect.poll(oferecidos).toEqual(botoes);
});

it('asks a client to pay online only while something is owed', async () => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  const pix = { valor: 'pix', label: 'Pix', extras: { formaPadrao: 'Pix', publica: true } };
  await semear(ambiente, {
    '/estabelecimentos/salao': {
      id: 'salao',
      funcionalidades: [
        Funcionalidades.amazonS3,
        Funcionalidades.financeiroEnvioComprovantes,
        Funcionalidades.financeiroFormasPagamento,
      ],
    },
    '/estabelecimentos/salao/opcoes/formasPagamento': { opcoes: [pix] },
  });
  const { id: usuario } = await entrar({ estabelecimentos: { salao: { cliente: true } } });
  const tela = TestBed.createComponent(InfoPagamentoComponent);
  tela.autoDetectChanges();
  // The record carries the id of the signed-in user, because online payment is offered only to the
  // record's own client. Against a value of 60, -50 points leave something owed and -100 leave
  // nothing.
  const mostrar = (pontos: number) =>
    tela.componentRef.setInput('info', { usuario, valor: 60, fidelizacao: { pontos } });
  const botao = () => (tela.nativeElement as HTMLElement).querySelector('ion-button');
  // The order matters: seeing the button first proves that features, options and user have loaded,
  // so its later absence comes from the new amount.
  mostrar(-50);
  await expect.poll(botao).not.toBeNull();
  mostrar(-100);
  await tela.whenStable();
  expect(botao()).toBeNull();
});

it('tells that a proof was refused until the record is paid', async () => {
  montarNucleo();
  const tela = TestBed.createComponent(InfoPagamentoComponent);
  tela.autoDetectChanges();
  const mostrado = async (situacaoPagamento: string) => {
    // Months count from 0, so this is 3 January 2027 in local time. The pattern below fixes month
    // and year and leaves the day open.
    const dataComprovanteRejeitado = new Date(2027, 0, 3, 8, 10);
    tela.componentRef.setInput('info', { valor: 60, situacaoPagamento, dataComprovanteRejeitado });
    await tela.whenStable();
    return (tela.nativeElement as HTMLElement).textContent;
  };
  expect(await mostrado('Pendente')).toMatch(/Comprovante:\s+Rejeitado \(\d\d\/01\/27/);
  // The date of the refusal is still in the record; the paid situation alone has to hide it.
  expect(await mostrado('Dinheiro')).not.toContain('Rejeitado');
});
