/*
 * Runs a table of addresses, file names and bare kinds through the two functions that find a MIME
 * type. For 'exame.final.PDF' the last dot counts and capitals do not, giving 'application/pdf'.
 */
import { mimeTypeAnexo, mimeTypeImagem } from './mime-types';

it.each([
  [mimeTypeImagem, 'data:image/jpg;base64,AA==', 'image/jpeg'],
  [mimeTypeImagem, 'file:///fotos/IMG.1.PNG', 'image/png'],
  [mimeTypeImagem, 'jpeg', 'image/jpeg'],
  [mimeTypeImagem, 'data:image/gif;base64,AA==', "Formato de imagem não suportado 'gif'!"],
  [mimeTypeImagem, 'exame.pdf', "Formato de imagem não suportado 'pdf'!"],
  [mimeTypeAnexo, 'exame.final.PDF', 'application/pdf'],
  [mimeTypeAnexo, 'video/quicktime', 'video/quicktime'],
  [mimeTypeAnexo, 'data:video/mp4;base64,AA==', 'video/mp4'],
  [mimeTypeAnexo, 'data:image/gif;base64,AA==', "Formato de arquivo não suportado 'image/gif'!"],
  // The message names the kind, not the whole content.
  [
    mimeTypeAnexo,
    'data:image/svg+xml;base64,AA==',
    "Formato de arquivo não suportado 'image/svg+xml'!",
  ],
])('%o of %s', (mimeType, endereco, esperado) => {
  // Holds the returned type or the message of the thrown error, so accepted and refused kinds
  // share one table.
  let resultado: string;
  try {
    resultado = mimeType(endereco);
  } catch (erro) {
    resultado = (erro as Error).message;
  }
  expect(resultado).toBe(esperado);
});
