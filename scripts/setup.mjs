// Brings a fresh machine to where the other scripts can run. Node's own modules only.
import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = join(dirname(fileURLToPath(import.meta.url)), '..');

/** Runs a command in the project's folder with its output shown; ends the script when it fails. */
export function run(command, args, env = {}) {
  const { status } = spawnSync(command, args, {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, ...env },
  });
  if (status !== 0) process.exit(status ?? 1);
}

/** Runs commands side by side, each with an environment of its own, until one ends or the script is stopped. */
export function serve(...commands) {
  const running = commands.map(([command, args, env = {}]) =>
    spawn(command, args, { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } }),
  );
  const stop = () => running.forEach((child) => child.kill());
  for (const child of running) {
    child.on('exit', (code) => {
      process.exitCode ??= code ?? 0;
      stop();
    });
  }
  // The terminal tells the commands too; nobody else does.
  process.on('SIGINT', () => undefined);
  process.on('SIGTERM', stop).on('SIGHUP', stop);
  // npm that is stopped leaves its scripts running, and they would keep the port.
  const parent = process.ppid;
  if (process.env.npm_lifecycle_event) {
    setInterval(() => process.ppid !== parent && stop(), 500).unref();
  }
}

const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Tarvo needs Node 20.19 or newer; this is ${process.versions.node}.`);
  process.exit(1);
}

/** Installs the packages unless all that the lock file names are there, in its versions. */
export function installPackages() {
  const packages = (file) => JSON.parse(readFileSync(join(root, file), 'utf8')).packages;
  const hidden = 'node_modules/.package-lock.json';
  const installed = existsSync(join(root, hidden)) ? packages(hidden) : {};
  const missing = Object.entries(packages('package-lock.json')).some(
    ([path, wanted]) =>
      path !== '' &&
      !wanted.optional &&
      // A copy of the folder may be incomplete.
      (installed[path]?.version !== wanted.version || !existsSync(join(root, path))),
  );
  if (!missing) return;
  console.log('Installing packages...');
  run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error']);
}

const inPath = (name) => {
  const found = spawnSync('sh', ['-c', `command -v ${name}`], { encoding: 'utf8' });
  return found.status === 0 ? found.stdout.trim() : null;
};

const BROWSERS = {
  Chromium: {
    setting: 'CHROME_BIN',
    names: ['chromium', 'chromium-browser', 'google-chrome'],
    packages: 'chromium',
  },
  Firefox: { setting: 'FIREFOX_BIN', names: ['firefox-esr', 'firefox'], packages: 'firefox-esr' },
  // What Safari is made of; the tests speak to its driver.
  WebKit: {
    setting: 'WEBKIT_DRIVER',
    names: ['WebKitWebDriver'],
    packages: 'webkit2gtk-driver xvfb',
  },
};

/** The path of a browser for the tests: its setting, or what is installed; as root on Debian it is installed. */
export function browser(name) {
  const { setting, names, packages } = BROWSERS[name];
  const found = () => process.env[setting] || names.map(inPath).find(Boolean);
  if (found()) return found();
  const command = `apt-get update && apt-get install -y ${packages}`;
  if (process.getuid?.() === 0 && inPath('apt-get')) {
    console.log(`Installing ${name} for the tests...`);
    execFileSync('sh', ['-c', `(${command}) >/dev/null`], {
      stdio: 'inherit',
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    });
    if (found()) return found();
  }
  console.error(
    `The tests need ${name}. Install it (Debian: sudo sh -c '${command}') or name it in ${setting}.`,
  );
  process.exit(1);
}
