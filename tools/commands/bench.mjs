/*
 * Prepares the packages, a browser that really starts, the types and the client, then exits with 0
 * only if the benchmark succeeded.
 */
import { prepareBrowser } from './browser.mjs';
import {
  buildClient,
  generateTypes,
  ignoreLocalSettings,
  installPackages,
  run,
} from './install.mjs';

ignoreLocalSettings();
installPackages();
const trouble = await prepareBrowser();
if (trouble) throw new Error(trouble);
generateTypes();
buildClient();
process.exit(run('node_modules/tsx/dist/cli.mjs', 'bench/main.ts') ? 0 : 1);
