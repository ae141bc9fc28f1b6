import { addressOf, allTexts, tablesAtHand } from '#text-tables';
import { createStore } from 'zustand/vanilla';
import { loadWithChunkReload } from '#base/chunkReload.ts';
import { singleFlight } from '#base/singleFlight.ts';
import type { TextTables } from './generated/textTables.ts';
import type { LanguageCode } from './supportedLanguages.ts';
import { findIn, isTable, mergeTexts, type TextTable } from './textTable.ts';

type Some<Texts> = { [Key in keyof Texts]?: Texts[Key] extends string ? string : Some<Texts[Key]> };

/** A skin's own texts, laid over the tables while that skin is shown. */
export type SkinCopy = Partial<Record<LanguageCode, Some<TextTables>>>;

interface ShownTexts {
  language: LanguageCode;
  /** What has arrived of each language. */
  tables: Partial<Record<LanguageCode, TextTable>>;
  skinCopy: SkinCopy;
}

/** Always the same: with new texts, everything on the screen is drawn anew. */
const noCopy: SkinCopy = {};

/** What every text on the screen comes from. */
export const shownTexts = createStore<ShownTexts>(() => ({
  language: 'zh',
  tables: tablesAtHand,
  skinCopy: noCopy,
}));

async function fetchTable(address: string): Promise<TextTable> {
  const answer = await fetch(address);
  // A deployment takes tables away as it does modules.
  if (!answer.ok) throw new Error(`Loading chunk ${address} failed: status ${answer.status}`);
  return answer.json();
}

const wholeTable = (code: LanguageCode): string => addressOf(code, allTexts);

const arrived = new Set(Object.keys(tablesAtHand).map((code) => wholeTable(code as LanguageCode)));

export const hasAllTexts = (code: LanguageCode): boolean => arrived.has(wholeTable(code));

/** Fetches texts of a language once. Where a deployment has taken them away, it fails as the import of a module does. */
export const fetchTexts = singleFlight(async (code: LanguageCode, texts: string) => {
  const address = addressOf(code, texts);
  if (arrived.has(address) || hasAllTexts(code)) return;
  const table = await fetchTable(address);
  arrived.add(address);
  shownTexts.setState(({ tables }) => ({
    tables: { ...tables, [code]: mergeTexts(tables[code] ?? {}, table) },
  }));
}, addressOf);

/** Fetches texts that are read now, if need be with a new page. A failed fetch is tried again by the next call. */
export async function loadTexts(code: LanguageCode, texts: string): Promise<boolean> {
  try {
    await loadWithChunkReload(`texts-${code}-${texts}`, () => fetchTexts(code, texts));
    return true;
  } catch (failure) {
    console.warn(`[i18n] failed to load ${code}`, failure);
    return false;
  }
}

/** Lays a skin's texts over every table, or takes them away again. */
export const applySkinCopy = (skinCopy = noCopy): void => shownTexts.setState({ skinCopy });

/** The text or the group of texts that a key names in one language. */
export function findTexts(code: LanguageCode, key: string): string | TextTable | undefined {
  const { tables, skinCopy } = shownTexts.getState();
  const text = findIn(tables[code], key);
  const own = findIn(skinCopy[code] as TextTable, key);
  return isTable(text) && isTable(own) ? mergeTexts(text, own) : (own ?? text);
}
