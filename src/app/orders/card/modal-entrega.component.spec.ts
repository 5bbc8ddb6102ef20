/*
 * Checks the delivery dialog against seeded order data: the promised time is displayed, survives
 * saving an untouched form, and is removed once the field is emptied. The order is read again from
 * the server after each save.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import type { Pedido } from '../../restaurant/pedido.model';
import { ModalEntregaComponent } from './modal-entrega.component';

const CAMINHO = '/estabelecimentos/e/restaurante/pedidos/realizados/p';

it('shows what was promised, and keeps it unless somebody chooses another time', async () => {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'e' } });
  await nucleo.entrar({ estabelecimentos: { e: { administrador: true } } });
  // 20:15 in UTC is 17:15 in São Paulo, three hours behind, which is the text awaited below.
  const prometido = new Date('2027-01-03T20:15:00Z');
  await semear(nucleo.ambiente, {
    '/estabelecimentos/e': { fusoHorario: 'America/Sao_Paulo' },
    [CAMINHO]: { id: 'p', dataPrevisaoEntrega: prometido },
  });
  const ler = () => nucleo.banco.obterDocServer<Pedido>(CAMINHO);
  const pedido = await ler();
  const tela = TestBed.createComponent(ModalEntregaComponent);
  const fechar = vi.fn(async () => undefined);
  tela.componentRef.setInput('pedido', pedido);
  tela.componentRef.setInput('fechar', fechar);
  tela.autoDetectChanges();
  await vi.waitFor(() => expect(tela.nativeElement.textContent).toContain('17:15'));

  // Bracket access reaches the protected members. The form is still pristine, so this closes
  // without changing the stored time.
  await tela.componentInstance['salvar']();
  expect(fechar).toHaveBeenCalledOnce();
  expect((await ler())!.dataPrevisaoEntrega?.toDate()).toEqual(prometido);

  const { dataPrevisaoEntrega } = tela.componentInstance['formulario'].controls;
  dataPrevisaoEntrega.setValue(null);
  // setValue alone leaves the control pristine, and salvar would then skip the update.
  dataPrevisaoEntrega.markAsDirty();
  await tela.componentInstance['salvar']();
  expect((await ler())!.dataPrevisaoEntrega).toBeNull();
});
