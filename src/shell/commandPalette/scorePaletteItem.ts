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
  const wanted = normalizeSearchText(query);
  if (!wanted) return 1;
  const title = normalizeSearchText(item.title);
  if (title.startsWith(wanted)) return 100;
  if (title.includes(wanted)) return startsLaterWord(title, wanted) ? 80 : 60;

  const keywords = (item.keywords ?? []).map(normalizeSearchText);
  if (keywords.some((keyword) => keyword.startsWith(wanted))) return 50;
  if (keywords.some((keyword) => keyword.includes(wanted))) return 40;

  const subtitle = normalizeSearchText(item.subtitle ?? '');
  if (subtitle.includes(wanted)) return 30;

  return hasEveryWord([title, subtitle, ...keywords], wanted) ? 20 : 0;
}
