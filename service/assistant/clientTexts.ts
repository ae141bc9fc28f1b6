import { readFileSync } from 'node:fs';
import { SUPPORTED_LANGUAGES } from '#i18n/supportedLanguages.ts';

const locales = new URL('../../locales/', import.meta.url);

/**
 * Returns a group of the client's texts in all languages. The service has to recognise the texts that a button of the
 * client sends as a question.
 */
export const clientTexts = <Texts>(group: string): Texts[] =>
  Object.keys(SUPPORTED_LANGUAGES).map(
    (language) =>
      JSON.parse(readFileSync(new URL(`${language}/${group}.json`, locales), 'utf8')) as Texts,
  );
