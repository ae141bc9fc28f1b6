import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** Runs a file with Node, and returns whether it succeeded. On Windows, a tool can't be started by its name. */
export const run = (file, ...args) =>
  spawnSync(process.execPath, [file, ...args], { stdio: 'inherit' }).status === 0;

function addTo(hash, place) {
  if (!statSync(place).isDirectory()) {
    hash.update(readFileSync(place));
    return;
  }
  for (const name of readdirSync(place).filter((each) => each !== 'generated')) {
    hash.update(name);
    addTo(hash, join(place, name));
  }
}

/** Runs `work`, unless its sources and `values` are the same as after its last success. */
function make({ title, stamp, sources, values = [] }, work) {
  const hash = createHash('sha256').update(JSON.stringify(values));
  for (const place of sources) addTo(hash, place);
  const state = hash.digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === state) return;
  console.log(title);
  if (!work()) process.exit(1);
  writeFileSync(stamp, state);
}

export function installPackages() {
  const plan = {
    title: 'Installing packages, which can take a few minutes',
    stamp: 'node_modules/.installed-from',
    sources: ['package-lock.json'],
    // A Mac and a container may share this folder, but need different packages.
    values: [process.platform, process.arch],
  };
  // Without `--include=dev`, npm would leave out the tools if `NODE_ENV` is "production".
  const command = 'npm ci --include=dev --no-audit --no-fund --loglevel=error';
  make(plan, () => spawnSync(command, { stdio: 'inherit', shell: true }).status === 0);
}

/** Generates the TypeScript code of the messages, which is not in the repository. */
export function generateTypes() {
  const plan = {
    title: 'Generating the messages',
    stamp: 'schema/generated/.made-from',
    sources: ['buf.gen.yaml', 'buf.yaml', 'package-lock.json', 'schema'],
  };
  make(plan, () => run('node_modules/@bufbuild/buf/bin/buf', 'generate'));
}

/**
 * Ignores `.env.local`, which may select another service. Environment variables override every file, so this loads
 * `.env` into the environment.
 */
export const ignoreLocalSettings = () => process.loadEnvFile('.env');

/** Builds the client into a folder. The local service serves the client from the default folder. */
export function buildClient(folder = '.client') {
  // `.env.local` is optional, so find out which of the settings files exist.
  const settings = readdirSync('.').filter((file) => file.startsWith('.env'));
  const plans = ['package.json', 'package-lock.json', 'vite.config.ts', 'tools'];
  const plan = {
    title: 'Building the client',
    stamp: `${folder}/.made-from`,
    sources: [...settings, ...plans, 'index.html', 'locales', 'public', 'schema', 'src'],
    // Environment variables override the settings files.
    values: Object.entries(process.env)
      .filter(([name]) => name.startsWith('VITE_'))
      .sort(),
  };
  const args = ['build', '--outDir', folder, '--logLevel', 'warn'];
  make(plan, () => run('node_modules/vite/bin/vite.js', ...args));
}
