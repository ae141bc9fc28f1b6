import { storedTexts } from '#base/stored.ts';

const mostIds = 500;

/** The ids by storage key. Keeps notices from coming back until the next start if the browser blocks local storage. */
const idsInMemory = new Map<string, string[]>();

const newestIds = (ids: readonly string[]) => [...new Set(ids)].slice(-mostIds);

/** Returns the ids of the important announcements that the user has already seen. */
export const readNoticedIds = (key: string): string[] =>
  newestIds([...storedTexts(key).read(), ...(idsInMemory.get(key) ?? [])]);

export function addNoticedIds(key: string, added: readonly string[]): void {
  const earlier = readNoticedIds(key);
  const ids = newestIds([...earlier, ...added]);
  idsInMemory.set(key, ids);
  if (ids.join() !== earlier.join()) storedTexts(key).write(ids);
}
