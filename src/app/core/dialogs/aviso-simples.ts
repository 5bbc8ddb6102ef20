const DURACAO = 6_000;

/** Says something without the framework's dialogs, which may be just what the network did not bring. Ends once it is gone. */
export async function avisoSimples(mensagem: string): Promise<void> {
  const aviso = document.createElement('p');
  aviso.className = 'aviso-simples';
  aviso.role = 'alert';
  document.body.append(aviso);
  // A screen reader tells what changes in it, not with what it came.
  aviso.textContent = mensagem;
  await new Promise((resolve) => {
    aviso.addEventListener('click', resolve);
    setTimeout(resolve, DURACAO);
  });
  aviso.remove();
}
