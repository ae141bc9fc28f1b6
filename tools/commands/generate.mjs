// `npm run generate` makes anew what is made from the messages and the texts.
import { generateTypes } from './install.mjs';

generateTypes();
