/*
 * Checks when a notification is announced with sound and dialog, and what is handed on for opening
 * afterwards. montar signs a user in, seeds four notifications on the backend and returns helpers
 * to send actions and read the state. Notifications come in through the push action, the server
 * list or MostrarNotificacao, and the tests look at the dialogs, the sound and the fields
 * mostrando, visualizar and ultimaNotificacaoMostrada. Showing goes on after the list actions have
 * ended, so most tests wait for the state to settle.
 */
import { firstValueFrom, map } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import type { Notificacao } from '../../core/notifications/notificacao.model';
import {
  MostrarNotificacao,
  SetarNotificacoesFirestore,
  SetarNotificacoesLocais,
} from './notificacoes.actions';
import { NotificacoesState } from './notificacoes.state';

const tocar = vi.spyOn(HTMLMediaElement.prototype, 'play');
// The void matters: the chain returns the mock, which is a function, and Vitest would call a
// function returned from beforeEach as cleanup. The resolved value stands for the promise that
// play returns.
beforeEach(() => void tocar.mockReset().mockResolvedValue());

const DIA = 24 * 60 * 60_000;
const amanha = () => new Date(Date.now() + DIA);
const ontem = () => new Date(Date.now() - DIA);

async function montar() {
  const nucleo = montarNucleo({ estados: [NotificacoesState] });
  // Signing in comes first, because the notifications carry the id of this user.
  const { id: usuario } = await nucleo.entrar();
  const notificacao = (id: string, campos: object = {}) =>
    ({
      id,
      usuario,
      tipo: 'NOVO_AGENDAMENTO',
      titulo: `Título ${id}`,
      conteudo: id,
      data: new Date('2026-05-04T15:00:00Z'),
      estabelecimento: 'E',
      ...campos,
    }) as unknown as Notificacao;
  const [a, b, c] = ['a', 'b', 'c'].map((id) => notificacao(id));
  const presenca = notificacao('p', { tipo: 'Confirmação de Presença Agendamento' });
  // Notifications must exist on the backend to be shown; the last test relies on this with one
  // that was not seeded.
  await semear(
    nucleo.ambiente,
    Object.fromEntries(
      [a, b, c, presenca].map((uma) => [`/notificacoes/metodos/aplicativo/${uma.id}`, uma]),
    ),
  );
  const { store, modais } = nucleo;
  const estado = () => store.selectSnapshot((todos) => todos.NotificacoesState);
  return {
    ambiente: nucleo.ambiente,
    a,
    b,
    c,
    presenca,
    estado,
    modais,
    notificacao,
    store,
    executar: (acao: object) => firstValueFrom(store.dispatch(acao)),
    /** Once a dialog was shown and answered. */
    depois: () =>
      vi.waitFor(() => {
        // Both conditions are needed: mostrando is also false before the dialog opens, so alone it
        // would pass too early.
        expect(modais.alertas).not.toEqual([]);
        expect(estado().mostrando).toBe(false);
      }),
  };
}

it('announces the newest one once, whichever way it came, until it has been seen', async () => {
  const { a, b, estado, executar, depois, modais, store } = await montar();
  // The answer is queued before the action, ready for when the dialog opens.
  modais.respostas.push(false);
  await executar(new SetarNotificacoesLocais([a]));
  await depois();
  // The first one is known from the push already, so the server list brings no second dialog or
  // sound, and the two sources together count 2 new, not 3.
  await executar(new SetarNotificacoesFirestore([a, b]));
  expect(modais.alertas).toEqual(['a']);
  expect(tocar).toHaveBeenCalledOnce();
  expect(store.selectSnapshot(NotificacoesState.novas)).toBe(2);
  expect(estado().visualizar).toBeUndefined();

  const vista = { ...a, dataVisualizacao: ontem() } as unknown as Notificacao;
  await executar(new SetarNotificacoesFirestore([vista, b]));
  // Once the server reports it as seen, the note of the last one shown is cleared and the count
  // drops to 1.
  expect(estado().ultimaNotificacaoMostrada).toBeNull();
  expect(store.selectSnapshot(NotificacoesState.novas)).toBe(1);
});

