/*
 * Tests how SiteService saves the pages of the public site, reading the results back from the
 * database and not from the service. Two tests cover a new page whose address is taken, by
 * somebody else or by one's own earlier attempt; the third covers a partial change to a page's
 * areas. Each builds its own environment and signs in as administradorGeral before it writes.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { comMudancas } from '../core/data/writes';
import type { CategoriaSite } from './site.model';
import { SiteService } from './site.service';

// Both calls start before either has written, so the check ahead of the write can let both
// through; the one made together with the write has to decide.
it('of two pages made at one address at the same moment, the first stays and the other is refused', async () => {
  const { banco, entrar } = montarNucleo();
  await entrar({ administradorGeral: true });
  const site = TestBed.inject(SiteService);
  // No picture is given, so the service has nothing by which to know a page as its own: any page
  // found at the address is another's.
  const criar = (nome: string) => site.salvarCategoria({ id: 'estetica', nome }, true);
  const nomes = ['Estética', 'Salões'];
  // Whoever comes a little later is told before the write.
  const salvas = await Promise.all(nomes.map((nome) => criar(nome).catch(() => null)));
  expect(salvas.filter((salva) => salva !== null)).toHaveLength(1);
  // Either of the two may win, so the name expected in the database is taken from the call that
  // went through.
  const nome = nomes[salvas.findIndex((salva) => salva !== null)];
  expect(await banco.obterDocServer('/site/tarvo/categorias/estetica')).toMatchObject({ nome });
  await expect(criar('Outra')).rejects.toThrow('Já existe uma página com o Id (URL) "estetica"!');
});

// Repeating the call stands for a retry after a lost answer. The same picture object is passed
// each time, and that is how the service recognizes its page.
it('goes on with the page that it has made when the answer got lost', async () => {
  const { banco, entrar } = montarNucleo();
  await entrar({ administradorGeral: true });
  const site = TestBed.inject(SiteService);
  // Makes a new object on each call. The content is equal, but the service goes by the object's
  // identity, so a second foto() counts as somebody else's picture.
  const foto = () => ({ mimeType: 'image/jpeg', base64: 'data:image/jpeg;base64,QUJD' });
  const imagem = foto();
  const criar = (nome: string, da = imagem) =>
    site.salvarCategoria({ id: 'pilates', nome, imagem: da }, true);
  await criar('Pilates');
  await criar('Pilates e ioga');
  await criar('Pilates, ioga');
  await expect(criar('Outra', foto())).rejects.toThrow('Já existe uma página');
  const guardada = await banco.obterDocServer('/site/tarvo/categorias/pilates');
  // The last accepted retry has replaced the earlier names, and the refused call has left no
  // trace.
  expect(guardada).toMatchObject({ nome: 'Pilates, ioga' });
});

it('writes only what was changed in the areas of a page', async () => {
  const { ambiente, banco, entrar } = montarNucleo();
  await entrar({ administradorGeral: true });
  const caminho = '/site/tarvo/categorias/spa';
  const areas = { cabecalho: { titulo: 'Spa', imagem: null }, app: { titulo: 'Dela' } };
  await semear(ambiente, { [caminho]: { id: 'spa', areas } });
  const site = TestBed.inject(SiteService);
  await firstValueFrom(site.obterCategoria('spa'));

  // As the form has them that does not know yet what somebody else has written.
  const cabecalho = comMudancas({ titulo: 'Meu', imagem: null }, ['titulo']);
  // Only cabecalho is marked as changed. The empty app title and the empty parceiro stand for
  // outdated form values, and neither may reach the document.
  const minhas = comMudancas({ cabecalho, app: { titulo: '' }, parceiro: {} }, ['cabecalho']);
  await site.salvarCategoria({ id: 'spa', areas: minhas as unknown as CategoriaSite['areas'] });
  // The app title stays "Dela" and no parceiro appears; only the title of cabecalho differs from
  // what was seeded.
  const esperadas = { ...areas, cabecalho: { titulo: 'Meu', imagem: null } };
  expect(await banco.obterDocServer(caminho)).toEqual({ id: 'spa', areas: esperadas });
});
