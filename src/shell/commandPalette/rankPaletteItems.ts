import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import { type PaletteItem, paletteGroupOrder } from './paletteItem.ts';
import { scorePaletteItem } from './scorePaletteItem.ts';

/**
 * Returns the items that match the query, sorted by group and then by score. `limit` is the maximum for each group, and
 * `first` is the group to show first.
 */
export function rankPaletteItems(
  items: PaletteItem[],
  query: string,
  { limit = 8, first }: { limit?: number; first?: PaletteItem['group'] } = {},
): PaletteItem[] {
  const normalizedQuery = normalizeSearchText(query);
  const scored = items
    .map((item) => ({ item, score: scorePaletteItem(item, normalizedQuery) }))
    .filter(({ score }) => score > 0)
    .toSorted((one, other) => other.score - one.score)
    .map(({ item }) => item);
  return [...new Set([first, ...paletteGroupOrder])].flatMap((group) =>
    scored.filter((item) => item.group === group).slice(0, limit),
  );
}