it('opens what the person wants to see; a question for the client is asked where he is', async () => {
  const { a, presenca, estado, executar, depois, modais } = await montar();
  modais.respostas.push(true);
  await executar(new SetarNotificacoesFirestore([a]));
  await depois();
  expect(estado().visualizar).toMatchObject({ id: 'a', navegacao: true });

  await executar(new SetarNotificacoesFirestore([presenca, a]));
  // The presence question goes straight to visualizar with navegacao false; the list of dialogs
  // still holds just the earlier one.
  await vi.waitFor(() => expect(estado().visualizar).toMatchObject({ id: 'p', navegacao: false }));
  expect(modais.alertas).toEqual(['a']);
});

it('asks a question once that comes by push and from the server at the same time', async () => {
  const { presenca, estado, executar, store } = await montar();
  const abertas: unknown[] = [];
  // Subscribed before the actions, so the first entry is the undefined present at the start and a
  // double opening would show up as a further one.
  store.select(NotificacoesState.visualizar).subscribe((aberta) => abertas.push(aberta?.id));
  await Promise.all([
    executar(new SetarNotificacoesLocais([presenca])),
    executar(new SetarNotificacoesFirestore([presenca])),
  ]);
  await vi.waitFor(() => expect(estado().visualizar).toBeTruthy());
  // Leaves time for a second opening, which would otherwise come after the test has ended.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(abertas).toEqual([undefined, 'p']);
  expect(tocar).toHaveBeenCalledOnce();
});

it('keeps old news quiet', async () => {
  const { estado, executar, depois, notificacao } = await montar();
  await executar(new SetarNotificacoesFirestore([notificacao('a', { dataValidade: ontem() })]));
  expect(tocar).not.toHaveBeenCalled();
  expect(estado().servidor).toHaveLength(1);
  // The same id with a validity that ends tomorrow is announced, so the silent pass before must
  // not have marked it as shown.
  await executar(new SetarNotificacoesFirestore([notificacao('a', { dataValidade: amanha() })]));
  expect(tocar).toHaveBeenCalledOnce();
  await depois();
});

it('closes by itself what was withdrawn while it was on the screen', async () => {
  const { a, b, ambiente, estado, executar, modais } = await montar();
  // This dialog gets no answer from the person: it closes with null once vencida$ emits, so the
  // test would time out if the withdrawal were not noticed.
  modais.confirmacao = (_mensagem, _titulo, _botoes, { vencida$ } = {}) =>
    firstValueFrom(vencida$!.pipe(map(() => null)));
  await executar(new SetarNotificacoesFirestore([a, b]));
  await vi.waitFor(() => expect(estado().mostrando).toBe(true));
  // Seeding null removes the document while its dialog is open.
  await semear(ambiente, { [`/notificacoes/metodos/aplicativo/${a.id}`]: null });
  await vi.waitFor(() => expect(estado().mostrando).toBe(false));
  expect(estado().visualizar).toBeUndefined();
});

it('shows one at a time, and none that is gone', async () => {
  const { a, b, estado, executar, modais, notificacao } = await montar();
  let responder!: (resposta: boolean) => void;
  // Holds the dialog open until the test calls responder, which gives room to send a second
  // notification meanwhile.
  modais.confirmacao = () => new Promise((resolve) => (responder = resolve));
  // Not awaited here, since the action ends only after the answer.
  const primeira = executar(new MostrarNotificacao({ notificacao: a, modalVisualizar: true }));
  await vi.waitFor(() => expect(estado().mostrando).toBe(true));
  // While the first is on the screen, the second neither replaces it nor reaches visualizar, even
  // though it asks for no dialog.
  await executar(new MostrarNotificacao({ notificacao: b, modalVisualizar: false }));
  expect(estado()).toMatchObject({ mostrando: true, ultimaNotificacaoMostrada: 'a' });
  expect(estado().visualizar).toBeUndefined();
  responder(true);
  await primeira;
  expect(estado()).toMatchObject({ mostrando: false, visualizar: { id: 'a' } });

  // Was not seeded on the backend, so it counts as gone and visualizar keeps the earlier one.
  const excluida = notificacao('excluida');
  await executar(new MostrarNotificacao({ notificacao: excluida, modalVisualizar: false }));
  expect(estado().visualizar.id).toBe('a');
});
