/*
 * Runs the client service on a seeded test backend and checks mostly what ends up stored in the
 * client files. Tests about a person's own file share one setup, which signs that person in and
 * returns the path of the file. Tests about the staff build their own and sign in with a role at
 * establishment 'e'. Seeding comes before the call under test, because the outcome depends on what
 * the file already holds.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { seguir } from '../../testing/seguir';
import type { Cadastro } from '../core/identity/cadastro.model';
import { ClientesService } from './clientes.service';

const montar = async () => {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'e' } });
  await semear(nucleo.ambiente, { '/estabelecimentos/e': { id: 'e' } });
  const perfil = (await nucleo.entrar()) as unknown as Cadastro;
  // The file of who registered alone has the profile's id, so the path is known only after signing
  // in.
  const caminho = `/estabelecimentos/e/clientes/${perfil.id}`;
  return {
    ...nucleo,
    perfil,
    caminho,
    clientes: TestBed.inject(ClientesService),
    ler: () => nucleo.banco.obterDocServer<Record<string, unknown>>(caminho),
  };
};

it('makes a person a client without blanking what the staff filled in', async () => {
  const { ambiente, caminho, clientes, ler, perfil } = await montar();
  const arquivo = {
    usuario: perfil.id,
    email: 'ana@loja',
    cpf: '1',
    localizacao: { endereco: 'A' },
  };
  await semear(ambiente, { [caminho]: arquivo });
  // The blanks must be trimmed, the file's own e-mail must win over this one, and a null address
  // counts as saying nothing, so it does not erase the stored one.
  const novo = { ...perfil, nome: ' Ana Lima ', email: 'ana@casa', localizacao: null };
  await clientes.cadastrarCliente('e', novo);
  expect(await ler()).toMatchObject({
    ...arquivo,
    nome: 'Ana Lima',
    telefone: perfil.telefone,
    dataUltimoAcesso: expect.anything(),
  });
  // Without an establishment the call ends before it reads or writes.
  expect(await clientes.cadastrarCliente(null, perfil)).toBeNull();
});

it('copies of the profile what has changed there, and leaves the rest as the staff has corrected it', async () => {
  const { ambiente, caminho, clientes, ler, perfil } = await montar();
  const completo = { rua: 'Rua A', numero: '1', bairro: 'Centro' };
  const endereco = {
    endereco: 'Rua A, 1',
    localizacao: { latitude: -30, longitude: -51 },
    completo,
  };
  const daAna = { ...perfil, diaMesAniversario: '05/03', localizacao: endereco };
  // There is no file yet, so all that the profile says is copied, and doPerfil remembers it for
  // later comparisons.
  await clientes.cadastrarCliente('e', daAna);
  expect(await ler()).toMatchObject({ diaMesAniversario: '05/03', localizacao: endereco });

  const corrigida = { telefone: '+5551988887777', diaMesAniversario: '06/03', localizacao: null };
  // Plays the staff's correction. Spreading the stored file keeps doPerfil, without which the next
  // calls could not tell what the profile has changed.
  await semear(ambiente, { [caminho]: { ...(await ler()), ...corrigida } });
  await clientes.cadastrarCliente('e', daAna);
  // Phone and birthday equal the last copy, so the corrections stay. The address is filled in
  // again because the file lacks it.
  expect(await ler()).toMatchObject({ ...corrigida, localizacao: endereco });
  // 07/03 differs from the copied 05/03 and replaces the staff's 06/03; the phone is unchanged in
  // the profile, so its correction survives.
  await clientes.cadastrarCliente('e', { ...daAna, diaMesAniversario: '07/03' });
  expect(await ler()).toMatchObject({ telefone: corrigida.telefone, diaMesAniversario: '07/03' });

  // Files of old don't say what was copied: somebody may have corrected them.
  await semear(ambiente, { [caminho]: { usuario: perfil.id, diaMesAniversario: '06/03' } });
  // Without doPerfil only gaps are filled: the phone comes in, the birthday stays.
  await clientes.cadastrarCliente('e', daAna);
  expect(await ler()).toMatchObject({ telefone: perfil.telefone, diaMesAniversario: '06/03' });
});

it('whoever enters a first pet gets a file, and keeps the one he has', async () => {
  const { ambiente, caminho, clientes, ler, perfil } = await montar();
  await clientes.cadastrarSeNovo('e');
  expect(await ler()).toMatchObject({ nome: perfil.nome, telefone: perfil.telefone });
  await semear(ambiente, { [caminho]: { usuario: perfil.id, nome: 'Ana da Loja' } });
  // A stored file stops the registration; otherwise the name would turn back into the profile's.
  await clientes.cadastrarSeNovo('e');
  expect(await ler()).toMatchObject({ nome: 'Ana da Loja' });
});

it('copies answers into the fields that the questions are bound to', async () => {
  const { ambiente, clientes, ler, perfil } = await montar();
  // Only 'p' is bound to a field of the file. The answer to 'q' has no field and 'apagada' matches
  // no question, so both are left out.
  await semear(ambiente, {
    '/estabelecimentos/e/informativosServicos/p': { id: 'p', titulo: 'CPF', campoCliente: 'cpf' },
    '/estabelecimentos/e/informativosServicos/q': { id: 'q', titulo: 'Alergias' },
  });
  const respostas = [
    { id: 'p', titulo: 'CPF', valor: '123' },
    { id: 'q', titulo: 'Alergias', valor: 'nenhuma' },
    { id: 'apagada', titulo: 'Outra', valor: 'x' },
  ];
  // Taken off the service, the method would lose its `this`; binding also fixes the person's id.
  const copiar = clientes.atualizarCamposCadastroClienteInformativos.bind(clientes, perfil.id);
  // With no file yet the person is registered first, which is where the name comes from, and then
  // the answer is written.
  await copiar(respostas);
  expect(await ler()).toMatchObject({ usuario: perfil.id, nome: perfil.nome, cpf: '123' });

  // Corrected since; then somebody changes an old record that holds the wrong one.
  await copiar([{ ...respostas[0], valor: '456' }]);
  // Every answer equals its old one, so none counts as given now and the call returns without
  // writing '123' again.
  await copiar(respostas, respostas);
  expect(await ler()).toMatchObject({ cpf: '456' });
});

const OPCOES = '/estabelecimentos/e/opcoes';
/**
 * The options are stored as JSON text. Each carries a display phone, so that its removal can be
 * seen.
 */
