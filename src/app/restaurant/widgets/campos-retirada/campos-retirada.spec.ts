/*
 * Runs the hand-over fields inside a small host form against a seeded backend, and checks what
 * they write into that form by themselves: fee, total, table, address and way. Each test mounts
 * its own page through `montar`, then changes fields, the client or stored documents. Results
 * arrive late, through streams and a pause before the fee is charged, so expectations wait for the
 * first effect and then read the rest directly.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { semear } from '../../../../testing/backend';
import { montarNucleo } from '../../../../testing/nucleo';
import type { Cliente } from '../../../clients/cliente.model';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { FormaRetirada } from '../../../core/enums/pedido';
import { FormFormularioDirective } from '../../../forms/form-formulario.directive';
import { CamposRetiradaComponent } from './campos-retirada.component';
import { criarCamposRetirada } from './formulario-retirada';

const R = '/estabelecimentos/e/restaurante';
const { TeleEntrega, Mesa } = FormaRetirada;

@Component({
  imports: [CamposRetiradaComponent, FormFormularioDirective, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario">
      <app-campos-retirada [formulario]="formulario" [cliente]="cliente()" />
    </form>
  `,
})
class TelaComponent {
  /**
   * The same fields that the component's type asks for. The host binds only form and client, so
   * the other inputs keep their defaults.
   */
  readonly formulario = new FormGroup(criarCamposRetirada());
  readonly cliente = signal<Cliente | null>(null);
}

/**
 * One table and one delivery district are stored, so switching off either leaves its way with
 * nothing to offer. Delivery is listed first and is what the field takes by itself.
 */
async function montar() {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await semear(ambiente, {
    '/estabelecimentos/e': { funcionalidades: [] },
    [`${R}/configuracoes`]: { opcoesRetiradaPedidosCliente: [TeleEntrega, Mesa] },
    [`${R}/mesas/todas/m`]: { nome: 'Mesa 1', ativa: true },
    [`${R}/teleEntregas/todas/centro`]: {
      nome: 'Centro',
      valor: 6,
      gratis: { valorMinimo: 50, mensagem: 'Grátis a partir de R$ 50,00' },
      publica: true,
      ativa: true,
    },
  });
  await entrar();
  const tela = TestBed.createComponent(TelaComponent);
  // Renders again after later changes, so the tests need no `detectChanges` of their own.
  tela.autoDetectChanges();
  const { formulario, cliente } = tela.componentInstance;
  return {
    campos: formulario.controls,
    cliente,
    elemento: tela.nativeElement as HTMLElement,
    // Bound to this backend, so that a test can change documents while the page is open.
    semear: (documentos: Parameters<typeof semear>[1]) => semear(ambiente, documentos),
  };
}

it('charges the delivery, until the order is worth enough or is served at the table', async () => {
  const { campos, elemento } = await montar();
  const prato = (valor: number) => ({ 1: { id: '1', item: 'prato', valor } });
  const taxa = () => Object.values(campos.itens.value ?? {}).find(({ item }) => item === 'centro');
  // Ten cents short of the 50 that makes delivery free: 49.9 + 6 = 55.9.
  campos.itens.setValue(prato(49.9));
  await vi.waitFor(() => expect(taxa()).toMatchObject({ nome: 'Centro', valor: 6 }));
  expect(campos.valor.value).toBe(55.9);
  expect(elemento.textContent).toContain('Grátis a partir de');

  // The fee's own entry is kept and only the dish under key 1 is replaced. Exactly 50 is already
  // enough: the entry stays, with null as its value, and the total falls to 50.
  campos.itens.setValue({ ...campos.itens.value, ...prato(50) });
  await vi.waitFor(() => expect(taxa()).toMatchObject({ valor: null }));
  expect(campos.valor.value).toBe(50);
  expect(elemento.textContent).not.toContain('Grátis a partir de');

  // Typed before the switch, so that there is something to remember once the table clears the
  // delivery fields.
  campos.teleEntrega.controls.endereco.setValue({ endereco: 'Rua A, 1' });
  campos.formaRetirada.setValue(Mesa);
  await vi.waitFor(() => expect(taxa()).toBeUndefined());
  // Nobody picked it: the only table is chosen automatically.
  expect(campos.mesa.value).toMatchObject({ label: 'Mesa 1' });
  expect(campos.teleEntrega.value).toMatchObject({ opcao: null, endereco: null });

  // A wrong tap loses nothing.
  campos.formaRetirada.setValue(TeleEntrega);
  await vi.waitFor(() => expect(taxa()).toMatchObject({ item: 'centro' }));
  expect(campos.teleEntrega.value).toMatchObject({ endereco: { endereco: 'Rua A, 1' } });
  // The fields hold only what belongs to the present way, so the table is emptied on the way back.
  expect(campos.mesa.value).toBeNull();
});

