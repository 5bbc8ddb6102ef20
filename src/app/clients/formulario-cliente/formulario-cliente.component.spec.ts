/*
 * Tests the client form and the phone dialog against a seeded backend. A helper signs in an
 * administrator, opens the form and returns it with its controls and the recorded dialogs. The
 * cases cover edits that overlap with writes by others, the question before a phone change, and a
 * phone that already belongs to somebody else. They call the protected methods by index and then
 * compare the stored document or the recorded alerts.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { FormularioClienteComponent } from './formulario-cliente.component';
import { ModalClienteTelefoneComponent } from './modal-cliente-telefone.component';

const ANA = '/estabelecimentos/e/clientes/ana';

/**
 * Opens Ana's file by default; an empty object opens the form for a new client.
 */
async function abrirFormulario(params: { cliente?: string } = { cliente: 'ana' }) {
  const snapshot = { params, paramMap: convertToParamMap(params) };
  const nucleo = montarNucleo({
    casca: { estabelecimento: 'e' },
    providers: [{ provide: ActivatedRoute, useValue: { snapshot } }],
  });
  // The birthday has a day and month but no year, so saving must preserve an incomplete date.
  await semear(nucleo.ambiente, {
    '/estabelecimentos/e': { id: 'e', nome: 'Loja' },
    [ANA]: { id: 'ana', usuario: 'ana', nome: 'Ana', email: 'a@a', diaMesAniversario: '29/02' },
  });
  // Signing in comes before the component is created, as its permission signals subscribe at
  // construction.
  await nucleo.entrar({ estabelecimentos: { e: { administrador: true } } });
  const tela = TestBed.createComponent(FormularioClienteComponent);
  const { controls } = tela.componentInstance.formulario;
  // The file arrives asynchronously. Typing before that would test an empty form; a new client has
  // nothing to wait for.
  if (params.cliente) await vi.waitFor(() => expect(controls.nome.value).toBe('Ana'));
  // Values set through the controls raise no DOM event, so one key press stands for the user's
  // typing.
  (tela.nativeElement as HTMLElement).dispatchEvent(new Event('keydown'));
  return { ...nucleo, tela: tela.componentInstance, controls };
}

it('keeps what is typed while the file changes, and what others wrote meanwhile', async () => {
  const { ambiente, banco, modais, tela, controls } = await abrirFormulario();
  controls.apelido.setValue('Nin');
  // A chat message arrives, and somebody else corrects the e-mail.
  const mensagem = {
    usuario: 'ana',
    estabelecimento: false,
    mensagem: 'Oi!',
    dataVisualizacao: null,
  };
  await semear(ambiente, {
    [`${ANA}/mensagens/m`]: { id: 'm', ...mensagem, dataCadastro: new Date() },
  });
  await banco.setarAtualizarValor(ANA, { email: 'ana@a' });
  // The message was written to its own document; this waits until its text has reached Ana's file
  // as well.
  await vi.waitFor(async () =>
    expect(await banco.obterDocServer(ANA)).toMatchObject({ ultimaMensagem: 'Oi!' }),
  );
  // Two foreign writes have arrived by now, and the unsaved nickname must have survived both.
  expect(controls.apelido.value).toBe('Nin');
  controls.apelido.setValue('Nina');
  await tela['salvar']();

  expect(modais.erros).toEqual([]);
  // The nickname is the user's, the e-mail is the other person's correction, and the remaining
  // fields must not be reset by the save.
  expect(await banco.obterDocServer(ANA)).toMatchObject({
    apelido: 'Nina',
    email: 'ana@a',
    diaMesAniversario: '29/02',
    ultimaMensagem: 'Oi!',
    mensagensNovasParaEstabelecimento: true,
  });
});

it('asks before a new phone takes the file away from what was typed', async () => {
  const { modais, tela, controls } = await abrirFormulario();
  controls.apelido.setValue('Nina');
  await tela['atualizarTelefone']();
  // No answer was queued, so the question counts as declined and the dialog stays closed.
  expect(modais.alertas).toEqual([expect.stringContaining('ainda não foram salvas')]);
  expect(modais.modaisAbertos).toEqual([]);

  // Queued for the next question, which is then accepted.
  modais.respostas.push(true);
  await tela['atualizarTelefone']();
  expect(modais.modaisAbertos).toHaveLength(1);
});

const telefone = '+5551988887777';

// A file made by staff has the phone as its id and no last access; a person using the app has
// another id and a date. Both must be found by phone.
it.each([
  ['a file made by the staff', telefone, null],
  ['the app', 'bia', new Date()],
])(
  'enters no new client with the phone of whoever has %s',
  async (_, usuario, dataUltimoAcesso) => {
    const { ambiente, banco, modais, tela, controls } = await abrirFormulario({});
    const caminho = `/estabelecimentos/e/clientes/${usuario}`;
    await semear(ambiente, { [caminho]: { usuario, nome: 'Bia', telefone, dataUltimoAcesso } });
    controls.nome.setValue('Outra');
    controls.telefone.setValue(telefone);
    await tela['salvar']();
    expect(modais.alertas).toEqual([expect.stringContaining('já está no cadastro de Bia')]);
    // 'Outra' must not have overwritten the name.
    expect(await banco.obterDocServer(caminho)).toMatchObject({ nome: 'Bia' });
  },
);

it('says whose the new phone of a client is already', async () => {
  const { ambiente, modais } = await abrirFormulario();
  const dataUltimoAcesso = new Date();
  await semear(ambiente, {
    '/estabelecimentos/e/clientes/bia': { usuario: 'bia', nome: 'Bia', telefone, dataUltimoAcesso },
  });
  const modal = TestBed.createComponent(ModalClienteTelefoneComponent);
  modal.componentRef.setInput('cliente', { usuario: 'ana', nome: 'Ana' });
  // Fails the test if the dialog closes despite the conflict.
  modal.componentRef.setInput('fechar', () => expect.unreachable());
  modal.detectChanges();
  modal.componentInstance['formulario'].controls.telefoneNovo.setValue(telefone);
  await modal.componentInstance['salvar']();
  expect(modais.alertas).toEqual([
    expect.stringMatching(/^Este telefone já está .* de Bia\. Você/),
  ]);
});
