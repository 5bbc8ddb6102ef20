import type { Timestamp } from 'firebase/firestore';
import type { TipoDoc } from '../core/enums/estabelecimento';
import type { SituacaoNota } from '../core/enums/nfce';

/** A consumer's tax invoice; written by the server only. */
export interface NotaFiscalConsumidor {
  id: string;
  data: Timestamp;
  situacao: SituacaoNota;
  info?: {
    numero?: string | number | null;
    serie?: string | number | null;
    /** What the tax authority says. */
    mensagemSefaz?: string | null;
    /** The invoice as a page to print. */
    htmlDanfe?: string | null;
  } | null;
}

/** Who the invoice is made out to. */
export interface DocumentoNota {
  tipo: TipoDoc | null;
  nome?: string | null;
  numero?: string | null;
}

/** Document "restaurante/nfce" below the establishment. The tokens are for who edits them, and for no log. */
export interface ConfigNfce {
  cnpj?: string | null;
  naturezaOperacao?: string | null;
  focusNFe?: { tokenProducao?: string | null; tokenHomologacao?: string | null } | null;
  transportador?: {
    nome?: string | null;
    tipoDocumento?: TipoDoc | null;
    numeroDocumento?: string | null;
    instricaoEstadual?: string | null;
    endereco?: string | null;
    municipio?: string | null;
    uf?: string | null;
  } | null;
}
