import { join } from 'node:path';
import { normalizePath } from 'vite';

/** Returns the id that Vite gives to a file of the project, with forward slashes on every system. */
export const moduleId = (path: string): string => normalizePath(join(process.cwd(), path));
