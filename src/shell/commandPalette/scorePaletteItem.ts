/*
 * Rates an item by the best place in which the query occurs: title, then keywords, then subtitle.
 * The checks run from the highest score down, so the first hit decides.
 */
import { hasEveryWord } from '#i18n/hasEveryWord.ts';
import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import type { PaletteItem } from './paletteItem.ts';

const startsLaterWord = (text: string, query: string): boolean =>
  [...text.matchAll(/[\s·/_-]/g)].some(({ index }) => text.startsWith(query, index + 1));

/** Returns how well the item matches the query, from 0 (no match) to 100. */
export function scorePaletteItem(
  item: Pick<PaletteItem, 'title' | 'subtitle' | 'keywords'>,
  query: string,
): number {
  const normalizedQuery = normalizeSearchText(query);
  // The score must be above 0, because `rankPaletteItems` drops items with 0 and an empty query
  // should keep them all.
  if (!normalizedQuery) return 1;
  const title = normalizeSearchText(item.title);
  if (title.startsWith(normalizedQuery)) return 100;
  // Any occurrence at the start of a word counts: "tides" gives "Betides tides" 80, not 60.
  if (title.includes(normalizedQuery)) return startsLaterWord(title, normalizedQuery) ? 80 : 60;

  const keywords = (item.keywords ?? []).map(normalizeSearchText);
  if (keywords.some((keyword) => keyword.startsWith(normalizedQuery))) return 50;
  if (keywords.some((keyword) => keyword.includes(normalizedQuery))) return 40;

  const subtitle = normalizeSearchText(item.subtitle ?? '');
  if (subtitle.includes(normalizedQuery)) return 30;

  return hasEveryWord([title, subtitle, ...keywords], normalizedQuery) ? 20 : 0;
}