const opcoes = (...nomes: string[]) =>
  JSON.stringify(
    nomes.map((nome) => ({
      valor: nome,
      label: nome,
      extras: { strTelefone: '(11) 9', nomePets: 'Rex' },
    })),
  );

it('joins the client options of all documents, with phones only for who may see them', async () => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  // Has a file but no entry in the ready list, for the last lookup below.
  await semear(ambiente, { '/estabelecimentos/e/clientes/nova': { usuario: 'nova', nome: 'Eva' } });
  // The count on the first document makes the service read 'clientes', 'clientes-1' and
  // 'clientes-2'; the result keeps that order.
  await semear(ambiente, {
    [`${OPCOES}/clientes`]: { particoes: 3, opcoes: opcoes('Ana') },
    [`${OPCOES}/clientes-1`]: { opcoes: opcoes('Bia', 'Caio') },
    [`${OPCOES}/clientes-2`]: { opcoes: opcoes('Davi') },
  });
  await entrar({ estabelecimentos: { e: { profissional: true } } });
  const lista = seguir(TestBed.inject(ClientesService).obterOpcoesCliente());
  await vi.waitFor(() =>
    expect(lista.valor?.map(({ valor }) => valor)).toEqual(['Ana', 'Bia', 'Caio', 'Davi']),
  );
  // This professional has no right to phones, so strTelefone is taken out and the other extras
  // stay.
  expect(lista.valor![0].extras).toEqual({ nomePets: 'Rex' });

  const clientes = TestBed.inject(ClientesService);
  // A string as second argument is looked up as an id, and the typed text is then ignored.
  const achados = async (texto: string, escolhido?: string) =>
    (await firstValueFrom(clientes.buscaClientes()(texto, escolhido))).map(({ label }) => label);
  expect(await achados('cai')).toEqual(['Caio']);
  // Known from the list alone, and not in the list yet.
  expect(await achados('', 'Ana')).toEqual(['Ana']);
  expect(await achados('', 'nova')).toEqual(['Eva']);
});

