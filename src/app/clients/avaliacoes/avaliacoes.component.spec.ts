/*
 * Covers an establishment without professionals, where requiring one would make it impossible for
 * an administrator to complete the form.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { AvaliacoesComponent } from './avaliacoes.component';

it('lets an administrator assess where nobody is a professional', async () => {
  const params = { cliente: 'ana' };
  const snapshot = { params, paramMap: convertToParamMap(params) };
  const { ambiente, entrar } = montarNucleo({
    casca: { estabelecimento: 'e' },
    providers: [{ provide: ActivatedRoute, useValue: { snapshot } }],
  });
  // Only the establishment and a client are stored, so the list of professionals comes back empty.
  await semear(ambiente, {
    '/estabelecimentos/e': { id: 'e', nome: 'Clínica' },
    '/estabelecimentos/e/clientes/ana': { usuario: 'ana', nome: 'Ana' },
  });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const tela = TestBed.createComponent(AvaliacoesComponent);
  tela.componentInstance.formulario.patchValue({ diagnostico: 'Bom' });
  // The lists and rights arrive asynchronously, hence the wait. A disabled form is never valid in
  // Angular, so this also proves that the administrator may edit.
  await vi.waitFor(() => expect(tela.componentInstance.formulario.valid).toBe(true));
});
