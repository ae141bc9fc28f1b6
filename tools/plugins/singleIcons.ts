import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

const read = (path: string) => readFileSync(`${process.cwd()}/${path}`, 'utf8');
const iconImports = /import\s*\{([^}]*)\}\s*from\s*["']#ui\/icons\/icons\.ts["'];?/g;

/** Returns the file that draws an icon, for the name of each icon. */
function iconFiles(): Map<string, string> {
  const files = new Map<string, string>();
  const exports = /export \{([^}]*)\} from '\.\/([\w/-]+)\.mjs'/g;
  for (const [, names, file] of read(
    'node_modules/lucide-react/dist/esm/lucide-react.mjs',
  ).matchAll(exports))
    for (const [, name] of names!.matchAll(/default as (\w+)/g))
      files.set(name!, `lucide-react/dist/esm/${file}.mjs`);
  for (const [, name, ownName] of read('src/ui/icons/icons.ts').matchAll(/(\w+) as (\w+)/g))
    files.set(ownName!, files.get(name!)!);
  return files;
}

/**
 * Replaces the import of all icons with one import for each icon. Otherwise, the first page would load the icons of
 * every page.
 */
export function singleIcons(): Plugin {
  const files = iconFiles();
  const importOf = (imported: string): string => {
    const [name, ownName = name] = imported.trim().split(/\s+as\s+/);
    const file = files.get(name!);
    if (!file) throw new Error(`There is no icon with the name ${name}`);
    return `import ${ownName} from '${file}';`;
  };
  return {
    name: 'single-icons',
    apply: 'build',
    enforce: 'post',
    transform: {
      filter: { code: '#ui/icons/icons.ts' },
      handler: (code) =>
        code.replace(iconImports, (_, names: string) =>
          names
            .split(',')
            .filter((name) => name.trim())
            .map(importOf)
            .join(''),
        ),
    },
  };
}
