import type { ExtrasArquivo } from './arquivo.model';

/** A file on its way to the storage. */
export interface ArquivoEnvio {
  id: string;
  doc: string;
  caminho: string;
  mimeType?: string | null;
  /** Path of a device file, or the content itself as a data address. */
  local?: string;
  base64?: string;
  extras?: ExtrasArquivo | null;
  /** Id of a file on its way for another owner, whose address this one gets too. It has no content of its own. */
  origem?: string;
}

export interface ItemUpload {
  tipo: 'imagem' | 'anexo';
  arquivo: ArquivoEnvio;
}

/** What the shell gets to know of a file that has arrived. */
export interface ResultadoUpload {
  id: string;
  doc: string;
  caminho: string;
  url: string;
  mimeType: string | null;
  extras: ExtrasArquivo | null;
}

export class AdicionarArquivo {
  static readonly type = '[Upload/Arquivo] Adicionar arquivo para upload]';
  constructor(readonly payload: ItemUpload) {}
}

/** Takes the very record of a queued entry; an equal one removes nothing. */
export class RemoverArquivo {
  static readonly type = '[Upload/Arquivo] Remover arquivo da fila upload]';
  constructor(readonly payload: ArquivoEnvio) {}
}

export class RealizarUpload {
  static readonly type = '[Upload/Arquivo] Realizar upload]';
}
