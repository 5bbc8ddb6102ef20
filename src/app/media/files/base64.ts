/** The whole file as a data address. */
export function lerBase64(arquivo: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const leitor = new FileReader();
    leitor.onload = () => resolve(leitor.result as string);
    leitor.onerror = () => reject(new Error('Não foi possível ler o arquivo!'));
    leitor.readAsDataURL(arquivo);
  });
}