it('tells the phone of a chosen client to who may see it', async () => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await semear(ambiente, {
    '/estabelecimentos/e/clientes/a': { usuario: 'a', nome: 'Ana', telefone: '+5511988887777' },
  });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  // No ready list is seeded, so the choice is made from the client's own file, with the phone
  // formatted for display.
  const [ana] = await firstValueFrom(TestBed.inject(ClientesService).buscaClientes()('', 'a'));
  expect(ana.extras?.strTelefone).toBe('(11) 98888-7777');
});

// The last two columns are the expected id and stored phone. The first number gains its ninth
// digit and becomes the id. A known client keeps his id whatever the phone. 3222 1111 is no mobile
// number, so it stays as typed under a generated id. Notes alone leave the stored phone untouched.
it.each([
  ['a mobile number', { telefone: '11 8888 7777' }, '+5511988887777', '+5511988887777'],
  ['a known client', { usuario: 'a', telefone: '(11) 98888-7777' }, 'a', '+5511988887777'],
  ['no mobile number', { telefone: '3222 1111' }, expect.stringMatching(/^\w{20}$/), '3222 1111'],
  ['only notes', { usuario: 'a', observacoes: 'x' }, 'a', 'guardado'],
])('saves a client with %s', async (_caso, cliente, usuario, telefone) => {
  const { ambiente, banco, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await semear(ambiente, {
    '/estabelecimentos/e/clientes/a': { usuario: 'a', telefone: 'guardado' },
  });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const clientes = TestBed.inject(ClientesService);
  const salvo = await clientes.salvarCliente(cliente);
  expect(salvo).toMatchObject({ usuario });
  // The expected id and phone come after the spread, since the phone is stored in another form
  // than it was typed.
  expect(
    await banco.obterDocServer(`/estabelecimentos/e/clientes/${salvo!.usuario}`),
  ).toMatchObject({ ...cliente, usuario, telefone });
});

it('blanks nothing in a file that the device did not know when the same phone was entered', async () => {
  const { ambiente, banco, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  const caminho = '/estabelecimentos/e/clientes/+5511988887777';
  const ficha = { cpf: '529.982.247/25', bloqueio: { ativo: true, mensagem: 'Fale conosco!' } };
  await semear(ambiente, { [caminho]: { usuario: '+5511988887777', nome: 'Ana', ...ficha } });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  // Without id or usuario this counts as a new client: the null e-mail, the empty cpf and the
  // inactive block are dropped before saving. The phone as id leads to Ana's file, where only name
  // and phone are written.
  await TestBed.inject(ClientesService).salvarCliente({
    nome: 'Ana Lima',
    telefone: '+5511988887777',
    email: null,
    cpf: '',
    bloqueio: { ativo: false, mensagem: null },
  });
  expect(await banco.obterDocServer(caminho)).toMatchObject({ nome: 'Ana Lima', ...ficha });
});

it('does not make a second file of a client who has moved to another phone meanwhile', async () => {
  const { banco, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  // The id asks for an update of a stored file rather than a save, so a missing file gives an
  // error message and null.
  const salvo = await TestBed.inject(ClientesService).salvarCliente({ id: 'a', apelido: 'Bia' });
  expect(salvo).toBeNull();
  expect(modais.erros).toEqual(['Não foi possível salvar: o registro não existe mais!']);
  expect(await banco.obterDocServer('/estabelecimentos/e/clientes/a')).toBeNull();
});
