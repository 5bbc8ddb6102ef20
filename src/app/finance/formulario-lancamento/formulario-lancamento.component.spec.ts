/*
 * Opens the form on one stored sale under three sets of rights and looks at which fields can be
 * edited. Each run signs in a professional, stores the establishment, that person's rights and the
 * sale, then creates the component. The amount and the description stand for two kinds of right:
 * to say how something is paid, and to change the entry itself.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { FormularioLancamentoComponent } from './formulario-lancamento.component';

const E = '/estabelecimentos/e';
/**
 * Takes the right to look out under a short name; each row adds at most one of the others to it.
 */
const { financeiroEntradasSaidasListagem: ver, ...outras } = PermissoesProfissional;

it.each([
  ['only look', [ver], { valor: false, descricao: false }],
  [
    'say how it is paid',
    [ver, outras.agendaPodeAtualizarSituacaoPagamento],
    { valor: true, descricao: false },
  ],
  [
    'keep the cash book',
    [ver, outras.financeiroEntradasSaidasLancamento],
    { valor: true, descricao: true },
  ],
])('who may %s changes nothing else of received money', async (_, permissoes, aberto) => {
  const params = { lancamento: 'venda' };
  const snapshot = { params, paramMap: convertToParamMap(params), data: {} };
  const nucleo = montarNucleo({
    casca: { estabelecimento: 'e' },
    providers: [{ provide: ActivatedRoute, useValue: { snapshot } }],
  });
  const { id } = await nucleo.entrar({ estabelecimentos: { e: { profissional: true } } });
  // The sale was entered by "boss", so the person signed in has no claim to it as its author.
  await semear(nucleo.ambiente, {
    [E]: { id: 'e', nome: 'Loja' },
    [`${E}/profissionais/${id}`]: { usuario: id, permissoes },
    [`${E}/lancamentos/venda`]: {
      id: 'venda',
      tipo: 'Entrada',
      descricao: 'Pomada',
      valor: 77,
      situacaoPagamento: 'Dinheiro',
      usuario: 'boss',
      dataLancamento: new Date('2026-01-05T12:00:00Z'),
    },
  });
  const tela = TestBed.createComponent(FormularioLancamentoComponent);
  const { valor, descricao } = tela.componentInstance.formulario.controls;
  // Waits for the rights as well as the amount: while direitos is null the form treats everything
  // as allowed, and the check would see open fields.
  await vi.waitFor(() => {
    expect(valor.value).toBe(77);
    expect(tela.componentInstance['direitos']()).not.toBeNull();
  });
  // Gives the effect that opens and closes the fields time to run with the rights that have just
  // come.
  await tela.whenStable();
  expect({ valor: valor.enabled, descricao: descricao.enabled }).toEqual(aberto);
});
