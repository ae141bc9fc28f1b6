import type { SearchWord } from '#i18n/keys.ts';
import type { Translate } from '#i18n/texts.ts';

/** The English words find everything in every language. */
export const searchWords = (t: Translate, words: readonly SearchWord[] = []): string[] =>
  words.flatMap((word) => [word, t(`searchWords.${word}`)]);
