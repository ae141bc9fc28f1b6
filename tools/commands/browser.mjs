import { findOnPath, installOnDebian, isDebian } from './debian.mjs';
import { run } from './install.mjs';

/** Chromium without the windows, menus and bars around its pages: each page costs half as much. */
const bareBrowser = 'chromium-headless-shell';

/** The Chromium of this machine: a setting first, then what is on the path. Nothing means the browser tool's own. */
export const findBrowser = () =>
  process.env.CHROMIUM_PATH ??
  findOnPath([bareBrowser, 'chromium', 'chromium-browser', 'google-chrome']);

/**
 * What browsers know of the machine. They write files by any name only where that speaks Unicode. Where TEST_NOW moves
 * the time, each has a lock of its own: one that crashes would keep that of all tests, which then stand still.
 */
export const browserEnvironment = () => ({
  ...process.env,
  LC_ALL: 'C.UTF-8',
  FAKETIME_SHARED: undefined,
});

/** Whether there is a Firefox, and a sound card for it that needs no machine. */
export const hasFirefox = () =>
  ['firefox-esr', 'pulseaudio'].every((name) => findOnPath([name]) !== undefined);

/** Installs Firefox on Debian. Where there is none, the journey in it is left out. */
export function installFirefox() {
  if (!hasFirefox()) installOnDebian('firefox-esr', 'pulseaudio');
}

/** Installs Chromium on Debian. Elsewhere there is one, or the browser tool brings its own: Ubuntu has no such package. */
function installBrowser() {
  if (process.env.CHROMIUM_PATH || findOnPath([bareBrowser])) return;
  const isInstalled = installOnDebian(bareBrowser);
  if (isInstalled || findBrowser()) return;
  // On a server, its libraries are missing as well.
  const flags = isDebian ? ['--with-deps'] : [];
  run('node_modules/playwright/cli.js', 'install', ...flags, 'chromium');
}

/** Installs a browser where there is none, and tells why it does not start, if so. */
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
