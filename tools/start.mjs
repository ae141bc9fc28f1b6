// `npm start` installs and builds what is missing and serves it; with --dev the client is served from its sources.
import { spawn } from 'node:child_process';
import { buildClient, generateTypes, installPackages } from './install.mjs';

const flags = process.argv.slice(2);
installPackages();
generateTypes();
if (!flags.includes('--dev')) buildClient();

const service = spawn(process.execPath, ['--import', 'tsx', 'service/main.ts', ...flags], {
  stdio: 'inherit',
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => service.kill(signal));
service.on('exit', (code) => process.exit(code ?? 1));
