import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

export const findOnPath = (names) => {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync);
};

/** Whether packages can be installed here with apt-get. */
export const isDebian = existsSync('/etc/debian_version') && process.getuid?.() === 0;

/** Installs packages where Debian lets us, and tells whether they are there: a machine may be cut off. */
export function installOnDebian(...packages) {
  if (!isDebian) return false;
  console.log(`Installing ${packages.join(' and ')}`);
  const apt = (...args) =>
    spawnSync('apt-get', ['-qq', '-o', 'Acquire::http::Timeout=10', ...args], {
      stdio: 'inherit',
      // At another moment than the true one, lists of packages are out of date.
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive', LD_PRELOAD: '' },
    }).status === 0;
  apt('update');
  return apt('install', '-y', '--no-install-recommends', ...packages);
}
