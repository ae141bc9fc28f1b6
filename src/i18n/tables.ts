import { createStore } from 'zustand/vanilla';
import type { TextTables } from './keys.ts';
import type { LanguageCode } from './supportedLanguages.ts';
import { findIn, isTable, mergeTexts, type TextTable } from './textTable.ts';

type Some<Texts> = { [Key in keyof Texts]?: Texts[Key] extends string ? string : Some<Texts[Key]> };

/** The texts of a skin. They replace those of the tables while that skin is shown. */
export type SkinCopy = Partial<Record<LanguageCode, Some<TextTables>>>;

interface ShownTexts {
  language: LanguageCode;
  /** The time zone of all dates, or undefined for that of the device. Set by the service while it writes a file. */
  timeZone?: string;
  /** The texts of the languages that have loaded so far. */
  tables: Partial<Record<LanguageCode, TextTable>>;
  skinCopy: SkinCopy;
}

/** The store from which all texts on the screen are read. */
export const shownTexts = createStore<ShownTexts>(() => ({
  language: 'zh',
  tables: {},
  skinCopy: {},
}));

/** Replaces texts by those of a skin. Without an argument, it restores the normal ones. */
export const applySkinCopy = (skinCopy: SkinCopy = {}): void => shownTexts.setState({ skinCopy });

/** Returns the text or the group of texts with this key in one language. */
export function findTexts(code: LanguageCode, key: string): string | TextTable | undefined {
  const { tables, skinCopy } = shownTexts.getState();
  const text = findIn(tables[code], key);
  const own = findIn(skinCopy[code] as TextTable, key);
  return isTable(text) && isTable(own) ? mergeTexts(text, own) : (own ?? text);
}
