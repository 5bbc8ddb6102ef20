/*
 * Checks whose document the invoice form proposes when payments are marked, and that typed entries
 * are left alone. Three clients are seeded with an order and a payment each, and the marks are set
 * on the form control directly instead of by clicks.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { valoresGravados } from '../../forms/escolha';
import type { PagamentoRealizado } from '../../restaurant/pedido.model';
import { GestaoNfceComponent } from './gestao-nfce.component';

const E = '/estabelecimentos/e';
const CPF = '52998224725';
const CNPJ = '11222333000181';

/** The latest stands first in the list, and so among those that are marked. */
const pagamento = (pedido: string) => ({
  id: pedido,
  pedido,
  data: new Date(pedido === 'ana' ? '2026-01-06' : '2026-01-05'),
  valor: 1,
});

it('makes the invoice out to the client, whose document leaves with the payment', async () => {
  const { entrar, ambiente } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const clientes = { ana: { cpf: CPF, cnpj: CNPJ }, loja: { cnpj: CNPJ }, semDoc: {} };
  await semear(ambiente, {
    [E]: { funcionalidades: [] },
    ...Object.fromEntries(
      Object.entries(clientes).flatMap(([usuario, documentos]) => [
        [`${E}/clientes/${usuario}`, { usuario, nome: usuario, ...documentos }],
        [`${E}/restaurante/pedidos/realizados/${usuario}`, { id: usuario, cliente: usuario }],
        [`${E}/restaurante/pedidos/pagamentos/${usuario}`, pagamento(usuario)],
      ]),
    ),
  });
  // The cast makes the form reachable from outside the class.
  const { formulario } = TestBed.createComponent(GestaoNfceComponent)
    .componentInstance as unknown as {
    formulario: GestaoNfceComponent['formulario'];
  };
  const { pagamentos, doc } = formulario.controls;
  // Replaces the earlier marks, so each call names the whole selection.
  const marcar = (...pedidos: string[]) =>
    pagamentos.setValue(
      pedidos.map((pedido) => pagamento(pedido) as unknown as PagamentoRealizado),
    );
  // Compares digits only, so a mask does not matter: "529.982.247-25" becomes "52998224725". A
  // number without digits counts as null.
  const documento = () => {
    const { tipo, numero, nome } = valoresGravados(doc) as Record<string, string | null>;
    return [tipo, numero?.replace(/\D/g, '') || null, nome];
  };

  // The payment of "ana" is a day later than that of "loja", so hers decides; she has both
  // documents, and the CPF wins.
  marcar('ana', 'loja');
  await vi.waitFor(() => expect(documento()).toEqual(['CPF', CPF, 'ana']));
  marcar('loja');
  await vi.waitFor(() => expect(documento()).toEqual(['CNPJ', CNPJ, 'loja']));
  // A client without a document clears what was proposed for the one before.
  marcar('semDoc');
  await vi.waitFor(() => expect(documento()).toEqual([null, null, null]));

  // What was typed for somebody without a document of his own stays.
  doc.setValue({ tipo: 'CPF', numero: '1', nome: 'Outro' });
  // The number "1" is refused, yet it must survive the next marks.
  await vi.waitFor(() => expect(doc.invalid).toBe(true));
  marcar('semDoc', 'ana');
  // Here nothing should change, so waitFor would succeed at once and miss a late overwrite. The
  // pause gives one time to show.
  await new Promise((pronto) => setTimeout(pronto, 300));
  expect(documento()).toEqual(['CPF', '1', 'Outro']);
});
