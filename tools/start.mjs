// `npm start` installs and builds what is missing and serves it; with --dev the client is served from its sources.
import { spawn } from 'node:child_process';
import { existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { generateSchema, installPackages, run } from './install.mjs';

const sources = [
  'index.html',
  'locales',
  'package-lock.json',
  'public',
  'schema',
  'src',
  'vite.config.ts',
];

/** When a file, or anything inside a folder, last changed. */
function changedAt(place) {
  if (!existsSync(place)) return 0;
  const { mtimeMs } = statSync(place);
  if (!statSync(place).isDirectory()) return mtimeMs;
  const inside = readdirSync(place).filter((name) => name !== 'generated');
  return Math.max(mtimeMs, ...inside.map((name) => changedAt(join(place, name))));
}

const flags = process.argv.slice(2);
installPackages();
generateSchema();
if (
  !flags.includes('--dev') &&
  changedAt('dist/index.html') < Math.max(...sources.map(changedAt))
) {
  if (!run('npx', ['vite', 'build', '--logLevel', 'warn'])) process.exit(1);
}

const service = spawn(process.execPath, ['--import', 'tsx', 'service/main.ts', ...flags], {
  stdio: 'inherit',
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => service.kill(signal));
service.on('exit', (code) => process.exit(code ?? 1));
