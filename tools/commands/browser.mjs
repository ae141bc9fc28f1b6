import { findOnPath, installOnDebian, isDebian } from './debian.mjs';
import { run } from './install.mjs';

/** Chromium without a user interface. Its pages need about half the resources. */
const bareBrowser = 'chromium-headless-shell';

/**
 * Returns the path of Chromium on this machine: from the environment, or else from the search path. Undefined if
 * Playwright must use its own browser.
 */
export const findBrowser = () =>
  process.env.CHROMIUM_PATH ??
  findOnPath([bareBrowser, 'chromium', 'chromium-browser', 'google-chrome']);

/**
 * Returns the environment variables for browsers. A Unicode locale lets them write files with any name. With a fake
 * time (`TEST_NOW`), each browser gets its own lock, because a browser that crashes would keep a shared one and block
 * all tests.
 */
export const browserEnvironment = () => ({
  ...process.env,
  LC_ALL: 'C.UTF-8',
  FAKETIME_SHARED: undefined,
});

/** Whether this machine has Firefox, and PulseAudio for a virtual sound card. */
export const hasFirefox = () =>
  ['firefox-esr', 'pulseaudio'].every((name) => findOnPath([name]) !== undefined);

/** Installs Firefox on Debian. On other systems the test in Firefox is skipped, unless Firefox is already there. */
export function installFirefox() {
  if (!hasFirefox()) installOnDebian('firefox-esr', 'pulseaudio');
}

/**
 * Installs Chromium if it is missing. Where the system has no package for it, as on Ubuntu, Playwright downloads its
 * own browser.
 */
function installBrowser() {
  if (process.env.CHROMIUM_PATH || findOnPath([bareBrowser])) return;
  const isInstalled = installOnDebian(bareBrowser);
  if (isInstalled || findBrowser()) return;
  // A server may also lack the libraries that Chromium needs.
  const flags = isDebian ? ['--with-deps'] : [];
  run('node_modules/playwright/cli.js', 'install', ...flags, 'chromium');
}

/** Installs a browser if there is none. Returns an error message if the browser doesn't start. */
export async function prepareBrowser() {
  installBrowser();
  const { chromium } = await import('playwright');
  try {
    const browser = await chromium.launch({ executablePath: findBrowser() });
    await browser.close();
  } catch (failure) {
    return failure.message;
  }
}
