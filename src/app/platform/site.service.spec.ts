import { TestBed } from '@angular/core/testing';
import { montarNucleo } from '../../testing/nucleo';
import { SiteService } from './site.service';

it('of two pages made at one address at the same moment, the first stays and the other is refused', async () => {
  const { banco, entrar } = montarNucleo();
  await entrar({ administradorGeral: true });
  const site = TestBed.inject(SiteService);
  const criar = (nome: string) => site.salvarCategoria({ id: 'estetica', nome }, true);
  const nomes = ['Estética', 'Salões'];
  // Whoever comes a little later is told before the write.
  const salvas = await Promise.all(nomes.map((nome) => criar(nome).catch(() => null)));
  expect(salvas.filter((salva) => salva !== null)).toHaveLength(1);
  const nome = nomes[salvas.findIndex((salva) => salva !== null)];
  expect(await banco.obterDocServer('/site/tarvo/categorias/estetica')).toMatchObject({ nome });
  await expect(criar('Outra')).rejects.toThrow('Já existe uma página com o Id (URL) "estetica"!');
});
