import { joinWords } from '#base/unspaced.ts';
import { normalizeSearchText } from './normalizeSearchText.ts';

/**
 * Whether each word of the query occurs in one of the texts, in any order. The query "山田太郎" also finds "山田 太郎",
 * but a word of two letters must not contain a space: "주간" would find "이번 주 간단히".
 */
export function hasEveryWord(texts: readonly (string | undefined)[], query: string): boolean {
  const text = normalizeSearchText(texts.join('\n'));
  return normalizeSearchText(query)
    .split(/\s+/)
    .every((word) => text.includes(word) || (word.length > 2 && joinWords(text).includes(word)));
}
