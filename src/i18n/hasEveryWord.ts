import { normalizeSearchText } from './normalizeSearchText.ts';

/** Whether each word of the query occurs in one of the texts, in any order. */
export function hasEveryWord(texts: readonly (string | undefined)[], query: string): boolean {
  const text = normalizeSearchText(texts.join(' '));
  return normalizeSearchText(query)
    .split(/\s+/)
    .every((word) => text.includes(word));
}
