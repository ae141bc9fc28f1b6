import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

export const findOnPath = (names) => {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync);
};

/** Whether this script can install packages with `apt-get`. */
export const isDebian = existsSync('/etc/debian_version') && process.getuid?.() === 0;

/** Installs packages with `apt-get`. Returns whether they are installed, as the machine may have no network. */
export function installOnDebian(...packages) {
  if (!isDebian) return false;
  console.log(`Installing ${packages.join(' and ')}`);
  const apt = (...args) =>
    spawnSync('apt-get', ['-qq', '-o', 'Acquire::http::Timeout=10', ...args], {
      stdio: 'inherit',
      // Turn off the fake time. Otherwise, `apt-get` would reject its package lists as outdated.
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive', LD_PRELOAD: '' },
    }).status === 0;
  apt('update');
  return apt('install', '-y', '--no-install-recommends', ...packages);
}
