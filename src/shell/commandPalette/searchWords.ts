import type { SearchWord } from '#i18n/keys.ts';
import type { Translate } from '#i18n/texts.ts';

/** Returns the words in English and in the current language, so that English words work in every language. */
export const searchWords = (t: Translate, words: readonly SearchWord[] = []): string[] =>
  words.flatMap((word) => [word, t(`searchWords.${word}`)]);
