// npm run dev: the app with live reload at one port, which passes the back end's calls on to its own.
import { installPackages, serve } from './setup.mjs';

installPackages();
const port = Number(process.env.PORT ?? 4400);

const backend = ['--watch', '--import', 'tsx', 'backend/main.ts'];
const app = ['node_modules/@angular/cli/bin/ng.js', 'serve', '--port', String(port)];
serve(
  [process.execPath, backend, { PORT: String(port + 1), ENDERECO: `http://localhost:${port}` }],
  [
    process.execPath,
    [...app, '--proxy-config', 'scripts/dev-proxy.mjs'],
    { BACKEND: `http://127.0.0.1:${port + 1}` },
  ],
);
