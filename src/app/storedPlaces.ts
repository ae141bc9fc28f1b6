import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import type { ScrollPosition } from '#ui/list/scrollPosition.ts';

const mostEntries = 50;

/**
 * Scroll positions by the class name of the scrolled element. Null if the element was following its newest rows. There
 * may be more of them when the user returns, and the element scrolls to them by itself.
 */
export type Places = Record<string, ScrollPosition | null>;

/** The positions by history entry. */
type StoredPlaces = Record<string, Places>;

const storedPlaces = storedRecord(
  'vorlane.scroll_places',
  (stored) => (isRecord(stored) ? (stored as StoredPlaces) : {}),
  () => window.sessionStorage,
);

export const readPlaces = (entry: string): Places | undefined => storedPlaces.read()[entry];

/** Stores scroll positions of a history entry. Without positions, the entry is removed. */
export function storePlaces(entry: string, changed?: Places): void {
  const { [entry]: former, ...others } = storedPlaces.read();
  const entries = Object.entries(others);
  if (changed) entries.push([entry, { ...former, ...changed }]);
  storedPlaces.write(Object.fromEntries(entries.slice(-mostEntries)));
}

/**
 * React Router gives the first entry of each visit the key "default". So when an address is opened anew, remove the
 * positions of an earlier visit.
 */
function forgetEarlierVisit(): void {
  const [opening] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  if (opening?.type === 'navigate') storePlaces(`default ${window.location.pathname}`);
}
forgetEarlierVisit();
