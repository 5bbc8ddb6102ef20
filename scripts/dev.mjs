// npm run dev: the app with live reload at one port, which passes the back end's calls on to its own.
import { spawn } from 'node:child_process';
import { installPackages, root, run } from './setup.mjs';

installPackages();
const port = Number(process.env.PORT ?? 4400);
const backend = spawn(process.execPath, ['--watch', '--import', 'tsx', 'backend/main.ts'], {
  cwd: root,
  stdio: 'inherit',
  env: { ...process.env, PORT: String(port + 1) },
});
process.on('exit', () => backend.kill());
run('npx', ['ng', 'serve', '--port', String(port), '--proxy-config', 'scripts/dev-proxy.mjs'], {
  BACKEND: `http://127.0.0.1:${port + 1}`,
});
