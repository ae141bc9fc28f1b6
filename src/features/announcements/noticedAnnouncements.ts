import { buildConfig } from '#base/buildConfig.ts';
import { storedTexts } from '#base/stored.ts';

const longestList = 500;

const lastOf = (ids: readonly string[]) => [...new Set(ids)].slice(-longestList);

/** Where the device keeps which announcements the user has noticed. */
export const noticedKey = (userId: number): string =>
  `vorlane.announcement-notices.v1:${buildConfig.siteOrigin}:${userId}`;

/** What was written in this visit, for a device that keeps nothing. */
const inThisVisit = new Map<string, string[]>();

export function readNoticed(key: string): string[] {
  return lastOf([...storedTexts(key).read(), ...(inThisVisit.get(key) ?? [])]);
}

export function addNoticed(key: string, ids: readonly string[]): void {
  const known = readNoticed(key);
  const noticed = lastOf([...known, ...ids]);
  inThisVisit.set(key, noticed);
  if (noticed.join() !== known.join()) storedTexts(key).write(noticed);
}
