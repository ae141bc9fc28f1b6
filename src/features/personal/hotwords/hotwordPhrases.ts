import { type HotwordRecord, hotwordPhraseKey } from '#models/speakers/hotword.ts';

/** Adds hotwords to a list. One that was there under the same phrase gives its place to the new one. */
export function mergeHotwordsByPhrase(
  current: readonly HotwordRecord[],
  added: readonly HotwordRecord[],
): HotwordRecord[] {
  const all = [...current, ...added];
  return [...new Map(all.map((hotword) => [hotwordPhraseKey(hotword.phrase), hotword])).values()];
}
