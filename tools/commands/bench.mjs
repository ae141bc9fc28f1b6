import { installBrowser } from './browser.mjs';
import { buildClient, generateTypes, installPackages, run } from './install.mjs';

installPackages();
installBrowser();
generateTypes();
buildClient();
process.exit(run('npx', ['tsx', 'bench/main.ts', ...process.argv.slice(2)]) ? 0 : 1);