it('offers no table where there is none, and no delivery once its last district is withdrawn', async () => {
  const { campos, elemento, semear } = await montar();
  await vi.waitFor(() => expect(campos.formaRetirada.value).toMatchObject({ valor: TeleEntrega }));
  await semear({ [`${R}/mesas/todas/m`]: { nome: 'Mesa 1', ativa: false } });
  await vi.waitFor(() => expect(elemento.textContent).not.toContain(Mesa));
  // Withdrawn only after the table has gone, which leaves no way at all; the component then
  // empties the field.
  await semear({ [`${R}/teleEntregas/todas/centro`]: { nome: 'Centro', ativa: false } });
  await vi.waitFor(() => expect(elemento.textContent).toContain('não temos nenhuma Forma'));
  await vi.waitFor(() => expect(campos.formaRetirada.value).toBeNull());
});

it('says so when the way that was chosen is withdrawn and another takes its place', async () => {
  const { campos, semear } = await montar();
  const alerta = vi.spyOn(TestBed.inject(ModaisService), 'alerta').mockResolvedValue();
  // The alert compares the new way with the one before, so delivery must be in the field before it
  // is withdrawn.
  await vi.waitFor(() => expect(campos.formaRetirada.value).toMatchObject({ valor: TeleEntrega }));
  await semear({ [`${R}/teleEntregas/todas/centro`]: { nome: 'Centro', ativa: false } });
  await vi.waitFor(() => expect(campos.formaRetirada.value).toMatchObject({ valor: Mesa }));
  await vi.waitFor(() => expect(alerta).toHaveBeenCalledOnce());
  expect(alerta.mock.calls[0][0]).toContain(`'${TeleEntrega}' não está mais disponível`);
});

it('delivers to the client, or where somebody typed it for that client', async () => {
  const { campos, cliente } = await montar();
  const { endereco } = campos.teleEntrega.controls;
  // Each street doubles as the `usuario`, which is what tells one client from another.
  const [ana, bia] = ['Rua A', 'Rua B'].map((rua) => ({ usuario: rua, endereco: rua }) as Cliente);
  const chega = (texto: string) =>
    vi.waitFor(() => expect(endereco.value).toMatchObject({ endereco: texto }));
  cliente.set(ana);
  await chega('Rua A');
  endereco.setValue({ endereco: 'No trabalho' });
  // A new object with the same `usuario` is still the same client, so the typed address must
  // survive.
  cliente.set({ ...ana, nome: 'Ana' });
  // A real pause: the expected text is already there, so `waitFor` alone would pass before a wrong
  // overwrite could happen.
  await new Promise((resolve) => setTimeout(resolve, 100));
  await chega('No trabalho');
  cliente.set(bia);
  await chega('Rua B');
  // What was typed for the first client is not kept across clients; the address on file comes
  // back.
  cliente.set(ana);
  await chega('Rua A');
});

it('keeps an address that was typed before the client was chosen, unless his file has one', async () => {
  const { campos, cliente } = await montar();
  const { endereco } = campos.teleEntrega.controls;
  // With the way settled first, the client is the only thing that changes afterwards.
  await vi.waitFor(() => expect(campos.formaRetirada.value).toBeTruthy());
  endereco.setValue({ endereco: 'Rua Nova, 55' });
  // This client brings no address, so there is nothing to put in place of the typed one, which so
  // far belongs to nobody.
  cliente.set({ usuario: 'sem endereço' } as Cliente);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(endereco.value).toMatchObject({ endereco: 'Rua Nova, 55' });
});
