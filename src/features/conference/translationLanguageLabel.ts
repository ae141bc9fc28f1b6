import { SUPPORTED_LANGUAGES } from '#texts/supportedLanguages.ts';

/** A language's own name for itself; the code where nobody knows one. */
export function translationLanguageLabel(code: string): string {
  const wanted = code.trim();
  const known = Object.entries(SUPPORTED_LANGUAGES).find(
    ([key, { locale }]) => key === wanted || locale.toLowerCase() === wanted.toLowerCase(),
  );
  if (wanted === '' || known) return known?.[1].label ?? wanted;
  try {
    return new Intl.DisplayNames([wanted], { type: 'language' }).of(wanted) ?? wanted;
  } catch {
    return wanted;
  }
}
