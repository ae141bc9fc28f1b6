import { tableAddresses } from 'virtual:text-tables';
import { createStore } from 'zustand/vanilla';
import { loadWithChunkReload } from '#base/chunkReload.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { builtInTexts } from './builtInTexts.ts';
import type { LanguageCode } from './supportedLanguages.ts';

export interface TextTable {
  [key: string]: string | TextTable;
}

type Tables = Partial<Record<LanguageCode, TextTable>>;

/** A skin's own texts, laid over the tables while that skin is shown. */
export type SkinCopy = Tables;

const fetched: Tables = {};
let skinCopy: SkinCopy | undefined;

/** What every text on the screen comes from. */
export const shownTexts = createStore<{ language: LanguageCode; tables: Tables }>(() => ({
  language: 'zh',
  tables: { zh: builtInTexts },
}));

const isTable = (value: unknown): value is TextTable =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function mergeTexts(base: TextTable, override: TextTable): TextTable {
  const merged = { ...base };
  for (const [key, value] of Object.entries(override)) {
    const below = merged[key];
    merged[key] = isTable(below) && isTable(value) ? mergeTexts(below, value) : value;
  }
  return merged;
}

function showTable(code: LanguageCode, table: TextTable): void {
  const copy = skinCopy?.[code];
  const shown = isTable(copy) ? mergeTexts(table, copy) : table;
  shownTexts.setState(({ tables }) => ({ tables: { ...tables, [code]: shown } }));
}

async function fetchTable(code: LanguageCode): Promise<TextTable> {
  const answer = await fetch(tableAddresses[code]);
  // A deployment takes tables away as it does modules.
  if (!answer.ok) throw new Error(`Loading chunk texts-${code} failed: status ${answer.status}`);
  return answer.json();
}

/** Fetches the texts of a language once. A failed fetch is tried again by the next call. */
export const loadTable = singleFlight(
  async (code: LanguageCode): Promise<boolean> => {
    if (fetched[code]) return true;
    try {
      const table = await loadWithChunkReload(`texts-${code}`, () => fetchTable(code));
      fetched[code] = table;
      showTable(code, table);
      return true;
    } catch (failure) {
      console.warn(`[i18n] failed to load ${code}`, failure);
      return false;
    }
  },
  (code) => code,
);

/** Lays a skin's texts over every table, or takes them away again. */
export function applySkinCopy(copy?: SkinCopy): void {
  if (copy === skinCopy) return;
  skinCopy = copy;
  for (const [code, table] of Object.entries(fetched)) showTable(code as LanguageCode, table);
}

/** The text or the group of texts that a key names in one language. */
export function findTexts(code: LanguageCode, key: string): string | TextTable | undefined {
  let found: string | TextTable | undefined = shownTexts.getState().tables[code];
  for (const name of key.split('.')) found = isTable(found) ? found[name] : undefined;
  return found;
}
