import { cloneElement, createElement, Fragment, type ReactElement } from 'react';
import { useStore } from 'zustand';
import type { TextKey, TextsAt } from './keys.ts';
import { bringAllTexts, currentLanguage } from './languages.ts';
import { SUPPORTED_LANGUAGES, type LanguageCode } from './supportedLanguages.ts';
import { findTexts, hasAllTexts, shownTexts } from './tables.ts';
import type { TextTable } from './textTable.ts';

export type TextValues = Record<string, unknown>;

/** Returns the text of a key. A key that is built at run time needs a `defaultValue`, in case no table has it. */
export interface Translate {
  (key: TextKey, values?: TextValues): string;
  (key: string, values: TextValues & { defaultValue: string }): string;
}

const languages = Object.keys(SUPPORTED_LANGUAGES) as LanguageCode[];

/** Set when a component has requested a text that hasn't loaded yet. */
let lacking = false;

/** Falls back to Chinese, and then to any loaded language. */
function findInAnyLanguage(key: string): string | TextTable | undefined {
  const current = currentLanguage();
  const found = findTexts(current, key);
  if (found !== undefined) return found;
  if (!hasAllTexts(current)) {
    lacking = true;
    void bringAllTexts(current);
  }
  return ['zh' as const, ...languages]
    .map((code) => findTexts(code, key))
    .find((text) => text !== undefined);
}

/** Returns a text without its values filled in, or an empty text while the texts are loading. */
function rawText(key: string, instead = hasAllTexts(currentLanguage()) ? key : ''): string {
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
function fillIn(text: string, values: TextValues): string {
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

let lookup = t;
shownTexts.subscribe(({ language, skinCopy }, before) => {
  // If no text was missing, nothing has to render again.
  if (!lacking && language === before.language && skinCopy === before.skinCopy) return;
  lacking = false;
  lookup = (key: string, values?: TextValues) => t(key as TextKey, values);
});

/** Returns `t` for components. They render again when the language or its texts change. */
export const useTranslation = (): { t: Translate; language: LanguageCode } => ({
  t: useStore(shownTexts, () => lookup),
  language: currentLanguage(),
});

interface TransProps {
  i18nKey: TextKey;
  values?: TextValues;
  /** The element for each tag in the text. */
  components: Record<string, ReactElement>;
}

/** Renders a text whose tags stand for elements, such as a link to the terms. */
export function Trans({ i18nKey, values = {}, components }: TransProps): ReactElement {
  useTranslation();
  // Split the text before the values are filled in, so that tags in a value stay text.
  const parts = rawText(i18nKey).split(/<(\w+)>(.*?)<\/\1>/s);
  const shown = parts.map((part, index) => {
    if (index % 3 === 0) return fillIn(part, values);
    if (index % 3 === 1) return null;
    return cloneElement(components[parts[index - 1]!]!, { key: index }, fillIn(part, values));
  });
  return createElement(Fragment, null, ...shown);
}

/**
 * Returns a group of texts in the current language. The key must contain a dot, so that the build finds the key in the
 * code.
 */
export const textGroup = <Key extends `${string}.${string}`>(key: Key): TextsAt<Key> =>
  findInAnyLanguage(key) as TextsAt<Key>;

/** Returns the text of a key in each loaded language. */
export const textsOfLoadedLanguages = (key: TextKey): string[] =>
  languages.map((code) => findTexts(code, key)).filter((text) => typeof text === 'string');
