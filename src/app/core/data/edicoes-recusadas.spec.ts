/*
 * Runs the queue of refused edits against a made-up store and dialog service. Each question adds
 * its title to `perguntas`, so the joined string shows who was asked, in which order and how
 * often.
 */
import { TestBed } from '@angular/core/testing';
import { Store } from '@ngxs/store';
import { BehaviorSubject, of } from 'rxjs';
import { ModaisService } from '../dialogs/modais.service';
import type { NavegarPara } from '../navigation/navegacao.actions';
import { NavegacaoState } from '../navigation/navegacao.state';
import { EdicoesRecusadas } from './edicoes-recusadas';

it('asks for one edit after the other, and again when something else was to be saved first', async () => {
  const tela$ = new BehaviorSubject('/aberta');
  const dialogo$ = new BehaviorSubject(true);
  const select = (de: unknown) => (de === NavegacaoState.modal ? dialogo$ : tela$);
  let livre = false;
  // While `livre` is false the navigation ends without changing the screen, as when something open
  // holds it back.
  const dispatch = ({ payload }: NavegarPara) => of(livre && tela$.next(payload.caminho));
  const perguntas: string[] = [];
  // The new length is above 0, so each question is answered with yes.
  const confirmacao = async (_: string, titulo: string) => perguntas.push(titulo) > 0;
  TestBed.configureTestingModule({
    providers: [
      { provide: Store, useValue: { dispatch, select } },
      { provide: ModaisService, useValue: { confirmacao } },
    ],
  });
  const edicoes = TestBed.inject(EdicoesRecusadas);
  for (const titulo of ['A', 'B', 'C']) {
    const edicao = { tela: `/${titulo}`, titulo, valores: {}, alterados: [] };
    void edicoes.devolver(edicao, 'Recusado!');
  }
  const depois = async (tela: string) => {
    tela$.next(tela);
    await new Promise((resolve) => setTimeout(resolve));
    return perguntas.join('');
  };
  expect(await depois('/aberta'), 'a dialog is open').toBe('');
  dialogo$.next(false);
  expect(await depois('/aberta')).toBe('A');
  livre = true;
  // A's screen did not open the first time, so the move to '/lista' brings its second question.
  expect(await depois('/lista')).toBe('AA');
  expect(tela$.value).toBe('/A');
  expect(await depois('/lista')).toBe('AAB');
  expect(tela$.value).toBe('/B');
  livre = false;
  // C is asked on leaving '/B' and again on leaving '/lista'; the third move ends its turn, as
  // there are two tries at most.
  for (const tela of ['/lista', '/outra', '/lista']) await depois(tela);
  expect(perguntas.join(''), 'a screen that never opens').toBe('AABCC');
});
