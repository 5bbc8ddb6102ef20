import type { ProjetoFirebase } from '../../core/identity/auth.actions';

/** An installed phone app: the establishment it belongs to, its colours and where it signs people in. */
export interface EstabelecimentoApp {
  pacote: string;
  /** Empty for the app that lists all establishments. */
  id: string;
  /** Colour theme, as style-sheet text. */
  coresDesign?: string;
  /** Key of the sign-in project. Without an entry of its own it is the main project. */
  projeto: string;
}

/** What the page defines before the app starts. */
interface PaginaHospedeira {
  ESTABELECIMENTOS?: Record<string, EstabelecimentoApp>;
  AUTH?: Record<string, ProjetoFirebase>;
  /** The one establishment that this page is for. */
  ESTABELECIMENTO?: string;
}

const pagina = globalThis as PaginaHospedeira;

export const obterEstabelecimentoFixo = (): string | null => pagina.ESTABELECIMENTO || null;

export const obterEstabelecimentoApp = (pacote: string) => linha(pagina.ESTABELECIMENTOS, pacote);

export const obterProjetoLogin = (projeto: string) => linha(pagina.AUTH, projeto);

function linha<T>(tabela: Record<string, T> | undefined, chave: string): T | null {
  return tabela && Object.hasOwn(tabela, chave) ? tabela[chave] : null;
}
