/*
 * Reads and writes the settings, pages, testimonials and contacts of the public site, each through
 * a RecordService for its own collection. Most methods pass straight on to it. Saving a page does
 * more: a new one must not take an address in use, and its pictures are sent before the document
 * that refers to them is written. For that, salvarCategoria checks, sends through comImagens,
 * notes the picture's id and checks again with the write.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { RecordService } from '../core/data/record-service';
import { copiarCom } from '../core/data/writes';
import { ImagensService } from '../core/files/imagens.service';
import { compararPor } from '../core/utils/comparar';
import type { CategoriaSite, ConteudoSite, ContatoSite, DepoimentoSite } from './site.model';

type Id = string | null | undefined;

/** What the platform's public site shows. The site reads it by itself; here it is only kept. */
@Injectable({ providedIn: 'root' })
export class SiteService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly imagens = inject(ImagensService);

  /**
   * A collection of which this service uses one document, "geral".
   */
  private readonly configuracoes = new RecordService<ConteudoSite>('/site/tarvo/configuracoes', {
    aguardar: true,
  });
  private readonly categorias = new RecordService<CategoriaSite>('/site/tarvo/categorias', {
    ordem: compararPor('ordem', 'nome'),
    aguardar: true,
  });
  /**
   * Names its picture field here, whereas pages, with pictures inside their areas too, go through
   * comImagens.
   */
  private readonly depoimentos = new RecordService<DepoimentoSite>('/site/tarvo/depoimentos', {
    ordem: compararPor('ordem', 'nome'),
    aguardar: true,
    imagens: ['foto'],
  });
  private readonly contatos = new RecordService<ContatoSite>('/site/tarvo/contatos', {
    ordem: compararPor('ordem', 'nome'),
  });
  /** The picture that a form gives for a new page, with the ids under which it was sent. */
  private readonly enviadas = new WeakMap<object, unknown[]>();

  obterConfiguracoes(): Observable<ConteudoSite | null> {
    return this.configuracoes.obter('geral');
  }

  salvarConfiguracoes(conteudo: Partial<ConteudoSite>) {
    return this.configuracoes.salvarEm('geral', conteudo);
  }

  obterCategorias(): Observable<CategoriaSite[]> {
    return this.categorias.obterTodos();
  }

  obterCategoria(id: Id): Observable<CategoriaSite | null> {
    return this.categorias.obter(id);
  }

  /**
   * With `nova` the id, which is the page's address, must not be another page's. One's own, whose answer was lost, is
   * known by its picture.
   */
  async salvarCategoria(categoria: Partial<CategoriaSite> & { id: string }, nova = false) {
    const { id, imagem } = categoria;
    const caminho = `/site/tarvo/categorias/${id}`;
    const existe = `Já existe uma página com o Id (URL) "${id}"!`;
    // Ids that earlier attempts with this very picture object have got. A page without a picture
    // has none, so whatever stands at its address counts as another's.
    const proprias = (imagem && this.enviadas.get(imagem)) || [];
    // No page at the address is no obstacle. One that exists is one's own only if its picture has
    // an id from the list.
    const ehAlheia = (pagina: Partial<CategoriaSite> | null) =>
      !!pagina && !proprias.includes(idImagem(pagina));
    // Before the pictures are sent; and once more with the write, as somebody else may be making the same page.
    if (nova && ehAlheia(await this.bancoDados.obterDocServer(caminho))) throw new Error(existe);
    // Comes after the first check, so a page that is refused there sends no pictures.
    const pagina = await this.comImagens(caminho, categoria);
    if (!nova) return this.categorias.salvar(pagina);
    // Noted before the write, because its answer may get lost after the page is stored. Ids add
    // up: after a first attempt with x, a retry sends the picture again as y and the list is x, y,
    // so the page is recognized whichever of the two it holds.
    if (imagem) this.enviadas.set(imagem, [...proprias, idImagem(pagina)]);
    // The callback gets the document as it is at the time of the write and gives either the text
    // of the refusal or the writes to be made.
    return this.bancoDados.conferirEGravar([caminho], ([outra]) =>
      ehAlheia(outra) ? existe : [this.categorias.paraSalvar(id, pagina)],
    );
  }

  /**
   * Returns the page with its pictures saved, one after the other. Without an own picture or
   * without areas that part stays as it came, so a partial page gains no fields. Of the areas,
   * funcionalidades has no picture and is left as it is.
   */
  private async comImagens(caminho: string, pagina: Partial<CategoriaSite>) {
    // Works on whatever has an imagem, the page itself as well as an area.
    const guardar = async <A extends Pick<CategoriaSite, 'imagem'>>(dono: A) =>
      copiarCom(dono, { imagem: await this.imagens.salvarImagem(caminho, dono.imagem) });
    const { imagem, areas } = pagina;
    return {
      ...pagina,
      ...(imagem && (await guardar({ imagem }))),
      ...(areas && {
        areas: copiarCom(areas, {
          cabecalho: await guardar(areas.cabecalho),
          app: await guardar(areas.app),
          parceiro: await guardar(areas.parceiro),
        }),
      }),
    };
  }

  excluirCategoria(id: string) {
    return this.categorias.excluir(id);
  }

  obterDepoimentos(): Observable<DepoimentoSite[]> {
    return this.depoimentos.obterTodos();
  }

  obterDepoimento(id: Id): Observable<DepoimentoSite | null> {
    return this.depoimentos.obter(id);
  }

  /**
   * The server's time goes only into a testimonial without an id, which is a new one; editing
   * leaves the date of the first save alone.
   */
  salvarDepoimento(depoimento: Partial<DepoimentoSite>) {
    const dataCadastro = this.bancoDados.dataServidor();
    return this.depoimentos.salvar(depoimento.id ? depoimento : { ...depoimento, dataCadastro });
  }

  excluirDepoimento(id: string) {
    return this.depoimentos.excluir(id);
  }

  obterContatos(): Observable<ContatoSite[]> {
    return this.contatos.obterTodos();
  }

  obterContato(id: Id): Observable<ContatoSite | null> {
    return this.contatos.obter(id);
  }

  salvarContato(contato: Partial<ContatoSite>) {
    return this.contatos.salvar(contato);
  }

  excluirContato(id: string) {
    return this.contatos.excluir(id);
  }
}

/**
 * A picture still waiting to be sent may have no id, and a page may have no picture; both give a
 * falsy value instead of an error.
 */
const idImagem = ({ imagem }: Partial<CategoriaSite>) => imagem && 'id' in imagem && imagem.id;
