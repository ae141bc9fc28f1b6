import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** Lets Node run a file in the foreground, as Windows starts no tool by its name, and tells whether it succeeded. */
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

/**
 * Makes something out of its sources, unless these are as they were when that last succeeded. `values` are what else it
 * depends on.
 */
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
    // A Mac and a container may see the same folder, and need other packages.
    values: [process.platform, process.arch],
  };
  // Where NODE_ENV is "production", the tools would be left out.
  const command = 'npm ci --include=dev --no-audit --no-fund --loglevel=error';
  make(plan, () => spawnSync(command, { stdio: 'inherit', shell: true }).status === 0);
}

/** Makes the TypeScript that is not kept: that of the wire messages, and the list of the groups of texts. */
export function generateTypes() {
  const plan = {
    title: 'Making the messages',
    stamp: 'schema/generated/.made-from',
    sources: ['buf.gen.yaml', 'buf.yaml', 'package-lock.json', 'schema'],
  };
  make(plan, () => run('node_modules/@bufbuild/buf/bin/buf', 'generate'));

  const groups = readdirSync('locales/zh')
    .filter((file) => file.endsWith('.json'))
    .map((file) => {
      const name = file.replace('.json', '');
      return `  ${name}: typeof import('../../../locales/zh/${file}');\n`;
    });
  const folder = 'src/i18n/generated';
  const file = `${folder}/textTables.ts`;
  const list = `/** Every group of texts, one file a group. */\nexport interface TextTables {\n${groups.join('')}}\n`;
  // Whoever starts what somebody else has installed may not write here.
  if (existsSync(file) && readFileSync(file, 'utf8') === list) return;
  mkdirSync(folder, { recursive: true });
  writeFileSync(file, list);
}

/** .env.local may lead to another service. From now on it counts no more: the environment is stronger than files. */
export const ignoreLocalSettings = () => process.loadEnvFile('.env');

/** Builds what the local service serves, or the same for another service. */
export function buildClient(folder = '.client') {
  // Of the two settings files, .env.local may come and go.
  const settings = readdirSync('.').filter((file) => file.startsWith('.env'));
  const plans = ['package.json', 'package-lock.json', 'vite.config.ts', 'tools'];
  const plan = {
    title: 'Building the client',
    stamp: `${folder}/.made-from`,
    sources: [...settings, ...plans, 'index.html', 'locales', 'public', 'schema', 'src'],
    // They count more than the files.
    values: Object.entries(process.env)
      .filter(([name]) => name.startsWith('VITE_'))
      .sort(),
  };
  const args = ['build', '--outDir', folder, '--logLevel', 'warn'];
  make(plan, () => run('node_modules/vite/bin/vite.js', ...args));
}
