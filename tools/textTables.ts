import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import type { Plugin } from 'vite';

interface Table {
  [name: string]: string | Table;
}

const moduleId = '\0virtual:text-tables';
const resolveId = (id: string) => (`\0${id}` === moduleId ? moduleId : undefined);

const languages = readdirSync('locales');

/** Joins the texts of a language, one file a group, to one table. */
function tableOf(language: string): Table {
  const files = readdirSync(join('locales', language));
  const textsOf = (file: string) =>
    JSON.parse(readFileSync(join('locales', language, file), 'utf8')) as Table;
  return Object.fromEntries(files.map((file) => [basename(file, '.json'), textsOf(file)]));
}

/** The part of a table whose keys are wanted. Each key ends in a dot. */
function partOf(table: Table, isWanted: (key: string) => boolean, path = ''): Table {
  const part: Table = {};
  for (const [name, value] of Object.entries(table)) {
    const key = `${path}${name}.`;
    if (typeof value === 'string') {
      if (isWanted(key)) part[name] = value;
      continue;
    }
    const below = partOf(value, isWanted, key);
    if (Object.keys(below).length > 0) part[name] = below;
  }
  return part;
}

/**
 * How the keys begin that a module names. One that is formed at run time is named as far as it is written down:
 * `stages.run.${stage}` stands for every text below it.
 */
function keysNamedIn(code: string): string[] {
  const groups = [...code.matchAll(/\btextGroup\(["'`](\w+)["'`]\)/g)].map(
    ([, group]) => `${group}.`,
  );
  const literals = code.matchAll(/["'`]([a-z]\w*\.[\w.]*)(["'`]|\$\{)/gi);
  const texts = [...literals].map(([, text, end]) =>
    end === '${' ? text! : text!.replace(/\.?$/, '.'),
  );
  return [...groups, ...texts];
}

/** While developing and in tests, the whole table of a language is one address, and the Chinese one is at hand. */
const wholeTables: Plugin = {
  name: 'text-tables',
  apply: 'serve',
  resolveId,
  load(id) {
    if (id !== moduleId) return undefined;
    const addresses = languages.map((language) => {
      const table = Buffer.from(JSON.stringify(tableOf(language))).toString('base64');
      return [language, `data:application/json;base64,${table}`];
    });
    return `
      const addresses = ${JSON.stringify(Object.fromEntries(addresses))};
      export const addressOf = (language) => addresses[language];
      export const [allTexts, startTexts] = ['all', 'all'];
      export const tablesAtHand = { zh: ${JSON.stringify(tableOf('zh'))} };`;
  },
  handleHotUpdate({ file, server }) {
    if (!file.includes('/locales/')) return;
    const tables = server.moduleGraph.getModuleById(moduleId);
    if (tables) server.moduleGraph.invalidateModule(tables);
    server.ws.send({ type: 'full-reload' });
  },
};

/**
 * In the build every `import()` brings the texts that its module names, and the modules that come with it, as it brings
 * their styles. What the application has from its start is not brought again.
 */
function textsByModule(): Plugin {
  const start = join(process.cwd(), 'src/app/main.ts');
  /** Runs before there are texts, and shows none. */
  const entry = join(process.cwd(), 'src/app/entry.ts');
  const tables = languages.map(tableOf);
  const named = new Map<string, string[]>();
  const files = new Map<string, string>();
  const versions = new Map<string, string>();

  /** Writes a file for each language with the texts whose keys are wanted. Gives what these files are called by. */
  function write(isWanted: (key: string) => boolean, name = ''): string {
    const parts = tables.map((table) => JSON.stringify(partOf(table, isWanted)));
    if (parts[0] === '{}') return '';
    const version = name + createHash('sha256').update(parts.join()).digest('hex').slice(0, 8);
    languages.forEach((language, index) => {
      files.set(`assets/texts-${version}-${language}.json`, parts[index]!);
    });
    return version;
  }

  return {
    name: 'text-tables',
    apply: 'build',
    resolveId,
    load(id) {
      if (id !== moduleId) return undefined;
      return `
        export const addressOf = (language, texts) => \`/assets/texts-\${texts}-\${language}.json\`;
        export const allTexts = 'texts of all';
        export const startTexts = 'texts of ${start}';
        export const tablesAtHand = {};`;
    },
    async transform(code, id) {
      if (!id.includes('/src/') || id === entry) return undefined;
      named.set(id, keysNamedIn(code));
      let changed = code;
      for (const [whole, , target] of code.matchAll(/\bimport\((["'`])(.+?)\1\)/g)) {
        const module = await this.resolve(target!, id);
        if (!module) continue;
        changed = changed.replace(whole, () => `withTexts(${whole}, 'texts of ${module.id}')`);
      }
      if (changed === code) return undefined;
      return `import { withTexts } from '#texts/languages.ts';${changed}`;
    },
    renderChunk(code) {
      const keysBelow = (id: string, seen = new Set<string>()): string[] => {
        if (seen.has(id)) return [];
        seen.add(id);
        const below = this.getModuleInfo(id)?.importedIds ?? [];
        return [...(named.get(id) ?? []), ...below.flatMap((each) => keysBelow(each, seen))];
      };
      const isNamedBelow = (id: string) => {
        const beginnings = [...new Set(keysBelow(id))];
        return (key: string) => beginnings.some((beginning) => key.startsWith(beginning));
      };
      const isThereAtStart = isNamedBelow(start);
      const textsOf = (id: string): string => {
        if (id === 'all') return write(() => true, 'all-');
        if (id === start) return write(isThereAtStart);
        const isWanted = isNamedBelow(id);
        return write((key) => isWanted(key) && !isThereAtStart(key));
      };
      return code.replace(/(["'`])texts of (.+?)\1/g, (_, _quote, id: string) => {
        if (!versions.has(id)) versions.set(id, textsOf(id));
        return JSON.stringify(versions.get(id));
      });
    },
    generateBundle() {
      for (const [fileName, source] of files) this.emitFile({ type: 'asset', fileName, source });
    },
  };
}

/** Brings the texts of `locales/` into the client. */
export const textTables = (): Plugin[] => [wholeTables, textsByModule()];
