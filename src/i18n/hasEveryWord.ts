import { joinedLetter, joinWords } from '#base/unspaced.ts';
import { normalizeSearchText } from './normalizeSearchText.ts';

/** Whether a word may have a space in the text. Two letters are too few: "주간" would find "이번 주 간단히". */
const mayBeSplit = (word: string) => word.length > 2 && joinedLetter.test(word);

/** Whether each word of the query occurs in one of the texts, in any order. "山田太郎" also finds "山田 太郎". */
export function hasEveryWord(texts: readonly (string | undefined)[], query: string): boolean {
  const text = normalizeSearchText(texts.join('\n'));
  return normalizeSearchText(query)
    .split(/\s+/)
    .every((word) => text.includes(word) || (mayBeSplit(word) && joinWords(text).includes(word)));
}
