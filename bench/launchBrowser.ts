import { type Browser, chromium } from '@playwright/test';
import { findBrowser } from '../tools/commands/browser.mjs';

/** Launches a browser with a fake microphone that beeps. */
export const launchBrowser = (...more: string[]): Promise<Browser> =>
  chromium.launch({
    executablePath: findBrowser(),
    args: ['--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream', ...more],
  });
