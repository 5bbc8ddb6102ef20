/** A picked file that is not stored yet. It holds `base64` or `local`, never both. */
export interface Arquivo {
  mimeType: string;
  /** The file's own name; pictures from the camera have none. */
  nome?: string;
  /** The whole file as a data address. */
  base64?: string;
  /** Path of a file that stayed on the device. */
  local?: string;
  /** The address under which the page shows the device file. */
  url?: string;
  extras?: ExtrasArquivo | null;
}

/** What the owner of a picture asks of its keeping. */
export interface ExtrasArquivo {
  /** The establishment's own bucket, for payment proofs and clinical pictures. */
  bucketAmazonS3?: string;
}

/** Tells a new file from the reference of a stored one. */
export function ehArquivoNovo(valor: object): valor is Arquivo {
  const { base64, local } = valor as Arquivo;
  return Boolean(base64 || local);
}

/** Splits a device path into its folder and its name, without what follows a "?". */
export function obterPastaArquivo(caminho: string): { local: string; pasta: string; nome: string } {
  const local = caminho.split('?')[0];
  const inicioNome = local.lastIndexOf('/') + 1;
  return { local, pasta: local.slice(0, inicioNome), nome: local.slice(inicioNome) };
}

/** Where a new file is stored: below its owner, under an id of its own. */
export function caminhoNovoArquivo(
  doc: string,
  id: string,
  arquivo: Arquivo,
  extensao: '.jpeg' | '.pdf',
): string {
  const nome = arquivo.local ? obterPastaArquivo(arquivo.local).nome : arquivo.nome;
  return nome ? `${doc}/${id}_${nome}` : `${doc}/${id}${extensao}`;
}
