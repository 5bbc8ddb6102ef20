import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { PONTE_NATIVA, type PonteNativa } from '../../core/device/ponte-nativa';
import { ImportarComponent } from './importar.component';

const CLIENTES = '/estabelecimentos/e/clientes';

it('makes the marked contacts of the phone clients, who are offered no longer', async () => {
  // The numbers run from (51) 98888-0010 to (51) 98888-0069, with names from Contato 10 to Contato
  // 69.
  const contatos = Array.from({ length: 60 }, (_, i) => ({
    nome: `Contato ${i + 10}`,
    numero: `(51) 98888-00${i + 10}`,
  }));
  const ponte: Partial<PonteNativa> = {
    addListener: async () => ({ remove: async () => undefined }),
    carregarContatos: async () => ({ contatos }),
  };
  const { ambiente, banco, entrar, modais } = montarNucleo({
    casca: { estabelecimento: 'e' },
    providers: [{ provide: PONTE_NATIVA, useValue: ponte }],
  });
  // This client has the number of Contato 10, written in international form. The contact must be
  // recognised despite the different notation, which leaves 59 of the 60.
  await semear(ambiente, {
    '/estabelecimentos/e': { id: 'e', nome: 'Loja' },
    [`${CLIENTES}/antigo`]: { usuario: 'antigo', nome: 'Já é', telefone: '+5551988880010' },
  });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const tela = TestBed.createComponent(ImportarComponent);
  await tela.whenStable();
  const pagina = tela.nativeElement as HTMLElement;
  await vi.waitFor(() => expect(pagina.textContent).toContain('Listando: 50 de 59 contatos'));
  expect(pagina.textContent).toContain('Pág. 2');

  const importar = async (...posicoes: number[]) => {
    const caixas = [...pagina.querySelectorAll<HTMLElement>('form-campo-marcar-itens input')];
    for (const posicao of posicoes) caixas[posicao].click();
    // importar reads the form's value, so the clicks must have arrived there first.
    await vi.waitFor(() =>
      expect(tela.componentInstance['formulario'].value.contatos).toHaveLength(posicoes.length),
    );
    // The answer has to be queued before importar runs, because the confirmation is asked inside
    // it.
    modais.respostas.push(true);
    await tela.componentInstance['importar']();
  };
  // The first one marks all.
  await importar(1, 3);
  expect(modais.alertas).toEqual([
    'Você tem certeza que deseja impoportar os 2 contatos selecionados?',
  ]);
  // Position 1 is Contato 11, as position 0 is the box for all and Contato 10 is not offered. The
  // phone in international form serves as document id, usuario and telefone alike.
  expect(await banco.obterDocServer(`${CLIENTES}/+5551988880011`)).toMatchObject({
    usuario: '+5551988880011',
    nome: 'Contato 11',
    telefone: '+5551988880011',
  });
  // 59 less the two imported ones.
  await vi.waitFor(() => expect(pagina.textContent).toContain('de 57 contatos'));
  expect(modais.erros).toEqual([]);
  // The marks are gone with the contacts: nobody has left a field empty.
  const { contatos: marcados } = tela.componentInstance['formulario'].controls;
  await vi.waitFor(() => expect(marcados.value).toBeNull());
  expect(marcados.touched).toBe(false);
});
