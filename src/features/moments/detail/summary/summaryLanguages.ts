import type { SummaryDocument } from '#models/summary/records.ts';

interface SummaryLanguage {
  /** Empty for the original language. */
  language: string;
  document: SummaryDocument;
}

/** Returns the languages in which a summary can be read, without duplicates. The original language comes first. */
export function summaryLanguageOptions(
  primary: SummaryDocument | null | undefined,
  translations: readonly SummaryDocument[],
): SummaryLanguage[] {
  const options: SummaryLanguage[] = primary
    ? [{ language: primary.language, document: primary }]
    : [];
  for (const document of translations) {
    const { language } = document;
    if (language && options.every((option) => option.language !== language))
      options.push({ language, document });
  }
  return options;
}

export const pickSummaryDocument = (
  options: readonly SummaryLanguage[],
  selected: string,
): SummaryDocument | undefined =>
  (options.find(({ language }) => language === selected) ?? options[0])?.document;
