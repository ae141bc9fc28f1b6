import { createStore, useStore } from 'zustand';
import type { TextKey, TextsAt } from './keys.ts';
import { currentLanguage } from './languages.ts';
import { SUPPORTED_LANGUAGES, type LanguageCode } from './supportedLanguages.ts';
import { findTexts, shownTexts } from './tables.ts';
import type { TextTable } from './textTable.ts';

export type TextValues = Record<string, unknown>;

/** Returns the text of a key. A key that is built at run time needs a `defaultValue`, in case no table has it. */
export interface Translate {
  (key: TextKey, values?: TextValues): string;
  (key: string, values: TextValues & { defaultValue: string }): string;
}

const languages = Object.keys(SUPPORTED_LANGUAGES) as LanguageCode[];

/** Returns a text in the current language. Falls back to Chinese, and then to any loaded language. */
function findInAnyLanguage(key: string): string | TextTable | undefined {
  return [currentLanguage(), 'zh' as const, ...languages]
    .map((code) => findTexts(code, key))
    .find((text) => text !== undefined);
}

/** Returns a text without its values filled in. */
export function rawText(key: string, instead = key): string {
  const found = findInAnyLanguage(key);
  return typeof found === 'string' ? found : instead;
}

const blanks = /{{(\w+)}}/g;
const beginsRightToLeft = /^\P{L}*[\p{sc=Arab}\p{sc=Hebr}]/u;
const leftToRightMark = '\u200E';

/**
 * Fills in the values. If the text begins with an Arabic or Hebrew name, a mark keeps the browser from showing the
 * whole text from right to left.
 */
export function fillIn(text: string, values: TextValues): string {
  const filled = text.replaceAll(blanks, (_, name: string) => String(values[name] ?? ''));
  const turns = beginsRightToLeft.test(filled) && /\p{L}/u.test(text.replaceAll(blanks, ''));
  return turns ? leftToRightMark + filled : filled;
}

/**
 * Returns the text of a key, for code outside of components. Values are inserted without escaping, because React
 * escapes the result.
 */
export const t: Translate = (key: string, values: TextValues = {}) =>
  fillIn(rawText(key, values.defaultValue as string | undefined), values);

/** Contains the function that components get. A new function renders them again. */
const translator = createStore(() => ({ t }));

shownTexts.subscribe(() =>
  translator.setState({ t: (key: string, values?: TextValues) => t(key as TextKey, values) }),
);

/** Returns `t` for components. They render again when the language or its texts change. */
export const useTranslation = (): { t: Translate; language: LanguageCode } => ({
  t: useStore(translator).t,
  language: currentLanguage(),
});

/** Returns a group of texts in the current language. */
export const textGroup = <Key extends string>(key: Key): TextsAt<Key> =>
  findInAnyLanguage(key) as TextsAt<Key>;

export const textsOfLoadedLanguages = (key: TextKey): string[] =>
  languages.map((code) => findTexts(code, key)).filter((text) => typeof text === 'string');
