/*
 * Starts Chromium from the path in `CHROME_BIN`, or else from `/usr/bin/chromium`.
 */
import { chromium } from '@playwright/test';

export const executablePath = process.env.CHROME_BIN ?? '/usr/bin/chromium';

export const openBrowser = () => chromium.launch({ executablePath });
