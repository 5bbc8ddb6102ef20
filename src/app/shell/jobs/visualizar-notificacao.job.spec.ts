/*
 * Runs the notification job against a seeded test backend, with navigation replaced by a recorder.
 * `montar` seeds the records, sets the establishment of the app, intercepts NavegarPara and starts
 * the job; the tests then open notifications and look at two results, the recorded navigations and
 * the records that carry dataVisualizacao on the server. The job goes on working after the
 * dispatch that triggered it has returned, so most results are awaited with vi.waitFor.
 */
import { Injector, runInInjectionContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ChildrenOutletContexts, PRIMARY_OUTLET, type RouterOutletContract } from '@angular/router';
import { firstValueFrom, throwError } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import type { Notificacao } from '../../core/notifications/notificacao.model';
import { AlteracoesPendentesGuard } from '../../forms/alteracoes-pendentes.guard';
import { EstabelecimentosState } from '../states/estabelecimentos.state';
import { MostrarNotificacao } from '../states/notificacoes.actions';
import { NotificacoesState } from '../states/notificacoes.state';
import { visualizarNotificacao } from './visualizar-notificacao.job';

const PRESENCA = 'Confirmação de Presença Agendamento';

/** Runs the job, without its pause at start, in an app of the given establishment. */
async function montar(doApp: string | null, ...tipos: string[]) {
  const nucleo = montarNucleo({
    estados: [EstabelecimentosState, NavegacaoState, NotificacoesState],
  });
  const { ambiente, banco, store } = nucleo;
  const { id: usuario } = await nucleo.entrar();
  // Ids follow the order of the given kinds: n0, n1 and so on. All come from 'filial' and are
  // about record 'x', which is where the expected paths get their parts.
  const notificacoes = tipos.map((tipo, i) => {
    const id = `n${i}`;
    const fixos = { titulo: 'T', conteudo: 'C', data: new Date(), info: { id: 'x' } };
    return { id, usuario, tipo, estabelecimento: 'filial', ...fixos } as unknown as Notificacao;
  });
  // 'matriz' has 'filial' as its one branch, so an app of 'matriz' may switch to it. 'outro' is
  // not listed, so its app knows no establishment but itself.
  const opcoes = [{ valor: 'matriz', extras: { filiais: [{ valor: 'filial' }] } }];
  const caminho = (id: string) => `/notificacoes/metodos/aplicativo/${id}`;
  await semear(ambiente, {
    '/opcoes/estabelecimentos': { opcoes: JSON.stringify(opcoes) },
    ...Object.fromEntries(notificacoes.map((uma) => [caminho(uma.id), uma])),
  });
  await vi.waitFor(() => expect(store.selectSnapshot(EstabelecimentosState.carregou)).toBe(true));
  const estado = store.snapshot();
  // A reset replaces the whole state tree, so the other slices are spread back in and just these
  // two fields change.
  store.reset({
    ...estado,
    EstabelecimentosState: {
      ...estado.EstabelecimentosState,
      estabelecimentoAplicativo: doApp,
      estabelecimento: doApp,
    },
  });

  // Bound before the spy is set, so the mock and `abrir` can reach the real dispatch; calling
  // store.dispatch inside the mock would call the mock again without end.
  const enviar = store.dispatch.bind(store);
  const navegacoes: unknown[] = [];
  // Stands in for a navigation: it appends the screen to the history and leaves the router out of
  // it.
  const irPara = (tela: string) => {
    const agora = store.snapshot();
    const historico = [...agora.NavegacaoState.historico, tela];
    store.reset({ ...agora, NavegacaoState: { ...agora.NavegacaoState, historico } });
  };
  /** The page's own question may keep the person there. */
  const guarda = { recusa: false };
  // Just NavegarPara is caught. It is recorded along with the establishment of that moment, which
  // shows whether the switch came before the navigation. A refusal is recorded too, but the
  // history stays as it was, and that is how the job notices it. The empty dispatch gives the job
  // an observable to await without running an action.
  vi.spyOn(store, 'dispatch').mockImplementation((acao) => {
    if (!(acao instanceof NavegarPara)) return enviar(acao);
    const atual = store.selectSnapshot(EstabelecimentosState.estabelecimento);
    navegacoes.push({ ...acao.payload, atual });
    if (!guarda.recusa) irPara(acao.payload.caminho);
    return enviar([]);
  });
  // RxJS timers run on setInterval, so faking that pair is enough to skip the job's pause at
  // start; 5,000 ms is its longest wait. setTimeout stays real for whatever else depends on it.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const job = runInInjectionContext(TestBed.inject(Injector), visualizarNotificacao).subscribe();
  await vi.advanceTimersByTimeAsync(5_000);
  vi.useRealTimers();
  onTestFinished(() => job.unsubscribe());

  return {
    ...nucleo,
    guarda,
    irPara,
    navegacoes,
    notificacoes,
    // Resolves when the action has been handled, not when the job is done with the notification.
    abrir: (notificacao: Notificacao, navegacao?: boolean) =>
      firstValueFrom(
        enviar(new MostrarNotificacao({ notificacao, modalVisualizar: false, navegacao })),
      ),
    // Promise.all keeps the order of `notificacoes`, so the ids can be compared as a list.
    vistas: async () => {
      const lidas = await Promise.all(
        notificacoes.map(({ id }) => banco.obterDocServer<Notificacao>(caminho(id))),
      );
      return lidas.filter((lida) => lida?.dataVisualizacao).map((lida) => lida!.id);
    },
  };
}

