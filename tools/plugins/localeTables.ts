import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { type LanguageCode, SUPPORTED_LANGUAGES } from '../../src/i18n/supportedLanguages.ts';
import type { TextTable } from '#i18n/textTable.ts';

const folder = join(import.meta.dirname, '../../locales');

export const languages = Object.keys(SUPPORTED_LANGUAGES) as LanguageCode[];

/** Returns all texts of a language as one table. Each group of texts is a file. */
export function tableOf(language: LanguageCode): TextTable {
  const files = readdirSync(join(folder, language)).filter((file) => file.endsWith('.json'));
  const textsOf = (file: string) =>
    JSON.parse(readFileSync(join(folder, language, file), 'utf8')) as TextTable;
  return Object.fromEntries(files.map((file) => [basename(file, '.json'), textsOf(file)]));
}

// Programs without a browser, such as the local service, use the following exports instead of the tables that the
// plugin `textTables` creates.

/**
 * Returns the address from which a browser would load texts. Not needed here, because `tablesAtHand` contains all
 * texts.
 */
export const addressOf = (language: LanguageCode, _texts: string): string => language;
export const allTexts: string = 'all';
/** Stands for the texts that the application needs at its start. */
export const startTexts: string = 'all';
/** The texts that are available without a request. */
export const tablesAtHand: Partial<Record<LanguageCode, TextTable>> = Object.fromEntries(
  languages.map((language) => [language, tableOf(language)]),
);
