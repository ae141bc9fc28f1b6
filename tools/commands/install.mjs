import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** Runs a command in the foreground and tells whether it succeeded. */
export function run(command, args, env = {}) {
  const settings = { stdio: 'inherit', env: { ...process.env, ...env } };
  return spawnSync(command, args, settings).status === 0;
}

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
 * Runs a command that makes something out of its sources, unless these are as they were when it last succeeded. `values`
 * are what else it depends on.
 */
function make({ title, stamp, sources, values = [] }, command, ...args) {
  const hash = createHash('sha256').update(JSON.stringify(values));
  for (const place of sources) addTo(hash, place);
  const state = hash.digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === state) return;
  console.log(title);
  if (!run(command, args)) process.exit(1);
  writeFileSync(stamp, state);
}

export function installPackages() {
  const plan = {
    title: 'Installing packages, which can take a few minutes',
    stamp: 'node_modules/.installed-from',
    sources: ['package-lock.json'],
  };
  const quietly = ['--no-audit', '--no-fund', '--loglevel=error'];
  // Where NODE_ENV is "production", the tools would be left out.
  make(plan, 'npm', 'ci', '--include=dev', ...quietly);
}

/** Makes the TypeScript that is not kept: that of the wire messages, and the list of the groups of texts. */
export function generateTypes() {
  const plan = {
    title: 'Making the messages',
    stamp: 'schema/generated/.made-from',
    sources: ['buf.gen.yaml', 'buf.yaml', 'package-lock.json', 'schema'],
  };
  make(plan, 'npx', 'buf', 'generate');

  const groups = readdirSync('locales/zh').map((file) => {
    const name = file.replace('.json', '');
    return `  ${name}: typeof import('../../../locales/zh/${file}');\n`;
  });
  mkdirSync('src/i18n/generated', { recursive: true });
  writeFileSync(
    'src/i18n/generated/textTables.ts',
    `/** Every group of texts, one file a group. */\nexport interface TextTables {\n${groups.join('')}}\n`,
  );
}

export function buildClient() {
  // Of the two settings files, .env.local may come and go.
  const settings = readdirSync('..').filter((file) => file.startsWith('.env'));
  const plans = ['package.json', 'package-lock.json', 'vite.config.ts', 'tools'];
  const plan = {
    title: 'Building the client',
    stamp: 'dist/.made-from',
    sources: [...settings, ...plans, 'index.html', 'locales', 'public', 'schema', 'src'],
    // They count more than the files.
    values: Object.entries(process.env)
      .filter(([name]) => name.startsWith('VITE_'))
      .sort(),
  };
  make(plan, 'npx', 'vite', 'build', '--logLevel', 'warn');
}
