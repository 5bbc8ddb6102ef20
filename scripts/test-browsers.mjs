// npm run test:browsers: short roads through the app in Firefox and in WebKit, of which Safari is made.
import { buildApp } from './build-app.mjs';
import { browser, installPackages, run } from './setup.mjs';

installPackages();
await buildApp();
run('npx', ['--no-install', 'playwright', 'test', '-c', 'playwright.browsers.config.ts'], {
  FIREFOX_BIN: browser('Firefox'),
  WEBKIT_DRIVER: browser('WebKit'),
  TZ: 'UTC',
});
