/*
 * Drives the payment dialog against a seeded backend, from ticking records to what is stored.
 * `abrir` returns only once both open records are ticked, the total is 144 and the first payment
 * situation has filled in its way to pay, so the tests start from a settled form. Answers to
 * confirmations are queued in `modais.respostas`, and the messages shown are read back from
 * `modais.alertas` and `modais.erros`.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { converterOptionValor } from '../../core/utils/opcoes';
import type { RegistroFinanceiro } from '../registro-financeiro.model';
import { ModalFinanceiroComponent } from './modal-financeiro.component';

const E = '/estabelecimentos/salao';
const venda = (id: string, valor: number, situacaoPagamento = 'Pendente') => ({
  id,
  tipo: 'Entrada',
  cliente: 'cli',
  descricao: `Venda ${id}`,
  valor,
  situacaoPagamento,
  dataLancamento: new Date('2026-01-05T12:00:00Z'),
});

const forma = (formaPadrao: string) => ({
  valor: `por ${formaPadrao}`,
  label: formaPadrao,
  extras: { formaPadrao },
});

async function abrir() {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await nucleo.entrar({ estabelecimentos: { salao: { administrador: true } } });
  await semear(nucleo.ambiente, {
    [E]: { funcionalidades: [Funcionalidades.financeiroFormasPagamento] },
    [`${E}/opcoes/formasPagamento`]: { opcoes: [forma('Dinheiro'), forma('Pix')] },
    [`${E}/lancamentos/a`]: venda('a', 100),
    [`${E}/lancamentos/b`]: venda('b', 44),
    [`${E}/lancamentos/paga`]: venda('paga', 10, 'Pix'),
  });
  const tela = TestBed.createComponent(ModalFinanceiroComponent);
  const fechar = vi.fn();
  tela.componentRef.setInput('cliente', 'cli');
  tela.componentRef.setInput('fechar', fechar);
  await tela.whenStable();
  const modal = tela.componentInstance;
  const campos = modal['formulario'].controls;
  const caixas = (): HTMLInputElement[] => [...tela.nativeElement.querySelectorAll('.item input')];
  // The record seeded as paid with Pix must not be listed, hence two boxes for three records.
  await vi.waitFor(() => expect(caixas()).toHaveLength(2));
  for (const caixa of caixas()) caixa.click();
  await vi.waitFor(() => expect(campos.valorTotal.value).toBe(144));
  const { formaPagamento } = campos.pgto.controls;
  await vi.waitFor(() => expect(converterOptionValor(formaPagamento.value)).toBe('por Dinheiro'));
  return { ...nucleo, tela, modal, campos, fechar };
}

it('saves what was typed last, and what is left of it stays open', async () => {
  const { modal, modais, campos, fechar, banco } = await abrir();
  campos.tipo.setValue('parcial');
  campos.valorPago.setValue(72);
  // One answer for each call of `atualizar`: the first declines and must leave the dialog open,
  // the second confirms.
  modais.respostas.push(false, true);
  // No waiting for the 500 ms pause here: `atualizar` itself takes over the 72 just typed.
  await modal['atualizar']();
  expect(fechar).not.toHaveBeenCalled();
  await modal['atualizar']();
  expect(modais.alertas[1]).toBe('Voce confirma o pagamento parcial dos 2 registros selecionados!');
  expect(fechar).toHaveBeenCalledWith({ role: 'fechar' });
  // 72 of 144 is one half, so 50 of this record's 100 is paid and 50 stays pending.
  expect(await banco.obterDocServer(`${E}/lancamentos/a`)).toMatchObject({
    situacaoPagamento: 'Dinheiro',
    valorPago: 50,
    valorPendente: 50,
  });
});

it('takes the only way to pay of another payment situation', async () => {
  const { tela, campos } = await abrir();
  const { formaPagamento } = campos.pgto.controls;
  const botoes: HTMLElement[] = [...tela.nativeElement.querySelectorAll('button')];
  // The situation was preset to Dinheiro, so the click has to replace a way to pay that is already
  // filled in.
  botoes.find(({ textContent }) => textContent?.trim() === 'Pix')!.click();
  await vi.waitFor(() => expect(converterOptionValor(formaPagamento.value)).toBe('por Pix'));
  await tela.whenStable();
  expect(formaPagamento.valid).toBe(true);
});

it('keeps what was typed when a record changes elsewhere, unless it costs something else now', async () => {
  const { ambiente, campos } = await abrir();
  campos.tipo.setValue('parcial');
  campos.valorPago.setValue(72);
  const mudar = async (valor: number, descricao: string) => {
    await semear(ambiente, { [`${E}/lancamentos/a`]: { ...venda('a', valor), descricao } });
    await vi.waitFor(() =>
      expect(campos.registros.value?.[0].registro).toMatchObject({ descricao }),
    );
  };
  // Same id and same amount, so `escolhaDeRegistros` yields the same string and the typed 72
  // survives. At 90 the string differs and the amounts restart at 90 + 44 = 134.
  await mudar(100, 'Pomada');
  expect(campos.valorPago.value).toBe(72);
  await mudar(90, 'Pomada com desconto');
  expect(campos.valorPago.value).toBe(134);
});

it('asks for instalments that add up; a discount follows the amount and leads it', async () => {
  const { modal, modais, campos, fechar } = await abrir();
  campos.desconto.setValue(10);
  // 10 % off 14400 cents is 12960. Waiting until it arrives keeps the pending discount from
  // overwriting the 72 typed next.
  await vi.waitFor(() => expect(campos.valorPago.value).toBe(129.6));
  campos.valorPago.setValue(72);
  await vi.waitFor(() => expect(campos.desconto.value).toBe(50));

  campos.tipo.setValue('cartao');
  campos.quantidadeParcelas.setValue(3);
  expect(campos.parcelas.getRawValue().map(({ valor }) => valor)).toEqual([24, 24, 24]);
  campos.parcelas.at(0).patchValue({ valor: 20 });
  // 20 + 24 + 24 is 68, four short of 72, so the payment is refused before a confirmation is asked
  // for.
  await modal['atualizar']();
  expect(modais.erros).toEqual(['As parcelas somam R$ 68,00, mas o valor a parcelar é R$ 72,00!']);
  expect(fechar).not.toHaveBeenCalled();
  expect((campos.registros.value as RegistroFinanceiro[]).map(({ id }) => id)).toEqual(['a', 'b']);

  // What is left of a partial payment is never let off by choosing another way.
  campos.tipo.setValue('parcial');
  expect(campos.valorPago.value).toBe(72);
  campos.tipo.setValue('parcelado');
  // Leaving 'parcial' restarts the amounts from the records, 100 + 44.
  expect(campos.valorPago.value).toBe(144);
});
