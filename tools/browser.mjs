import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const findOnPath = (names) => {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync);
};

/** The Chromium of this machine: a setting first, then what is on the path. Nothing means the browser tool's own. */
export const findBrowser = () =>
  process.env.CHROMIUM_PATH ?? findOnPath(['chromium', 'chromium-browser', 'google-chrome']);

/** Whether there is a Firefox, and a sound card for it that needs no machine. */
export const hasFirefox = () =>
  ['firefox-esr', 'pulseaudio'].every((name) => findOnPath([name]) !== undefined);

const isDebian = existsSync('/etc/debian_version') && process.getuid?.() === 0;

function installPackages(...packages) {
  console.log(`Installing ${packages.join(' and ')}`);
  const settings = {
    stdio: 'inherit',
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  };
  spawnSync('apt-get', ['update', '-qq'], settings);
  execFileSync(
    'apt-get',
    ['install', '-y', '-qq', '--no-install-recommends', ...packages],
    settings,
  );
}

/** Installs Firefox on Debian. Elsewhere there is one, or the journey in it is left out. */
export function installFirefox() {
  if (isDebian && !hasFirefox()) installPackages('firefox-esr', 'pulseaudio');
}

/** Installs Chromium where none is found: Debian's package, elsewhere the browser tool's own. */
export function installBrowser() {
  if (findBrowser()) return;
  if (isDebian) installPackages('chromium');
  else execFileSync('npx', ['playwright', 'install', 'chromium'], { stdio: 'inherit' });
}
