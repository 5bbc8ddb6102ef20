/** Runs one task at a time under a name, in all tabs of the app together where the browser can tell them of each other. */
export async function comTrava<T>(nome: string, tarefa: () => Promise<T>): Promise<T> {
  let iniciada = false;
  const iniciar = () => {
    iniciada = true;
    return tarefa();
  };
  try {
    return await navigator.locks.request(nome, iniciar);
  } catch (erro) {
    if (iniciada) throw erro;
    // Pages on an unsafe address have no locks, and a browser that blocks all cookies refuses them.
    return naPagina(nome, tarefa);
  }
}

const ultimas = new Map<string, Promise<unknown>>();

function naPagina<T>(nome: string, tarefa: () => Promise<T>): Promise<T> {
  const vez = (ultimas.get(nome) ?? Promise.resolve()).then(tarefa, tarefa);
  ultimas.set(nome, vez);
  return vez;
}
