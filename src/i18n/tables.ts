import { addressOf, allTexts, tablesAtHand } from '#text-tables';
import { createStore } from 'zustand/vanilla';
import { loadWithChunkReload } from '#base/chunkReload.ts';
import { singleFlight } from '#base/singleFlight.ts';
import type { TextTables } from './generated/textTables.ts';
import type { LanguageCode } from './supportedLanguages.ts';
import { findIn, isTable, mergeTexts, type TextTable } from './textTable.ts';

type Some<Texts> = { [Key in keyof Texts]?: Texts[Key] extends string ? string : Some<Texts[Key]> };

/** The texts of a skin. They replace those of the tables while that skin is shown. */
export type SkinCopy = Partial<Record<LanguageCode, Some<TextTables>>>;

interface ShownTexts {
  language: LanguageCode;
  /** The time zone of all dates, or undefined for that of the device. Set by the service while it writes a file. */
  timeZone?: string;
  /** The texts that have loaded so far, by language. */
  tables: Partial<Record<LanguageCode, TextTable>>;
  skinCopy: SkinCopy;
}

/** A constant, because a new object would count as new texts and render the whole page again. */
const noCopy: SkinCopy = {};

/** The store from which all texts on the screen are read. */
export const shownTexts = createStore<ShownTexts>(() => ({
  language: 'zh',
  tables: tablesAtHand,
  skinCopy: noCopy,
}));

async function fetchTable(address: string): Promise<TextTable> {
  const answer = await fetch(address);
  // After an update, the files of the old version are gone. Callers detect this by the error message, with
  // `isChunkLoadError`.
  if (!answer.ok) throw new Error(`Loading chunk ${address} failed: status ${answer.status}`);
  return answer.json();
}

const wholeTable = (code: LanguageCode): string => addressOf(code, allTexts);

/** The addresses of all texts that have loaded. `tablesAtHand` contains whole tables, which need no request. */
const loadedAddresses = new Set(
  Object.keys(tablesAtHand).map((code) => wholeTable(code as LanguageCode)),
);

export const hasAllTexts = (code: LanguageCode): boolean => loadedAddresses.has(wholeTable(code));

/** The name of a set of texts, for example those of one page. The build writes a file with them for each language. */
export type TextSet = string;

/** Loads texts of a language once. Throws if an update has removed their file. */
export const fetchTexts = singleFlight(async (code: LanguageCode, texts: TextSet) => {
  const address = addressOf(code, texts);
  if (loadedAddresses.has(address) || hasAllTexts(code)) return;
  const table = await fetchTable(address);
  loadedAddresses.add(address);
  shownTexts.setState(({ tables }) => ({
    tables: { ...tables, [code]: mergeTexts(tables[code] ?? {}, table) },
  }));
}, addressOf);

/**
 * Loads texts, and returns whether that has succeeded. Reloads the page if an update has removed the file of the texts.
 */
export async function loadTexts(code: LanguageCode, texts: TextSet): Promise<boolean> {
  try {
    await loadWithChunkReload(`texts-${code}-${texts}`, () => fetchTexts(code, texts));
    return true;
  } catch (failure) {
    console.warn(`[i18n] failed to load ${code}`, failure);
    return false;
  }
}

/** Replaces texts by those of a skin. Without an argument, it restores the normal ones. */
export const applySkinCopy = (skinCopy = noCopy): void => shownTexts.setState({ skinCopy });

/** Returns the text or the group of texts with this key in one language. */
export function findTexts(code: LanguageCode, key: string): string | TextTable | undefined {
  const { tables, skinCopy } = shownTexts.getState();
  const text = findIn(tables[code], key);
  const own = findIn(skinCopy[code] as TextTable, key);
  return isTable(text) && isTable(own) ? mergeTexts(text, own) : (own ?? text);
}
