import type { SearchWord } from '#texts/keys.ts';
import type { Translate } from '#texts/texts.ts';

/** The English words find everything in every language. */
export const searchWords = (t: Translate, words: readonly SearchWord[] = []): string[] =>
  words.flatMap((word) => [word, t(`searchWords.${word}`)]);
