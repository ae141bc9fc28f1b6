import { join } from 'node:path';
import { normalizePath } from 'vite';

/** By what the build tool knows a file of the project, with the same slashes on every system. */
export const moduleId = (path: string): string => normalizePath(join(process.cwd(), path));
