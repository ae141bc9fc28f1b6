import { chromium } from '@playwright/test';
import { findBrowser } from '../tools/browser.mjs';
import { measureStartUp } from './startUp.ts';

const browser = await chromium.launch({ executablePath: findBrowser() });
try {
  for (const { what, value, goal } of await measureStartUp(browser)) {
    console.log(`${what.padEnd(72)} ${value.padStart(8)}   goal: ${goal}`);
  }
} finally {
  await browser.close();
}
