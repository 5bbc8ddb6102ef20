// npm start: installs what is missing, builds the app when its sources changed, and serves everything.
import { buildApp } from './build-app.mjs';
import { installPackages, serve } from './setup.mjs';

installPackages();
await buildApp();
serve([process.execPath, ['--import', 'tsx', 'backend/main.ts']]);
