import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

const read = (path: string) => readFileSync(`${process.cwd()}/${path}`, 'utf8');
const iconImports = /import\s*\{([^}]*)\}\s*from\s*["']#ui\/icons\/icons\.ts["'];?/g;

/** From the name of an icon to the file that draws it. */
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

/** Lets each module name the icons that it draws one by one: a start then loads its own, not those of all pages. */
export function singleIcons(): Plugin {
  const files = iconFiles();
  const importOf = (imported: string): string => {
    const [name, ownName = name] = imported.trim().split(/\s+as\s+/);
    const file = files.get(name!);
    if (!file) throw new Error(`no icon is called ${name}`);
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
