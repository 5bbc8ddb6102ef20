/**
 * Reference of a stored picture: records keep it, and "/imagens/" holds the same under its id.
 * The address is there once the picture has arrived; the server copies it into the owner.
 */
export interface Imagem {
  id: string;
  /** Path of the owning document. */
  doc: string;
  /** Path in the file storage. */
  caminho: string;
  url?: string | null;
  mimeType?: string | null;
  bucketAmazonS3?: string;
  comprimida?: boolean;
}

/** Reference of a stored attachment, kept the same way below "/anexos/". */
export interface Anexo {
  id: string;
  doc: string;
  caminho: string;
  url?: string | null;
  mimeType?: string | null;
}
