import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';

const stamp = 'node_modules/.installed-from';

/** Runs a command in the foreground and tells whether it succeeded. */
export function run(command, args, env = {}) {
  const settings = { stdio: 'inherit', env: { ...process.env, ...env } };
  return spawnSync(command, args, settings).status === 0;
}

/** Installs the packages when they are missing or older than the lock file. */
export function installPackages() {
  const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return;
  if (!run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'])) process.exit(1);
  writeFileSync(stamp, wanted);
}

/** Makes the TypeScript of the wire messages. */
export function generateSchema() {
  if (!run('npx', ['buf', 'generate'])) process.exit(1);
}
