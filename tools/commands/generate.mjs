// `npm run generate` generates code from the messages in schema/ and the texts in locales/.
import { generateTypes } from './install.mjs';

generateTypes();
