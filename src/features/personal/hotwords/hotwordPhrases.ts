import { type HotwordRecord, hotwordPhraseKey } from '#models/speakers/hotword.ts';

export const longestPhrase = 128;

/** Adds hotwords to a list. A new hotword replaces a listed one with the same phrase. */
export function mergeHotwordsByPhrase(
  current: readonly HotwordRecord[],
  added: readonly HotwordRecord[],
): HotwordRecord[] {
  const all = [...current, ...added];
  return [...new Map(all.map((hotword) => [hotwordPhraseKey(hotword.phrase), hotword])).values()];
}
