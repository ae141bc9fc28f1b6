import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import { type PaletteItem, paletteGroupOrder } from './paletteItem.ts';
import { scorePaletteItem } from './scorePaletteItem.ts';

/**
 * The items that fit the query, group by group, the best of each first. Without a query they keep their order. A group
 * can be put before the others.
 */
export function rankPaletteItems(
  items: PaletteItem[],
  query: string,
  { limit = 8, first }: { limit?: number; first?: PaletteItem['group'] } = {},
): PaletteItem[] {
  const wanted = normalizeSearchText(query);
  const scored = items
    .map((item) => ({ item, score: scorePaletteItem(item, wanted) }))
    .filter(({ score }) => score > 0)
    .toSorted((one, other) => other.score - one.score)
    .map(({ item }) => item);
  return [...new Set([first, ...paletteGroupOrder])].flatMap((group) =>
    scored.filter((item) => item.group === group).slice(0, limit),
  );
}
