/*
 * Checks that saving the account page does not undo what was changed elsewhere meanwhile. `abrir`
 * seeds an establishment with two questions, a profile and the matching client record, then opens
 * the component and returns helpers that play the staff, another device or the person at the
 * screen. The cases differ in whether the profile already has answers and whether the form has
 * been touched before the other change arrives.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../../../testing/backend';
import { montarNucleo } from '../../../../testing/nucleo';
import type { Cadastro } from '../../../core/identity/cadastro.model';
import { SetarUsuario } from '../../states/cadastro.actions';
import { CadastroState } from '../../states/cadastro.state';
import { EstabelecimentosState } from '../../states/estabelecimentos.state';
import { ConfiguracoesCadastroComponent } from './configuracoes-cadastro.component';

const resposta = (id: string, valor: string) => ({ id, titulo: id, mostrar: false, valor });

/**
 * `informativos` are the answers in the person's profile. With null the `cpf` on the screen can
 * only come from the client record, where it is "1".
 */
async function abrir(informativos: object[] | null) {
  const nucleo = montarNucleo({
    casca: { estabelecimento: 'e' },
    estados: [CadastroState, EstabelecimentosState],
  });
  const { ambiente, banco, entrar, store } = nucleo;
  const ana = await entrar();
  const usuario = { ...ana, diaMesAniversario: '07/09', informativos } as unknown as Cadastro;
  const ficha = `/estabelecimentos/e/clientes/${ana.id}`;
  // `campoCliente` names the field of the client record that an answer belongs to. Here it equals
  // the question's id, so an answer to `rg` is looked for in the field `rg`.
  const pergunta = (id: string) => ({ id, titulo: id, campoPreenchimento: true, campoCliente: id });
  await semear(ambiente, {
    '/estabelecimentos/e': { id: 'e', informativos: ['cpf', 'rg'] },
    '/estabelecimentos/e/informativosServicos/cpf': pergunta('cpf'),
    '/estabelecimentos/e/informativosServicos/rg': pergunta('rg'),
    [`/usuarios/${ana.id}`]: usuario,
    [ficha]: { usuario: ana.id, nome: 'Ana', cpf: '1' },
  });
  // The user has to be in the store before the component is created below.
  await firstValueFrom(store.dispatch(new SetarUsuario({ usuario, token: null })));
  const fixture = TestBed.createComponent(ConfiguracoesCadastroComponent);
  const { controls } = fixture.componentInstance.formulario;
  const cpf = () => controls.informativos.value?.find(({ id }) => id === 'cpf')?.valor;
  // The form fills up asynchronously; without this wait a test could change it before the stored
  // answer has arrived.
  await vi.waitFor(() => expect(cpf()).toBeTruthy());
  return {
    ...nucleo,
    controls,
    cpf,
    // Stands for a person typing. Setting a control from code raises no such event, so the tests
    // have to send it themselves.
    tocar: () => (fixture.nativeElement as HTMLElement).dispatchEvent(new Event('keydown')),
    corrigir: () => semear(ambiente, { [ficha]: { usuario: ana.id, nome: 'Ana', cpf: '2' } }),
    // Bracket access lets the test call a method that is not public.
    salvar: () => fixture.componentInstance['salvar'](),
    ler: () => banco.obterDocServer(ficha),
    lerPerfil: () => banco.obterDocServer(`/usuarios/${ana.id}`),
    /** What does not reach the screen here before it saves. */
    mudarEmOutroAparelho: (campos: object) =>
      semear(ambiente, { [`/usuarios/${ana.id}`]: { ...usuario, ...campos } }),
  };
}

// Profile, form and record all start with `cpf` "1". The staff then makes it "2", while the form
// still sends "1" and adds `rg` "9". Only `rg` differs from the earlier answers, so it alone is
// copied and the "2" stays.
it('leaves what the staff has corrected, and copies the answers that were changed', async () => {
  const { controls, corrigir, ler, modais, salvar, tocar } = await abrir([resposta('cpf', '1')]);
  await corrigir();
  tocar();
  controls.nome.setValue('Ana Lima');
  controls.informativos.setValue([resposta('cpf', '1'), resposta('rg', '9')]);
  expect(await salvar()).toBe(true);
  expect(modais.erros).toEqual([]);
  expect(await ler()).toMatchObject({ cpf: '2', rg: '9' });
});

// Nothing is touched here, so the "2" has to reach the open form, and saving must not bring back
// the "1".
it('shows what the staff corrects while nobody has answered here', async () => {
  const { corrigir, cpf, ler, salvar } = await abrir(null);
  await corrigir();
  await vi.waitFor(() => expect(cpf()).toBe('2'));
  await salvar();
  expect(await ler()).toMatchObject({ cpf: '2' });
});

// The form still holds the old name "Ana" when it saves, but only the birth date was changed in
// it. The name from the other device has to survive, and the date is stored as "08/10", day first,
// with the year apart.
it('keeps what the same person has saved on another device meanwhile', async () => {
  const { controls, lerPerfil, mudarEmOutroAparelho, salvar, tocar } = await abrir(null);
  tocar();
  controls.dataNascimento.setValue({ dia: '08', mes: '10', ano: '1990' });
  await mudarEmOutroAparelho({ nome: 'Ana Lima' });
  expect(await salvar()).toBe(true);
  // The function has written it; the live copy here may be a moment behind.
  await expect.poll(lerPerfil).toMatchObject({
    nome: 'Ana Lima',
    diaMesAniversario: '08/10',
    anoNascimento: '1990',
  });
});
