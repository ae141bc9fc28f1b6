// `npm run generate` generates code from the messages in schema/.
import { generateTypes } from './install.mjs';

generateTypes();
