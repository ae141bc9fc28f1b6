// `npm run build` installs missing packages, and builds the client into dist/.
import { buildClient, generateTypes, installPackages } from './install.mjs';

installPackages();
generateTypes();
buildClient('dist');
