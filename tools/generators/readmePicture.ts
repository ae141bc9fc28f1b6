/**
 * `npm run picture` takes the screenshot for the README: a sample recording, with its summary beside its transcript.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { JourneyService } from '../../journeys/support/service.ts';
import { browserEnvironment, findBrowser } from '../commands/browser.mjs';
import { buildClient } from '../commands/install.mjs';

buildClient();
const data = await mkdtemp(join(tmpdir(), 'vorlane-picture-'));
const service = new JourneyService(data);
await service.start();

// Use the fonts of the packages, so that the picture looks the same on every machine.
process.env.FONTCONFIG_FILE = join(import.meta.dirname, '../plugins/fonts.conf');
const browser = await chromium.launch({
  executablePath: findBrowser(),
  env: browserEnvironment(),
});
const page = await browser.newPage({
  locale: 'en-US',
  // A small window at a large scale, so that the text is readable at the width of a README.
  viewport: { width: 1200, height: 750 },
  deviceScaleFactor: 4 / 3,
});
await service.signIn(page);
await page.getByRole('link', { name: 'Why reservations get abandoned' }).click();
await page.getByRole('button', { name: 'Collapse sidebar' }).click();
await page.getByRole('button', { name: 'Open in review pane' }).click();
await page.getByRole('heading', { name: 'Transcript' }).waitFor();
await page.getByRole('img', { name: /^Parts of the day/ }).waitFor();
// Make room for the decisions and tasks.
await page.getByRole('button', { name: 'At a glance', exact: true }).click();
// Move the pointer away from the buttons, so that no tooltip is shown.
await page.mouse.move(0, 0);
await page.waitForLoadState('networkidle');
await page.screenshot({ path: join(import.meta.dirname, 'readmePicture.png') });

await browser.close();
await service.stop();
await rm(data, { recursive: true });
