/*
 * Mounts the payment dialog for a seeded establishment, works its form and salvar directly, and
 * checks the text shown and what reaches fechar. The tests start from abrir, which signs a person
 * in, seeds two services and one agenda, sets the inputs and hands back the mocks. The cases cover
 * amounts by service, a single amount, the notice about a lower amount, and a person who may not
 * change prices.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import type { OpcaoFormaPagamento } from '../pagamento.model';
import type { InfoPagamento } from '../registro-financeiro.model';
import { ModalPagamentoComponent } from './modal-pagamento.component';

const E = '/estabelecimentos/salao';
const servico = (valor: string, label: string) => ({
  valor,
  label,
  extras: { agendas: ['ana'], duracao: '00:30', duracaoCliente: '00:30', publico: true },
});

async function abrir(
  info: Partial<InfoPagamento>,
  formas: OpcaoFormaPagamento[] = [],
  papel: object = { administrador: true },
) {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await nucleo.entrar({ estabelecimentos: { salao: papel } });
  await semear(nucleo.ambiente, {
    [E]: { funcionalidades: [Funcionalidades.agendamentos, Funcionalidades.fidelizacao] },
    [`${E}/agenda/ana`]: { id: 'ana', nome: 'Ana', ativa: true },
    [`${E}/opcoes/servicos`]: {
      opcoes: JSON.stringify([servico('corte', 'Corte'), servico('barba', 'Barba')]),
    },
  });
  const tela = TestBed.createComponent(ModalPagamentoComponent);
  const fechar = vi.fn();
  // Typed as true or null so that a test can make storing fail once; otherwise it succeeds.
  const gravar = vi.fn(() => Promise.resolve(true as true | null));
  // The defaults stand before the spread, so a case can override them. The odd seconds and
  // milliseconds show whether the exact time survives the form.
  tela.componentRef.setInput('info', {
    situacaoPagamento: 'Pix',
    data: new Date('2027-01-10T13:00:07.123Z'),
    ...info,
  });
  tela.componentRef.setInput('formasPagamento', formas);
  tela.componentRef.setInput('gravar', gravar);
  tela.componentRef.setInput('fechar', fechar);
  await tela.whenStable();
  return { tela, gravar, fechar, texto: () => String(tela.nativeElement.textContent) };
}

it('takes an amount for each service, and the only way to pay by itself', async () => {
  const pix = { valor: 'chave', label: 'Pix da casa', extras: { formaPadrao: 'Pix' } };
  const { tela, fechar, texto } = await abrir(
    {
      servicos: ['corte', 'barba'],
      agendas: ['ana'],
      valores: { corte: 50, barba: 30 },
      fidelizacao: { pontos: -20 },
    },
    [pix as OpcaoFormaPagamento],
  );
  // The names of service and agenda come from streams, so the row is complete only after a while.
  await vi.waitFor(() => expect(texto()).toContain('Ana - Barba'));
  expect(texto()).toContain('Valores (Total R$\u00a080,00)');
  // 80 less the 20 points that are spent.
  expect(texto()).toContain('R$\u00a060,00');
  // Only one service is changed: 50 and 40.1 must make the 90.1 below without anybody typing the
  // whole.
  tela.componentInstance['formulario'].controls.valores.patchValue({ barba: 40.1 });
  await tela.componentInstance['salvar']();
  expect(fechar).toHaveBeenCalledWith({
    role: 'salvar',
    data: {
      data: new Date('2027-01-10T13:00:07.123Z'),
      valores: { corte: 50, barba: 40.1 },
      valor: 90.1,
      fidelizacao: { pontos: -20 },
      pgto: { formaPagamento: 'chave', comprovante: { arquivo: null } },
    },
  });
});

it('takes one amount for an entry, and stays until that is stored', async () => {
  const { tela, gravar, fechar } = await abrir({ valor: 35 });
  // The first answer counts as not stored, so fechar must stay untouched; the second call gets the
  // default true.
  gravar.mockResolvedValueOnce(null);
  await tela.componentInstance['salvar']();
  expect(fechar).not.toHaveBeenCalled();
  await tela.componentInstance['salvar']();
  expect(fechar.mock.calls[0][0].data).toMatchObject({ valor: 35, valores: {} });
  // Without ways to pay the key is absent altogether, not null.
  expect(fechar.mock.calls[0][0].data).not.toHaveProperty('pgto');
});

it('says while a lower amount is typed for an open entry that the difference is no longer owed', async () => {
  const { tela, texto } = await abrir({ valor: 100, emAberto: 100 });
  const { valor } = tela.componentInstance['formulario'].controls;
  expect(texto()).not.toContain('cobrados');
  valor.setValue(60);
  await vi.waitFor(() => expect(texto()).toContain('R$\u00a040,00 deixam de ser cobrados'));
  // An empty amount is no answer yet, 100 leaves no difference, and 120 would give -20, which is
  // cut to 0.
  for (const outro of [null, 100, 120]) {
    valor.setValue(outro);
    await vi.waitFor(() => expect(texto()).not.toContain('cobrados'));
  }
});

it('lets only those change prices by service and cashback who may', async () => {
  const info = { servicos: ['corte'], agendas: ['ana'], valores: { corte: 50 } };
  const fidelizacao = { pontos: -5 };
  const { tela, fechar } = await abrir({ ...info, fidelizacao }, [], { profissional: true });
  const { controls } = tela.componentInstance['formulario'];
  await vi.waitFor(() => expect(controls.valores.disabled).toBe(true));
  expect(controls.fidelizacao.disabled).toBe(true);
  // Disabled fields still belong to the answer, or saving would lose the amount and the points.
  await tela.componentInstance['salvar']();
  const { data } = fechar.mock.calls[0][0];
  expect(data).toMatchObject({ valores: { corte: 50 }, valor: 50, fidelizacao });
});
