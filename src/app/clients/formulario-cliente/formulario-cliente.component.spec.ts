import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { FormularioClienteComponent } from './formulario-cliente.component';

const ANA = '/estabelecimentos/e/clientes/ana';

async function abrirFormulario(params: { cliente?: string } = { cliente: 'ana' }) {
  const snapshot = { params, paramMap: convertToParamMap(params) };
  const nucleo = montarNucleo({
    casca: { estabelecimento: 'e' },
    providers: [{ provide: ActivatedRoute, useValue: { snapshot } }],
  });
  await semear(nucleo.ambiente, {
    '/estabelecimentos/e': { id: 'e', nome: 'Loja' },
    [ANA]: { id: 'ana', usuario: 'ana', nome: 'Ana', email: 'a@a', diaMesAniversario: '29/02' },
  });
  await nucleo.entrar({ estabelecimentos: { e: { administrador: true } } });
  const tela = TestBed.createComponent(FormularioClienteComponent);
  const { controls } = tela.componentInstance.formulario;
  if (params.cliente) await vi.waitFor(() => expect(controls.nome.value).toBe('Ana'));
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
  await vi.waitFor(async () =>
    expect(await banco.obterDocServer(ANA)).toMatchObject({ ultimaMensagem: 'Oi!' }),
  );
  expect(controls.apelido.value).toBe('Nin');
  controls.apelido.setValue('Nina');
  await tela['salvar']();

  expect(modais.erros).toEqual([]);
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
  expect(modais.alertas).toEqual([expect.stringContaining('ainda não foram salvas')]);
  expect(modais.modaisAbertos).toEqual([]);

  modais.respostas.push(true);
  await tela['atualizarTelefone']();
  expect(modais.modaisAbertos).toHaveLength(1);
});

it('writes no new client into the file of whoever has the phone', async () => {
  const { ambiente, banco, modais, tela, controls } = await abrirFormulario({});
  const telefone = '+5551988887777';
  const caminho = `/estabelecimentos/e/clientes/${telefone}`;
  await semear(ambiente, { [caminho]: { usuario: telefone, nome: 'Bia', telefone } });
  controls.nome.setValue('Outra');
  controls.telefone.setValue(telefone);
  await tela['salvar']();
  expect(modais.alertas).toEqual([expect.stringContaining('já está no cadastro de Bia')]);
  expect(await banco.obterDocServer(caminho)).toMatchObject({ nome: 'Bia' });
});
