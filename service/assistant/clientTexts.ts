import { readFileSync } from 'node:fs';
import { SUPPORTED_LANGUAGES } from '#i18n/supportedLanguages.ts';

const locales = new URL('../../locales/', import.meta.url);

/** A group of the client's texts, in each of its languages: users send some of them by pressing a button. */
export const clientTexts = <Texts>(group: string): Texts[] =>
  Object.keys(SUPPORTED_LANGUAGES).map(
    (language) =>
      JSON.parse(readFileSync(new URL(`${language}/${group}.json`, locales), 'utf8')) as Texts,
  );
