// npm run build: the production build. What follows "--" goes to the build as it is.
import { installPackages, run } from './setup.mjs';

installPackages();
run('npx', ['--no-install', 'ng', 'build', ...process.argv.slice(2)]);
