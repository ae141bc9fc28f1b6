// `npm run build` installs what is missing and builds the client into dist/.
import { buildClient, generateTypes, installPackages } from './install.mjs';

installPackages();
generateTypes();
buildClient('dist');
