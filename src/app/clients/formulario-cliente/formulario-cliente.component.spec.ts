import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { FormularioClienteComponent } from './formulario-cliente.component';

const ANA = '/estabelecimentos/e/clientes/ana';

it('keeps what is typed while the file changes, and what others wrote meanwhile', async () => {
  const params = { cliente: 'ana' };
  const snapshot = { params, paramMap: convertToParamMap(params) };
  const { ambiente, banco, entrar, modais } = montarNucleo({
    casca: { estabelecimento: 'e' },
    providers: [{ provide: ActivatedRoute, useValue: { snapshot } }],
  });
  await semear(ambiente, {
    '/estabelecimentos/e': { id: 'e', nome: 'Loja' },
    [ANA]: { id: 'ana', usuario: 'ana', nome: 'Ana', email: 'a@a', diaMesAniversario: '29/02' },
  });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const tela = TestBed.createComponent(FormularioClienteComponent);
  const { controls } = tela.componentInstance.formulario;
  await vi.waitFor(() => expect(controls.nome.value).toBe('Ana'), 5_000);

  (tela.nativeElement as HTMLElement).dispatchEvent(new Event('keydown'));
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
  await tela.componentInstance['salvar']();

  expect(modais.erros).toEqual([]);
  expect(await banco.obterDocServer(ANA)).toMatchObject({
    apelido: 'Nina',
    email: 'ana@a',
    diaMesAniversario: '29/02',
    ultimaMensagem: 'Oi!',
    mensagensNovasParaEstabelecimento: true,
  });
});
