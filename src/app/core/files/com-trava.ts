/** Runs one task at a time under a name, in all tabs of the app together. */
export async function comTrava<T>(nome: string, tarefa: () => Promise<T>): Promise<T> {
  // Only pages on a safe address have locks; the others keep the order within the page.
  return navigator.locks ? await navigator.locks.request(nome, tarefa) : naPagina(nome, tarefa);
}

const ultimas = new Map<string, Promise<unknown>>();

function naPagina<T>(nome: string, tarefa: () => Promise<T>): Promise<T> {
  const vez = (ultimas.get(nome) ?? Promise.resolve()).then(tarefa, tarefa);
  ultimas.set(nome, vez);
  return vez;
}
