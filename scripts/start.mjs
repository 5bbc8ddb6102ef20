// npm start: installs what is missing, builds the app when its sources changed, and serves everything.
import { buildApp } from './build-app.mjs';
import { installPackages, serve } from './setup.mjs';

installPackages();
await buildApp();
// The records of a large report live too long for the 16 MB that Node gives to what is new: it would look through the
// whole memory again and again.
const options = ['--max-semi-space-size=64', '--import', 'tsx'];
serve([process.execPath, [...options, 'backend/main.ts']]);
