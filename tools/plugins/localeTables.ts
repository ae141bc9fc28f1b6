import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { type LanguageCode, SUPPORTED_LANGUAGES } from '../../src/i18n/supportedLanguages.ts';
import type { TextTable } from '#i18n/textTable.ts';

const folder = join(import.meta.dirname, '../../locales');

export const languages = Object.keys(SUPPORTED_LANGUAGES) as LanguageCode[];

/** Joins the texts of a language, one file a group, to one table. */
export function tableOf(language: LanguageCode): TextTable {
  const files = readdirSync(join(folder, language)).filter((file) => file.endsWith('.json'));
  const textsOf = (file: string) =>
    JSON.parse(readFileSync(join(folder, language, file), 'utf8')) as TextTable;
  return Object.fromEntries(files.map((file) => [basename(file, '.json'), textsOf(file)]));
}

// What follows is what programs without a browser, such as the local service, have for the tables that a build brings.

/** Where some of the texts of a language are fetched from. */
export const addressOf = (language: LanguageCode, _texts: string): string => language;
export const allTexts: string = 'all';
/** Those of all that the application starts with. */
export const startTexts: string = 'all';
/** What needs no fetching. */
export const tablesAtHand: Partial<Record<LanguageCode, TextTable>> = Object.fromEntries(
  languages.map((language) => [language, tableOf(language)]),
);
