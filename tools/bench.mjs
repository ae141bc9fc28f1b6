/*
 * Prepares what the benchmark needs, then passes its success on as the exit code.
 */
import { installBrowser } from './browser.mjs';
import { buildClient, generateSchema, installPackages, run } from './install.mjs';

installPackages();
installBrowser();
generateSchema();
buildClient();
process.exit(run('npx', ['tsx', 'bench/main.ts']) ? 0 : 1);
