// `npm start` installs and builds what is missing, and starts the local service. With --dev, the client is served from
// its sources.
import { spawn } from 'node:child_process';
import { parseArgs } from 'node:util';
import { expectUnlocked } from '../../service/core/folderLock.mjs';
import { buildClient, generateTypes, ignoreLocalSettings, installPackages } from './install.mjs';

const flags = process.argv.slice(2);
const options = { data: { type: 'string', default: '.data' } };
const { data } = parseArgs({ args: flags, options, strict: false }).values;
// Check this before the build. A service that is already running would serve the new client, but may not support it.
await expectUnlocked(data).catch(({ message }) => {
  console.error(message);
  process.exit(1);
});
ignoreLocalSettings();
installPackages();
generateTypes();
const isDevelopment = flags.includes('--dev');
if (!isDevelopment) buildClient();

// In development, the service restarts when its files change. The browser reloads changed files of the client by
// itself.
const unwatched = ['src', 'locales'].map((folder) => `--exclude=${folder}/**`);
const runner = isDevelopment
  ? ['node_modules/tsx/dist/cli.mjs', 'watch', '--clear-screen=false', ...unwatched]
  : ['--import', 'tsx'];
const service = spawn(process.execPath, [...runner, 'service/main.ts', ...flags], {
  stdio: 'inherit',
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => service.kill(signal));
service.on('exit', (code) => process.exit(code ?? 1));
