/*
 * Runs a single benchmark from the command line: the first argument names a module in this folder,
 * the second its exported function, whose results are printed.
 */
import { chromium } from '@playwright/test';
import { findBrowser } from '../tools/browser.mjs';
const name = process.argv[2]!;
const fn = process.argv[3]!;
const m = await import(`./${name}.ts`);
const browser = await chromium.launch({
  executablePath: findBrowser(),
  args: ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream'],
});
try {
  for (const r of await m[fn](browser)) console.log(r.what, '|', r.value, '|', r.goal);
} finally {
  await browser.close();
}
