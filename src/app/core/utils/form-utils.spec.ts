/*
 * Runs the view model against a real store and router, with a route guard that the test itself
 * answers. Each test starts on the edit screen, because `combineLatestObj` reads the current path
 * from the store when it is called. The first test leaves that screen twice, refused and then
 * allowed, and watches what the subscriber gets; the second checks what is reported when a source
 * fails.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideStore, Store } from '@ngxs/store';
import { defer, firstValueFrom, NEVER, startWith, throwError } from 'rxjs';
import { NavegarPara } from '../navigation/navegacao.actions';
import { NavegacaoState } from '../navigation/navegacao.state';
import { FN_REPORTAR_ERROS } from '../tokens';
import { FormUtils } from './form-utils';

@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class TelaComponent {}

const esperar = (ms: number) => new Promise((pronto) => setTimeout(pronto, ms));

describe('FormUtils.combineLatestObj', () => {
  const reportar = vi.fn();
  // Resolves the guard's promise; set by `canDeactivate` once the router asks whether the screen
  // may be left.
  let pergunta: ((sair: boolean) => void) | null;
  let store: Store;
  let formUtils: FormUtils;

  const responder = async (sair: boolean) => {
    // The guard runs some time after the dispatch, so this polls until a question is there and
    // then answers it.
    (await vi.waitUntil(() => pergunta))(sair);
    // Without this, the next call would answer the old promise instead of waiting for the new
    // question.
    pergunta = null;
  };
  const navegar = (caminho: string, nivel?: number) =>
    firstValueFrom(store.dispatch(new NavegarPara({ caminho, nivel })));

  beforeEach(async () => {
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular(),
        provideStore([NavegacaoState]),
        provideRouter([
          {
            path: 'edicao/:id',
            component: TelaComponent,
            canDeactivate: [() => new Promise<boolean>((resposta) => (pergunta = resposta))],
          },
          { path: '**', component: TelaComponent },
        ]),
        { provide: FN_REPORTAR_ERROS, useValue: reportar },
      ],
    });
    store = TestBed.inject(Store);
    formUtils = TestBed.inject(FormUtils);
    // The screen is recognised by comparing its path with the decoded router URL, so the plus sign
    // has to come through unchanged.
    await navegar('/edicao/+5511');
  });

  it('lives on while a question holds its screen, and when leaving was refused', async () => {
    let abertas = 0;
    // `defer` runs this for each subscription, so a source that was dropped and opened again would
    // raise the count to 2.
    const fonte = defer(() => {
      abertas++;
      return NEVER.pipe(startWith('registro'));
    });
    const recebidos: unknown[] = [];
    const inscricao = formUtils
      .combineLatestObj({ fonte })
      .subscribe((valores) => recebidos.push(valores));

    // In the place of the edit screen, whose path the history lacks until the question is answered.
    const historico = () => store.selectSnapshot(NavegacaoState.historico);
    const saida = navegar('/outra', -1);
    // Well past the default pause of 200 ms, so an emptied record would have been delivered by
    // now.
    await esperar(800);
    expect(historico()).not.toContain('/edicao/+5511');
    await responder(false);
    await saida;
    await esperar(800);
    expect(historico()).toContain('/edicao/+5511');
    // One delivery through the whole refused attempt: the router kept showing the screen although
    // the history lacked it for a while.
    expect(recebidos).toEqual([{ fonte: 'registro' }]);
    expect(abertas).toBe(1);

    const segundaSaida = navegar('/outra', -1);
    await responder(true);
    await segundaSaida;
    // Now neither the router nor the history has the screen, so its streams are let go and the
    // record ends up empty.
    await vi.waitFor(() => expect(recebidos).toEqual([{ fonte: 'registro' }, {}]));
    inscricao.unsubscribe();
  });

  it('reports a failing source with its screen', () => {
    const console_ = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const erro = new Error('sem acesso');
    // `throwError` fails during `subscribe`, so the report is already made when the subscription
    // is closed at once.
    formUtils
      .combineLatestObj({ ruim: throwError(() => erro) })
      .subscribe()
      .unsubscribe();
    expect(reportar).toHaveBeenCalledWith(erro, {
      combineLatestObj: ['ruim'],
      key: 'ruim',
      url: '/edicao/+5511',
    });
    console_.mockRestore();
  });
});
