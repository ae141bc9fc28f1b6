import { SUPPORTED_LANGUAGES } from './supportedLanguages.ts';

/** Returns the name of a language in that language, or the code if the language is unknown. */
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
