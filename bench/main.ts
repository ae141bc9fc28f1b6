import { chromium } from '@playwright/test';
import { findBrowser } from '../tools/browser.mjs';
import { measureLists } from './lists.ts';
import { measureLiveSession } from './live.ts';
import { measureStartUp } from './startUp.ts';

const browser = await chromium.launch({ executablePath: findBrowser() });
try {
  for (const measure of [measureStartUp, measureLists, measureLiveSession]) {
    for (const { what, value, goal } of await measure(browser)) {
      console.log(`${what.padEnd(72)} ${value.padStart(8)}   goal: ${goal}`);
    }
  }
} finally {
  await browser.close();
}
