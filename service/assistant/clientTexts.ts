import { readFileSync } from 'node:fs';
import { SUPPORTED_LANGUAGES } from '#i18n/supportedLanguages.ts';

const locales = new URL('../../locales/', import.meta.url);

/**
 * Returns a group of the client's texts in all languages. The assistant needs them to recognise questions that were
 * sent with a button of the client.
 */
export const clientTexts = <Texts>(group: string): Texts[] =>
  Object.keys(SUPPORTED_LANGUAGES).map(
    (language) =>
      JSON.parse(readFileSync(new URL(`${language}/${group}.json`, locales), 'utf8')) as Texts,
  );
