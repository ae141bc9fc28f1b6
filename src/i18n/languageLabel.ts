import { SUPPORTED_LANGUAGES } from './supportedLanguages.ts';

/** What a language calls itself, whether its code names a country or not; the code where nobody knows it. */
export function languageLabel(code: string): string {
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