// 'matriz' switches to its branch before it navigates. Without an establishment of its own the app
// switches as well, and passes nivel 2. 'outro' does not have 'filial' among its branches, so it
// navigates but keeps its establishment.
it.each([
  ['matriz', { caminho: '/e/filial/a/meus-horarios/x', atual: 'filial' }],
  [null, { caminho: '/e/filial/a/meus-horarios/x', atual: 'filial', nivel: 2 }],
  ['outro', { caminho: '/e/filial/a/meus-horarios/x', atual: 'outro' }],
])('in the app of %s it leads there and marks it as seen', async (doApp, navegacao) => {
  const { abrir, navegacoes, notificacoes, vistas } = await montar(
    doApp,
    'Situação do Agendamento',
  );
  await abrir(notificacoes[0]);
  await vi.waitFor(async () => expect(await vistas()).toEqual(['n0']));
  expect(navegacoes).toEqual([navegacao]);
});

// The job detects changes in two ways, and each case triggers one: the ng-dirty class on a form in
// the outlet, or a page component whose `mudanca` returns true while it has no `submit`.
it.each([
  ['typed', () => document.querySelector('form-tela')!.classList.add('ng-dirty')],
  [
    'brought back',
    () => {
      const outlet = { isActivated: true, component: { mudanca: () => true } };
      const contexto = TestBed.inject(ChildrenOutletContexts).getOrCreateContext(PRIMARY_OUTLET);
      contexto.outlet = outlet as unknown as RouterOutletContract;
    },
  ],
])(
  'leaves the establishment to a page with changes that are still to be saved: %s',
  async (_, mudar) => {
    const { abrir, navegacoes, notificacoes } = await montar('matriz', 'Situação do Agendamento');
    document.body.insertAdjacentHTML(
      'beforeend',
      '<ion-router-outlet><form-tela></form-tela></ion-router-outlet>',
    );
    // The markup hangs on the body, outside any fixture, so it would stay and make the page look
    // changed in later tests.
    onTestFinished(() => document.querySelector('body > ion-router-outlet')!.remove());
    mudar();
    await abrir(notificacoes[0]);
    // Still 'matriz' although the notification is from 'filial': the navigation was asked for
    // without a switch before it.
    await vi.waitFor(() => expect(navegacoes).toMatchObject([{ atual: 'matriz' }]));
  },
);

it('is seen only once its screen was reached: at once, or after changes were saved on the way', async () => {
  const { abrir, guarda, irPara, navegacoes, notificacoes, vistas } = await montar(
    'matriz',
    'Situação do Agendamento',
  );
  const alteracoes = TestBed.inject(AlteracoesPendentesGuard);
  // The job reads this getter after a refused navigation. False means that the person simply
  // stayed, so the job gives up on the notification and leaves it unseen.
  const salvando = vi.spyOn(alteracoes, 'salvando', 'get').mockReturnValue(false);
  guarda.recusa = true;
  await abrir(notificacoes[0]);
  // Only then is the first one done with.
  await vi.waitFor(() => expect(salvando).toHaveBeenCalled());
  expect(navegacoes).toHaveLength(1);
  // Now the refusal counts as saving first: the job keeps the notification pending and waits for
  // the screen to change.
  salvando.mockReturnValue(true);
  await abrir(notificacoes[0]);
  await vi.waitFor(() => expect(navegacoes).toHaveLength(2));
  expect(await vistas()).toEqual([]);
  guarda.recusa = false;
  // Any other screen will do as the sign that the page has closed. The job then opens the same
  // notification again, which makes the third navigation, and this one is let through.
  irPara('/clientes');
  await vi.waitFor(async () => expect(await vistas()).toEqual(['n0']));
  expect(navegacoes).toHaveLength(3);
});

it('marks each of several that are opened in a row, and goes nowhere', async () => {
  const kinds = Array<string>(5).fill('NOVO_AGENDAMENTO');
  const { abrir, navegacoes, notificacoes, vistas } = await montar(null, ...kinds);
  // The loop does not wait for the job, so notifications arrive while earlier ones are still being
  // handled; concatMap queues them. With navegacao false the job skips the navigation and goes
  // straight to marking.
  for (const notificacao of notificacoes) await abrir(notificacao, false);
  await vi.waitFor(async () => expect(await vistas()).toEqual(['n0', 'n1', 'n2', 'n3', 'n4']));
  expect(navegacoes).toEqual([]);
});

it('leaves a question unseen whose answer did not arrive, and goes on with the next', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const { abrir, ambiente, banco, modais, notificacoes, vistas } = await montar(
    null,
    PRESENCA,
    'NOVO_PEDIDO',
  );
  const { usuario } = notificacoes[0];
  // The booking that the question is about; its id matches info.id of the seeded notifications.
  await semear(ambiente, {
    '/estabelecimentos/filial/agendamentos/x': { id: 'x', usuario, situacao: 'Confirmado' },
  });
  // The failure reaches the job before it marks n0, so n0 stays unseen. The job catches it inside
  // concatMap, which keeps the stream alive for n1.
  vi.spyOn(banco, 'executarFuncao').mockReturnValue(throwError(() => new Error('Sem conexão')));
  modais.respostas.push(true);
  for (const notificacao of notificacoes) await abrir(notificacao, false);
  await vi.waitFor(async () => expect(await vistas()).toEqual(['n1']));
  expect(modais.erros).toHaveLength(1);
});
