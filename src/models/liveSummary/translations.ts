import type { MarkdownTranslation, TextTranslation } from './model.ts';

/** Converts language tags such as zh_CN and zh-cn to the same form. */
export const normalizeLanguageKey = (tag: string): string =>
  tag.trim().replaceAll('_', '-').toLowerCase();

const baseOf = (tag: string): string => normalizeLanguageKey(tag).split('-')[0]!;

/** Returns the entry for a language, or the only entry for a related language, such as en-GB for en. */
function pick<Entry extends { language: string }>(
  entries: readonly Entry[],
  language: string,
): Entry | undefined {
  const languageKey = normalizeLanguageKey(language);
  const exact = entries.find((entry) => normalizeLanguageKey(entry.language) === languageKey);
  if (exact) return exact;
  const related = entries.filter((entry) => baseOf(entry.language) === baseOf(languageKey));
  return related.length === 1 ? related[0] : undefined;
}

export const pickMarkdownTranslation = (
  translations: readonly MarkdownTranslation[],
  language: string,
): string | undefined => pick(translations, language)?.markdown;

export const pickTextTranslation = (
  translations: readonly TextTranslation[],
  language: string,
): string | undefined => pick(translations, language)?.text;

/**
 * Combines two lists of translations. A newer translation replaces an older translation in the same language. Returns
 * undefined if both lists are empty.
 */
export function mergeTranslations<Entry extends { language: string }>(
  older: readonly Entry[] = [],
  newer: readonly Entry[] = [],
): Entry[] | undefined {
  const byLanguage = new Map(
    [...older, ...newer].map((entry) => [normalizeLanguageKey(entry.language), entry]),
  );
  return byLanguage.size > 0 ? [...byLanguage.values()] : undefined;
}
