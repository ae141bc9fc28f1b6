import i18next from 'i18next';
import { tableAddresses } from 'virtual:text-tables';
import { singleFlight } from '#transport/http/singleFlight.ts';
import { builtInTexts } from './builtInTexts.ts';
import type { LanguageCode } from './supportedLanguages.ts';

export interface TextTable {
  [key: string]: string | TextTable;
}

/** A skin's own texts, laid over the tables while that skin is shown. */
export type SkinCopy = Partial<Record<LanguageCode, TextTable>>;

const tables = new Map<LanguageCode, TextTable>();
let skinCopy: SkinCopy | undefined;

void i18next.init({
  lng: 'zh',
  resources: { zh: { translation: builtInTexts } },
  // Chinese first; should even that be missing, any language at hand reads better than a key.
  fallbackLng: ['zh', ...Object.keys(tableAddresses)],
  initAsync: false,
  nsSeparator: false,
  interpolation: { escapeValue: false },
});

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
  i18next.addResourceBundle(code, 'translation', isTable(copy) ? mergeTexts(table, copy) : table);
}

/** Fetches the texts of a language once. A failed fetch is tried again by the next call. */
export const loadTable = singleFlight(
  async (code: LanguageCode): Promise<boolean> => {
    if (tables.has(code)) return true;
    try {
      const answer = await fetch(tableAddresses[code]);
      if (!answer.ok) throw new Error(`status ${answer.status}`);
      const table: TextTable = await answer.json();
      tables.set(code, table);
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
  for (const [code, table] of tables) showTable(code, table);
}
