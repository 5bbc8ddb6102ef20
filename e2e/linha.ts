import { createServer, request, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from '@playwright/test';

type Estado =
  | 'viva'
  /** Nothing comes through, in either direction, and nobody is told. */
  | 'muda'
  /** Connections break, and new ones too. */
  | 'cortada'
  /** The server gets what is sent, and its answers are lost. */
  | 'semResposta';

/** All others are for the app's own files, which a phone has. */
const PARA_O_SERVIDOR =
  /^\/(google\.firestore|v1\/|v0\/|identitytoolkit|securetoken|api\/|executarFuncao)/;

/** A line to the local back end that can die while the browser still has a network. */
export async function abrirLinha(servidor: string) {
  let estado: Estado = 'viva';
  let retidos: (() => void)[] = [];
  const abertas = new Set<ServerResponse>();
  const passar = (parte: () => void) => void (estado === 'muda' ? retidos.push(parte) : parte());

  const proxy = createServer((pedido, resposta) => {
    const { method, headers, url } = pedido;
    const daLinha = PARA_O_SERVIDOR.test(url!);
    const levar = daLinha ? passar : (parte: () => void) => parte();
    if (daLinha) abertas.add(resposta);
    if (daLinha && estado === 'cortada') return void resposta.destroy();
    levar(() => {
      const ida = request(new URL(url!, servidor), { method, headers }, (volta) => {
        if (daLinha && estado === 'semResposta') return void resposta.destroy();
        levar(() => resposta.writeHead(volta.statusCode!, volta.headers).flushHeaders());
        volta.on('data', (parte) => levar(() => resposta.write(parte)));
        volta.on('end', () => levar(() => resposta.end()));
        volta.on('error', () => resposta.destroy());
      });
      ida.on('error', () => resposta.destroy());
      resposta.on('close', () => {
        abertas.delete(resposta);
        ida.destroy();
      });
      pedido.pipe(ida);
    });
  });
  await new Promise<void>((resolve) => proxy.listen(0, '127.0.0.1', resolve));
  return {
    endereco: `http://localhost:${(proxy.address() as AddressInfo).port}`,
    /**
     * A browser opens six connections to an address: the silent ones would keep it from the app's own files. What the
     * database client asks of other hosts to learn whether there is a network may fail.
     */
    guardarApp: (page: Page) =>
      page.route(
        ({ hostname, pathname }) => hostname === 'localhost' && !PARA_O_SERVIDOR.test(pathname),
        async (rota) => rota.fulfill({ response: await rota.fetch() }),
      ),
    mudar(novo: Estado) {
      estado = novo;
      if (novo === 'cortada') for (const resposta of abertas) resposta.destroy();
      if (novo === 'muda') return;
      const partes = retidos;
      retidos = [];
      for (const parte of partes) parte();
    },
    fechar() {
      proxy.close();
      proxy.closeAllConnections();
    },
  };
}
