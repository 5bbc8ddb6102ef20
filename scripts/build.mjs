// npm run build: the production build. What follows "--" goes to the build as it is.
import { ngBuild } from './ng-build.mjs';
import { installPackages } from './setup.mjs';

installPackages();
const options = process.argv.slice(2);
const local = options.some((option) => /\b(local|gallery)\b/.test(option));
if (!local) await requireSettings();
await ngBuild(...options);

/** Without them the app opens, but reaches no server and blames the user's connection. */
async function requireSettings() {
  const { tsImport } = await import('tsx/esm/api');
  const { ambiente } = await tsImport('../src/environments/ambiente.ts', import.meta.url);
  const { api, firebase } = ambiente;
  const { apiKey, projectId, storageBucket } = firebase;
  const needed = {
    api,
    'firebase.apiKey': apiKey,
    'firebase.projectId': projectId,
    'firebase.storageBucket': storageBucket,
  };
  const missing = Object.keys(needed).filter((name) => !needed[name]);
  if (!missing.length) return;
  console.error(`
src/environments/ambiente.ts lacks values of your project: ${missing.join(', ')}.
Fill them in, or run "npm start": it needs none, as it serves the app with a back end of its own.
`);
  process.exit(1);
}
