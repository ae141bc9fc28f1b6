import { createHash } from 'node:crypto';
import type { Plugin } from 'vite';
import { SUPPORTED_LANGUAGES } from '../../src/i18n/supportedLanguages.ts';
import type { TextTable as Table } from '#i18n/textTable.ts';
import { languages, tableOf } from './localeTables.ts';
import { moduleId } from './moduleId.ts';

const tablesId = '\0text-tables';

/**
 * Resolves `#text-tables` to the tables of the build. Must run before all other plugins, because `package.json`
 * resolves this name to a module for programs without a browser.
 */
const ownTables: Plugin = {
  name: 'own-text-tables',
  enforce: 'pre',
  resolveId: (id) => (id === '#text-tables' ? tablesId : undefined),
};

const keysOf = (table: Table, path = ''): string[] =>
  Object.entries(table).flatMap(([name, value]) =>
    typeof value === 'string' ? [path + name] : keysOf(value, `${path}${name}.`),
  );

/** Returns the part of a table that contains these keys. */
function partOf(table: Table, keys: Set<string>, path = ''): Table {
  const part: Table = {};
  for (const [name, value] of Object.entries(table)) {
    const key = path + name;
    const kept = typeof value === 'string' ? value : partOf(value, keys, `${key}.`);
    if (typeof kept === 'string' ? keys.has(key) : Object.keys(kept).length > 0) part[name] = kept;
  }
  return part;
}

/**
 * During development and in tests, each language has one table with all texts. The Chinese table is available without a
 * request.
 */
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
 * Lets each `import()` in the build also load the texts for its module and for the modules that it imports, just as
 * their styles. Leaves out the texts that the application loads at its start.
 */
function textsByModule(): Plugin {
  const start = moduleId('src/app/main.ts');
  /** This file runs before any texts have loaded, and needs none. */
  const entry = moduleId('src/app/entry.ts');
  const tables = languages.map(tableOf);
  const allKeys = keysOf(tables[0]!);
  const keysByModule = new Map<string, string[]>();
  const importedLater = new Set<string>();
  const versions = new Map<string, string>();
  const files = new Map<string, string>();

  /**
   * Returns the keys that appear in the code. A key that is built at run time, such as `stages.run.${stage}`, stands
   * for all keys with the same beginning.
   */
  function keysNamedIn(code: string): string[] {
    const literals = [...code.matchAll(/["'`]([a-z]\w*\.[\w.]*)(["'`]|\$\{)/gi)];
    const beginnings = literals.map(([, text, end]) =>
      end === '${' ? text! : text!.replace(/\.?$/, '.'),
    );
    return allKeys.filter((key) => beginnings.some((each) => `${key}.`.startsWith(each)));
  }

  /**
   * Creates a file with the texts of these keys for each language. Returns the part of the file names that all
   * languages share.
   */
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
      keysByModule.set(id, keysNamedIn(code));
      const importedModules = new Map<string, string>();
      for (const [whole, , target] of code.matchAll(laterImport)) {
        const module = await this.resolve(target!, id);
        if (module) importedModules.set(whole, module.id);
      }
      if (importedModules.size === 0) return undefined;
      for (const module of importedModules.values()) importedLater.add(module);
      const changed = code.replace(laterImport, (whole) =>
        importedModules.has(whole)
          ? `withTexts(${whole}, 'texts of ${importedModules.get(whole)}')`
          : whole,
      );
      return `import { withTexts } from '#i18n/languages.ts';${changed}`;
    },
    renderStart() {
      const imports = new Map<string, readonly string[]>();
      for (const id of keysByModule.keys()) imports.set(id, this.getModuleInfo(id)!.importedIds);
      const keysBelow = (first: string): Set<string> => {
        const reached = new Set([first]);
        // The set grows during the loop, until it contains all imported modules.
        for (const id of reached) imports.get(id)?.forEach((each) => reached.add(each));
        return new Set([...reached].flatMap((id) => keysByModule.get(id) ?? []));
      };
      const atStart = keysBelow(start);
      for (const id of importedLater) {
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

/** Passes the supported languages to the boot page. */
const bootLocales: Plugin = {
  name: 'boot-locales',
  config() {
    const locales = Object.entries(SUPPORTED_LANGUAGES).map(([code, { locale }]) => [code, locale]);
    const text = JSON.stringify(Object.fromEntries(locales));
    return { define: { 'import.meta.env.VITE_LOCALES': JSON.stringify(text) } };
  },
};

/** Adds the texts of `locales/` to the client. */
export const textTables = (): Plugin[] => [
  ownTables,
  { ...wholeTables, apply: 'serve' },
  bootLocales,
  textsByModule(),
];
