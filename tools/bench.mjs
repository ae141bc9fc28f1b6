import { installBrowser } from './browser.mjs';
import { generateSchema, installPackages, run } from './install.mjs';

installPackages();
installBrowser();
generateSchema();
const measured =
  run('npx', ['vite', 'build', '--logLevel', 'warn']) && run('npx', ['tsx', 'bench/main.ts']);
process.exit(measured ? 0 : 1);
