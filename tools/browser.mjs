import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const findOnPath = (names) => {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync);
};

/** Chromium without the windows, menus and bars around its pages: each page costs half as much. */
const bareBrowser = 'chromium-headless-shell';

/** The Chromium of this machine: a setting first, then what is on the path. Nothing means the browser tool's own. */
export const findBrowser = () =>
  process.env.CHROMIUM_PATH ??
  findOnPath([bareBrowser, 'chromium', 'chromium-browser', 'google-chrome']);

/** Whether there is a Firefox, and a sound card for it that needs no machine. */
export const hasFirefox = () =>
  ['firefox-esr', 'pulseaudio'].every((name) => findOnPath([name]) !== undefined);

const isDebian = existsSync('/etc/debian_version') && process.getuid?.() === 0;

/** Tells whether it succeeded: a machine may be cut off, or call its packages otherwise. */
function installPackages(...packages) {
  console.log(`Installing ${packages.join(' and ')}`);
  const apt = (...args) =>
    spawnSync('apt-get', ['-qq', '-o', 'Acquire::http::Timeout=10', ...args], {
      stdio: 'inherit',
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    }).status === 0;
  apt('update');
  return apt('install', '-y', '--no-install-recommends', ...packages);
}

/** Installs Firefox on Debian. Where there is none, the journey in it is left out. */
export function installFirefox() {
  if (isDebian && !hasFirefox()) installPackages('firefox-esr', 'pulseaudio');
}

/** Installs Chromium on Debian. Elsewhere there is one, or the browser tool brings its own. */
export function installBrowser() {
  if (process.env.CHROMIUM_PATH || findOnPath([bareBrowser])) return;
  const isInstalled = isDebian && installPackages(bareBrowser);
  if (!isInstalled && !findBrowser())
    execFileSync('npx', ['playwright', 'install', 'chromium'], { stdio: 'inherit' });
}
