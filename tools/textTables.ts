import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import type { Plugin } from 'vite';

const moduleId = 'virtual:text-tables';

function tableOf(language: string): string {
  const files = readdirSync(join('locales', language)).map((file) =>
    join('locales', language, file),
  );
  const groups = files.map((file) => [
    basename(file, '.json'),
    JSON.parse(readFileSync(file, 'utf8')),
  ]);
  return JSON.stringify(Object.fromEntries(groups));
}

/**
 * Joins the texts of each language, one file a group, to one table that the client fetches when it first needs it.
 * Tables are data, not modules: a browser may remember a failed module import for as long as the page lives.
 */
export function textTables(): Plugin {
  let building = false;
  return {
    name: 'text-tables',
    configResolved(config) {
      building = config.command === 'build';
    },
    resolveId: (id) => (id === moduleId ? `\0${id}` : undefined),
    load(id) {
      if (id !== `\0${moduleId}`) return undefined;
      const addresses = readdirSync('locales').map((language) => {
        const source = tableOf(language);
        if (!building) {
          return `${language}: 'data:application/json;base64,${Buffer.from(source).toString('base64')}'`;
        }
        const file = this.emitFile({ type: 'asset', name: `texts-${language}.json`, source });
        return `${language}: import.meta.ROLLUP_FILE_URL_${file}`;
      });
      return `export const tableAddresses = { ${addresses.join(', ')} };`;
    },
    handleHotUpdate({ file, server }) {
      if (!file.includes('/locales/')) return;
      const tables = server.moduleGraph.getModuleById(`\0${moduleId}`);
      if (tables) server.moduleGraph.invalidateModule(tables);
      server.ws.send({ type: 'full-reload' });
    },
  };
}
