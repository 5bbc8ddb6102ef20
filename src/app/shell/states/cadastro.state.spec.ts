/*
 * Drives `CadastroState` through dispatched actions and reads back its slice, the device's
 * storage, the recorded dialogs and the test backend. Each test builds its own app with `montar`,
 * if need be over values that the device already kept; the push service and the reload are
 * replaced. The cases follow a profile through its life: the start, the sign-in by code, the end
 * of the sign-up, the several ways of signing out and the retries of a kept sign-in.
 */
import { filter, firstValueFrom, NEVER, of } from 'rxjs';
import { criarIdentidade, semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { LocalStorage } from '../../core/device/local-storage';
import { AdicionarArquivo } from '../../core/files/upload-arquivo.actions';
import { Deslogar as DeslogarIdentidade, LoginComToken } from '../../core/identity/auth.actions';
import { AuthState } from '../../core/identity/auth.state';
import type { Cadastro } from '../../core/identity/cadastro.model';
import { HabilitarNotificacoes } from '../../core/push/messaging.actions';
import { PUSH } from '../../core/push/push.service';
import {
  ConcluirCadastro,
  Deslogar,
  ExcluirCadastro,
  LoginTelefone,
  RealizarRetentativaLogin,
  SalvarTelefone,
  SetarUsuario,
} from './cadastro.actions';
import { CadastroState } from './cadastro.state';

const telefone = '+5511988887777';
const ANA = { id: 'ana', nome: 'Ana' } as Cadastro;
/**
 * The answer of a code prompt that was confirmed.
 */
const digitar = (codigo: string) => ({ role: 'confirmar', data: { values: { codigo } } });

/** The device keeps what was there before the app starts. */
async function montar(guardado: Record<string, unknown> = {}) {
  // Reaches the same storage as the app, so what is set here is what `ngxsOnInit` finds. It has to
  // be written before the state is created.
  const local = new LocalStorage();
  await local.clear();
  for (const [chave, valor] of Object.entries(guardado)) await local.set(chave, valor);
  const push = {
    preparar: async () => true,
    token$: of('token-deste-aparelho'),
    mensagens$: NEVER,
    encerrar: async () => undefined,
  };
  const nucleo = montarNucleo({
    estados: [CadastroState],
    providers: [{ provide: PUSH, useValue: push }],
  });
  const { store } = nucleo;
  // The state decides by `AuthState` whether somebody has signed out, so no test begins before
  // that one has settled.
  await firstValueFrom(store.select(AuthState.carregando).pipe(filter((sim) => !sim)));
  return {
    ...nucleo,
    local,
    executar: (acao: object) => firstValueFrom(store.dispatch(acao)),
    estado: () => store.selectSnapshot((estado) => estado.CadastroState),
    identidade: () => store.selectSnapshot(AuthState.usuario),
  };
}

/** The app starts anew after signing out. */
const recarregar = vi.spyOn(
  CadastroState.prototype as unknown as { recarregar(): Promise<void> },
  'recarregar',
);
// Drops the calls counted by the test before, and lets no test really reload the page.
beforeEach(() => recarregar.mockReset().mockResolvedValue());

describe('at start', () => {
  it('is signed out at once when the device keeps no profile', async () => {
    const { estado } = await montar();
    await vi.waitFor(() => expect(estado()).toMatchObject({ carregando: false, usuario: null }));
  });

  it('shows a kept profile, and waits for the server to confirm it', async () => {
    const { estado, executar, local } = await montar({ usuario: ANA });
    // `carregando` stays true here, because a profile from the device alone is not confirmed.
    await vi.waitFor(() => expect(estado()).toMatchObject({ carregando: true, usuario: ANA }));
    await executar(new SetarUsuario({ usuario: null, token: null }));
    expect(estado()).toMatchObject({ carregando: false, usuario: null });
    expect(await local.get('usuario')).toBeNull();
  });
});

describe('signing in by a code of the platform', () => {
  it('asks again after a wrong code', async () => {
    const { executar, identidade, modais } = await montar();
    // The first answer is refused, so the loop in `loginTelefone` asks again and takes the second.
    modais.respostasAlerta.push(digitar('000000'), digitar('123456'));
    await executar(new LoginTelefone({ telefone }));
    expect(modais.alertas).toContain(
      'Código informado incorreto, informe o último código que você recebeu!',
    );
    expect(identidade()).toMatchObject({ tipo: 'telefone', telefone });
  });

  it('ends quietly when the question is cancelled, and asks nothing when no code was sent', async () => {
    const { executar, identidade, modais } = await montar();
    modais.respostasAlerta.push({ role: 'cancelar' });
    await executar(new LoginTelefone({ telefone }));
    expect(modais.erros).toEqual([]);

    // Emptied so that the check below sees only what the second attempt asked.
    modais.alertas.length = 0;
    // The sending itself fails here, and the loop that asks for the code is never entered.
    await executar(new LoginTelefone({ telefone: '123' }));
    expect(modais.erros).toEqual(['Informe um número de telefone válido!']);
    expect(modais.alertas).toEqual([]);
    expect(identidade()).toBeNull();
  });
});

it('makes one profile, however often the last step is sent', async () => {
  const { ambiente, banco, estado, executar, identidade, modais } = await montar();
  const dados = { nome: 'Ana Lima', diaMesAniversario: '05/03', anoNascimento: null };
  // Nobody is signed in and no phone was collected, so this ends before anything is saved.
  await executar(new ConcluirCadastro(dados));
  expect(modais.erros).toEqual(['Confirme o seu telefone antes de concluir o cadastro!']);

  const { uid, customToken } = await criarIdentidade(ambiente, telefone);
  await executar(new LoginComToken(customToken));
  await executar(new SalvarTelefone(identidade()!));
  // The blank name fails only after the new profile's id was drawn; the next attempt goes on with
  // that id.
  await executar(new ConcluirCadastro({ ...dados, nome: ' ' }));
  expect(modais.erros.at(-1)).toBe('Informe o seu nome!');
  expect(estado().usuario).toBeNull();

  await executar(new ConcluirCadastro(dados));
  const { id } = estado().usuario;
  expect(estado().usuario).toMatchObject({ ...dados, telefone, idContaTelefone: uid });
  // Sent again after it succeeded: the same id shows that the profile was written over, not
  // doubled.
  await executar(new ConcluirCadastro(dados));
  expect(estado().usuario.id).toBe(id);
  expect(await banco.obterDocServer(`/contas/${uid}`)).toMatchObject({ usuario: id });
});

it('concludes a sign-up whose last step was loaded anew', async () => {
  const { ambiente, estado, executar, modais } = await montar();
  const { customToken } = await criarIdentidade(ambiente, telefone);
  // `SalvarTelefone` is left out on purpose, as after a reload: the state has collected nothing,
  // and the phone comes from the signed-in identity.
  await executar(new LoginComToken(customToken));
  await executar(
    new ConcluirCadastro({ nome: 'Ana', diaMesAniversario: '05/03', anoNascimento: null }),
  );
  expect(modais.erros).toEqual([]);
  expect(estado().usuario).toMatchObject({ nome: 'Ana', telefone });
});

describe('signing out', () => {
  it('asks about files that are still on their way, then forgets the person and this device', async () => {
    const { ambiente, banco, entrar, estado, executar, identidade, local, modais } = await montar();
    const usuario = (await entrar()) as unknown as Cadastro;
    await executar(new SetarUsuario({ usuario, token: 'x' }));
    await executar(new HabilitarNotificacoes());
    // Two registrations of one person that differ in their token: only the one with this device's
    // token may be removed.
    const registro = (token: string) => ({ usuario: usuario.id, estabelecimento: null, token });
    await semear(ambiente, {
      '/notificacoes/info/tokens/este': { id: 'este', ...registro('token-deste-aparelho') },
      '/notificacoes/info/tokens/outro': { id: 'outro', ...registro('de-outro-aparelho') },
    });
    const arquivo = {
      id: 'f',
      doc: '/usuarios/ana',
      caminho: '/usuarios/ana/f',
      base64: 'data:,x',
    };
    // A file in the queue is what makes `Deslogar` ask.
    await executar(new AdicionarArquivo({ tipo: 'imagem', arquivo }));

    // The refusal has to leave both the identity and the profile as they were.
    modais.respostas.push(false);
    await executar(new Deslogar());
    expect(identidade()).not.toBeNull();
    expect(estado().usuario.id).toBe(usuario.id);

    const excluir = vi.spyOn(banco, 'removerValor');
    modais.respostas.push(true);
    await executar(new Deslogar());
    expect(excluir.mock.calls.map(([caminho]) => caminho)).toEqual([
      '/notificacoes/info/tokens/este',
    ]);
    expect(identidade()).toBeNull();
    expect(await local.get('usuario')).toBeNull();
    // The reload comes from a timer that starts after the action's last step, so it has to be
    // waited for.
    await vi.waitFor(() => expect(recarregar).toHaveBeenCalledOnce());
  });

  it('in another tab starts this one again, without what it showed or the device kept', async () => {
    const { banco, entrar, executar } = await montar();
    const esquecer = vi.spyOn(banco, 'encerrar');
    const usuario = (await entrar()) as unknown as Cadastro;
    await executar(new SetarUsuario({ usuario, token: 'x' }));
    // A profile that is only missing for a moment is no sign-out.
    await executar(new SetarUsuario({ usuario: null, token: 'x' }));
    await executar(new SetarUsuario({ usuario, token: 'x' }));
    expect(recarregar).not.toHaveBeenCalled();

    // The identity's own action, not the one of this state: `saindo` stays false, as in a tab that
    // did not start the sign-out.
    await executar(new DeslogarIdentidade());
    await executar(new SetarUsuario({ usuario: null, token: null }));
    expect(esquecer).toHaveBeenCalledBefore(recarregar);
    expect(recarregar).toHaveBeenCalledOnce();
  });

  it('is also what happened when the server ended it while the app was closed', async () => {
    // The person is known only from the device here; the server's first answer is that nobody is
    // signed in.
    const { banco, executar, local } = await montar({
      usuario: ANA,
      fidelizacao: { cliente: 'ana', registros: [] },
      arquivos: [{ tipo: 'imagem' }],
    });
    const esquecer = vi.spyOn(banco, 'encerrar');
    await executar(new SetarUsuario({ usuario: null, token: null }));
    expect(esquecer).toHaveBeenCalledBefore(recarregar);
    expect(recarregar).toHaveBeenCalledOnce();
    expect(await local.get('fidelizacao')).toBeNull();
    // The queue of files is among the keys that survive this kind of sign-out, since nobody was
    // asked about it.
    expect(await local.get('arquivos')).toHaveLength(1);
    // The first round left no profile in the state or on the device, so a second null is no
    // sign-out and reloads nothing.
    await executar(new SetarUsuario({ usuario: null, token: null }));
    expect(recarregar).toHaveBeenCalledOnce();
  });

  it('does not follow a deletion that failed', async () => {
    const { ambiente, entrar, executar, identidade } = await montar();
    await entrar();
    // Without its way to the profile the server has nothing to delete.
    await semear(ambiente, { [`/contas/${identidade()!.id}`]: null });
    // The failure reaches whoever dispatched the action, and stops it before the sign-out begins.
    await expect(executar(new ExcluirCadastro())).rejects.toMatchObject({
      message: expect.any(String),
    });
    expect(identidade()).not.toBeNull();
    expect(recarregar).not.toHaveBeenCalled();
  });
});

it('gives up a kept sign-in after four attempts', async () => {
  const { executar, local } = await montar({ 'fire-token': 'vencido' });
  // The pause between two attempts.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  // Only the interval functions are faked, because the `timer` of rxjs runs on them; the other
  // timers stay real.
  try {
    // The count kept after each attempt: 1, 2 and 3, then null, as the fourth removes it together
    // with the token.
    for (const guardadas of [1, 2, 3, null]) {
      const tentativa = executar(new RealizarRetentativaLogin());
      await vi.waitFor(async () => {
        await vi.advanceTimersByTimeAsync(5_000);
        // A settled attempt stands first and wins the race. A pending one loses to the string, and
        // the wait comes round again with five more seconds.
        expect(await Promise.race([tentativa, 'esperando'])).not.toBe('esperando');
      });
      expect(await local.get('fire-tentativas')).toBe(guardadas);
    }
  } finally {
    vi.useRealTimers();
  }
  expect(await local.get('fire-token')).toBeNull();
  expect(recarregar).toHaveBeenCalledTimes(4);
  // Without a token the action returns at once, so the number of reloads stays at four.
  await executar(new RealizarRetentativaLogin());
  expect(recarregar).toHaveBeenCalledTimes(4);
});
