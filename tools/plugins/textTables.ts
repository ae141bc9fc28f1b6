import { createHash } from 'node:crypto';
import type { Plugin } from 'vite';
import { SUPPORTED_LANGUAGES } from '../../src/i18n/supportedLanguages.ts';
import type { TextTable as Table } from '#i18n/textTable.ts';
import { languages, tableOf } from './localeTables.ts';
import { moduleId } from './moduleId.ts';

const tablesId = '\0text-tables';

/** A build brings its own texts. Before all others, as the name leads elsewhere for programs without a browser. */
const ownTables: Plugin = {
  name: 'own-text-tables',
  enforce: 'pre',
  resolveId: (id) => (id === '#text-tables' ? tablesId : undefined),
};

const keysOf = (table: Table, path = ''): string[] =>
  Object.entries(table).flatMap(([name, value]) =>
    typeof value === 'string' ? [path + name] : keysOf(value, `${path}${name}.`),
  );

/** The part of a table that holds these keys. */
function partOf(table: Table, keys: Set<string>, path = ''): Table {
  const part: Table = {};
  for (const [name, value] of Object.entries(table)) {
    const key = path + name;
    const kept = typeof value === 'string' ? value : partOf(value, keys, `${key}.`);
    if (typeof kept === 'string' ? keys.has(key) : Object.keys(kept).length > 0) part[name] = kept;
  }
  return part;
}

/** While developing and in tests, the whole table of a language is one address, and the Chinese one is at hand. */
const wholeTables: Plugin = {
  name: 'text-tables',
  load(id) {
    if (id !== tablesId) return undefined;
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
    const tables = server.moduleGraph.getModuleById(tablesId);
    if (tables) server.moduleGraph.invalidateModule(tables);
    server.ws.send({ type: 'full-reload' });
  },
};

export const wholeTextTables = [ownTables, wholeTables];

const laterImport = /\bimport\((["'`])(.+?)\1\)/g;

/**
 * In the build every `import()` brings the texts that its module names, and the modules that come with it, as it brings
 * their styles. What the application has from its start is not brought again.
 */
function textsByModule(): Plugin {
  const start = moduleId('src/app/main.ts');
  /** Runs before there are texts, and shows none. */
  const entry = moduleId('src/app/entry.ts');
  const tables = languages.map(tableOf);
  const allKeys = keysOf(tables[0]!);
  const named = new Map<string, string[]>();
  const broughtLater = new Set<string>();
  const versions = new Map<string, string>();
  const files = new Map<string, string>();

  /**
   * A key that is formed at run time is named as far as it is written down: `stages.run.${stage}` stands for every text
   * below it.
   */
  function keysNamedIn(code: string): string[] {
    const literals = [...code.matchAll(/["'`]([a-z]\w*\.[\w.]*)(["'`]|\$\{)/gi)];
    const beginnings = literals.map(([, text, end]) =>
      end === '${' ? text! : text!.replace(/\.?$/, '.'),
    );
    return allKeys.filter((key) => beginnings.some((each) => `${key}.`.startsWith(each)));
  }

  /** Writes the texts of these keys, a file for each language. Gives what the files are called by. */
  function write(keys: Set<string>, name = ''): string {
    if (keys.size === 0) return '';
    const parts = tables.map((table) => JSON.stringify(partOf(table, keys)));
    const version = name + createHash('sha256').update(parts.join()).digest('hex').slice(0, 8);
    languages.forEach((language, index) => {
      files.set(`assets/texts-${version}-${language}.json`, parts[index]!);
    });
    return version;
  }

  return {
    name: 'text-tables',
    apply: 'build',
    load(id) {
      if (id !== tablesId) return undefined;
      return `
        export const addressOf = (language, texts) => \`/assets/texts-\${texts}-\${language}.json\`;
        export const allTexts = 'texts of all';
        export const startTexts = 'texts of ${start}';
        export const tablesAtHand = {};`;
    },
    async transform(code, id) {
      if (!id.includes('/src/') || id === entry) return undefined;
      named.set(id, keysNamedIn(code));
      const brought = new Map<string, string>();
      for (const [whole, , target] of code.matchAll(laterImport)) {
        const module = await this.resolve(target!, id);
        if (module) brought.set(whole, module.id);
      }
      if (brought.size === 0) return undefined;
      for (const module of brought.values()) broughtLater.add(module);
      const changed = code.replace(laterImport, (whole) =>
        brought.has(whole) ? `withTexts(${whole}, 'texts of ${brought.get(whole)}')` : whole,
      );
      return `import { withTexts } from '#i18n/languages.ts';${changed}`;
    },
    renderStart() {
      const imports = new Map<string, readonly string[]>();
      for (const id of named.keys()) imports.set(id, this.getModuleInfo(id)!.importedIds);
      const keysBelow = (first: string): Set<string> => {
        const reached = new Set([first]);
        // The set grows under the loop, until nothing more is imported.
        for (const id of reached) imports.get(id)?.forEach((each) => reached.add(each));
        return new Set([...reached].flatMap((id) => named.get(id) ?? []));
      };
      const atStart = keysBelow(start);
      for (const id of broughtLater) {
        const keys = [...keysBelow(id)].filter((key) => !atStart.has(key));
        versions.set(id, write(new Set(keys)));
      }
      versions.set(start, write(atStart));
      versions.set('all', write(new Set(allKeys), 'all-'));
    },
    renderChunk: (code) =>
      code.replace(/(["'`])texts of (.+?)\1/g, (_, _quote, id: string) =>
        JSON.stringify(versions.get(id)),
      ),
    generateBundle() {
      for (const [fileName, source] of files) this.emitFile({ type: 'asset', fileName, source });
    },
  };
}

/** Tells the boot page the languages that there are. */
const bootLocales: Plugin = {
  name: 'boot-locales',
  config() {
    const locales = Object.entries(SUPPORTED_LANGUAGES).map(([code, { locale }]) => [code, locale]);
    const text = JSON.stringify(Object.fromEntries(locales));
    return { define: { 'import.meta.env.VITE_LOCALES': JSON.stringify(text) } };
  },
};

/** Brings the texts of `locales/` into the client. */
export const textTables = (): Plugin[] => [
  ownTables,
  { ...wholeTables, apply: 'serve' },
  bootLocales,
  textsByModule(),
];
