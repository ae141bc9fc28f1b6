import i18next from 'i18next';
import { createElement, useSyncExternalStore, type ReactElement } from 'react';
import { Trans as RichText } from 'react-i18next';
import type { TextKey } from './keys.ts';
import { currentLanguage } from './languages.ts';
import { SUPPORTED_LANGUAGES, type LanguageCode } from './supportedLanguages.ts';
import type { TextTable } from './tables.ts';

export type TextValues = Record<string, unknown>;

/** Looks up the text of a key. A key formed at run time comes with the text to show when no table has it. */
export interface Translate {
  (key: TextKey, values?: TextValues): string;
  (key: string, values: TextValues & { defaultValue: string }): string;
}

/** The lookup for stores and plain functions. Values go in as they are; the place that shows a text escapes it. */
export const t: Translate = (key: string, values?: TextValues) => i18next.t(key, values);

let lookup = t;
const listeners = new Set<() => void>();

function textsChanged(): void {
  lookup = (key: string, values?: TextValues) => i18next.t(key, values);
  for (const listener of listeners) listener();
}
i18next.on('languageChanged', textsChanged);
i18next.store.on('added', textsChanged);

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** The lookup for components, which draw again when the language or its texts change. */
export function useTranslation(): { t: Translate; language: LanguageCode } {
  return { t: useSyncExternalStore(subscribe, () => lookup), language: currentLanguage() };
}

interface TransProps {
  i18nKey: TextKey;
  values?: TextValues;
  /** The element for each named tag of the text. */
  components: Record<string, ReactElement>;
}

/** A text in which named tags stand for elements, such as the links to the terms. */
export function Trans(props: TransProps): ReactElement {
  useTranslation();
  return createElement(RichText, { ...props, i18n: i18next });
}

/** A whole group of texts in the current language. */
export const textGroup = (key: string): TextTable =>
  i18next.t(key, { returnObjects: true }) as TextTable;

/** The texts of one key in every language loaded so far. */
export const textsOfLoadedLanguages = (key: TextKey): string[] =>
  Object.keys(SUPPORTED_LANGUAGES)
    .map((language) => i18next.getResource(language, 'translation', key))
    .filter((text) => text);
