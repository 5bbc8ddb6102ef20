import type { Timestamp } from 'firebase/firestore';
import type { Arquivo } from '../core/files/arquivo.model';
import type { Imagem } from '../core/files/imagem.model';

/** As the image field holds it until the page is saved. */
type Foto = Imagem | Arquivo | null;

export interface ItemConteudoSite {
  /** One of `OpcoesIcones`. */
  icone: string;
  titulo: string;
  descricao: string;
}

interface AreaSite {
  titulo: string | null;
  descricao: string | null;
}
interface AreaComItens extends AreaSite {
  itens: ItemConteudoSite[] | null;
}
interface AreaComImagem extends AreaSite {
  imagem: Foto;
}

/** The general settings of the public site: document "/site/tarvo/configuracoes/geral". */
export interface ConteudoSite {
  whatsapp: string | null;
  email: string | null;
  cidade: string | null;
  links: Record<'facebook' | 'instagram' | 'web' | 'googleplay' | 'appstore', string | null>;
  vantagens: ItemConteudoSite[] | null;
  areas: {
    funcionalidades: AreaComItens;
    categorias: AreaSite;
    parceiros: AreaSite;
    maisVantagens: AreaComItens;
  };
}

/** The page of one kind of business on the public site. */
export interface CategoriaSite {
  /** Its part of the address. */
  id: string;
  nome: string;
  imagem: Foto;
  cor: string;
  areas: {
    cabecalho: { imagem: Foto; titulo: string | null };
    app: AreaComImagem;
    parceiro: AreaComImagem;
    funcionalidades: AreaComItens;
  };
  ordem?: number | null;
}

export interface DepoimentoSite {
  id: string;
  dataCadastro?: Timestamp;
  foto: Foto;
  nome: string;
  empresa: string;
  mensagem: string;
  estrelas: number;
  ordem?: number | null;
}

/** Left by a visitor of the public site. */
export interface ContatoSite {
  id: string;
  nome?: string | null;
  ordem?: number | null;
}
