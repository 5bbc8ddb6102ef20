/** The kinds of file that the app takes, by their extension. */
const TiposExtensao: ReadonlyMap<string, string> = new Map([
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['pdf', 'application/pdf'],
  ['zip', 'application/zip'],
  ['mp4', 'video/mp4'],
  ['mov', 'video/quicktime'],
  ['wmv', 'video/x-ms-wmv'],
  ['avi', 'video/x-msvideo'],
  ['flv', 'video/x-flv'],
]);

/** The kind of a picture, from its data address, its path or its format's name; throws for one that is not taken. */
export function mimeTypeImagem(endereco: string): string {
  const formato = tipoDoEndereco(endereco)?.replace(/^image\//, '') ?? extensao(endereco);
  const mimeType = TiposExtensao.get(formato.toLowerCase());
  if (!mimeType?.startsWith('image/')) {
    throw new Error(`Formato de imagem não suportado '${formato}'!`);
  }
  return mimeType;
}

/** The kind of an attachment, from its data address, its path or the kind itself; throws for one that is not taken. */
export function mimeTypeAnexo(endereco: string): string {
  const formato = tipoDoEndereco(endereco) ?? extensao(endereco);
  const mimeType = TiposExtensao.get(formato.toLowerCase()) ?? formato;
  if (![...TiposExtensao.values()].includes(mimeType)) {
    throw new Error(`Formato de arquivo não suportado '${formato}'!`);
  }
  return mimeType;
}

/** Only the head of a data address is read: its content may have many megabytes. */
function tipoDoEndereco(endereco: string): string | undefined {
  return endereco.startsWith('data:') ? endereco.slice(5, endereco.search(/[;,]/)) : undefined;
}

const extensao = (caminho: string) => caminho.slice(caminho.lastIndexOf('.') + 1);
