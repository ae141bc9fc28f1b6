import { cloneElement, createElement, Fragment, type ReactElement } from 'react';
import { useStore } from 'zustand';
import type { TextKey, TextsAt } from './keys.ts';
import { bringAllTexts, currentLanguage } from './languages.ts';
import { SUPPORTED_LANGUAGES, type LanguageCode } from './supportedLanguages.ts';
import { findTexts, hasAllTexts, shownTexts } from './tables.ts';
import type { TextTable } from './textTable.ts';

export type TextValues = Record<string, unknown>;

/** Looks up the text of a key. A key formed at run time comes with the text to show when no table has it. */
export interface Translate {
  (key: TextKey, values?: TextValues): string;
  (key: string, values: TextValues & { defaultValue: string }): string;
}

const languages = Object.keys(SUPPORTED_LANGUAGES) as LanguageCode[];

/** Whether something on the screen waits for texts. */
let lacking = false;

/** In Chinese where the language lacks it; should even that be missing, any language at hand reads better than a key. */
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

/** A text before its values go in. It is blank until it arrives: a key shows only where no table has a text for it. */
function rawText(key: string, instead = hasAllTexts(currentLanguage()) ? key : ''): string {
  const found = findInAnyLanguage(key);
  return typeof found === 'string' ? found : instead;
}

const blanks = /{{(\w+)}}/g;
const beginsRightToLeft = /^\P{L}*[\p{sc=Arab}\p{sc=Hebr}]/u;
const leftToRightMark = '\u200E';

/** A sentence that begins with an Arabic or Hebrew name runs in the direction of its other words. */
function fillIn(text: string, values: TextValues): string {
  const filled = text.replaceAll(blanks, (_, name: string) => String(values[name] ?? ''));
  const turns = beginsRightToLeft.test(filled) && /\p{L}/u.test(text.replaceAll(blanks, ''));
  return turns ? leftToRightMark + filled : filled;
}

/** The lookup for stores and plain functions. Values go in as they are; the place that shows a text escapes it. */
export const t: Translate = (key: string, values: TextValues = {}) =>
  fillIn(rawText(key, values.defaultValue as string | undefined), values);

let lookup = t;
shownTexts.subscribe(({ language, skinCopy }, before) => {
  // More texts change nothing on a screen that has all of its own.
  if (!lacking && language === before.language && skinCopy === before.skinCopy) return;
  lacking = false;
  lookup = (key: string, values?: TextValues) => t(key as TextKey, values);
});

/** The lookup for components, which draw again when the language or its texts change. */
export const useTranslation = (): { t: Translate; language: LanguageCode } => ({
  t: useStore(shownTexts, () => lookup),
  language: currentLanguage(),
});

interface TransProps {
  i18nKey: TextKey;
  values?: TextValues;
  /** The element for each named tag of the text. */
  components: Record<string, ReactElement>;
}

/** A text in which named tags stand for elements, such as the links to the terms. */
export function Trans({ i18nKey, values = {}, components }: TransProps): ReactElement {
  useTranslation();
  // Split before the values go in: a tag in a value is text.
  const parts = rawText(i18nKey).split(/<(\w+)>(.*?)<\/\1>/s);
  const shown = parts.map((part, index) => {
    if (index % 3 === 0) return fillIn(part, values);
    if (index % 3 === 1) return null;
    return cloneElement(components[parts[index - 1]!]!, { key: index }, fillIn(part, values));
  });
  return createElement(Fragment, null, ...shown);
}

/** A whole group of texts in the current language. Its key has a dot: by that the build finds what a module needs. */
export const textGroup = <Key extends `${string}.${string}`>(key: Key): TextsAt<Key> =>
  findInAnyLanguage(key) as TextsAt<Key>;

/** The texts of one key in every language loaded so far. */
export const textsOfLoadedLanguages = (key: TextKey): string[] =>
  languages.map((code) => findTexts(code, key)).filter((text) => typeof text === 'string');
