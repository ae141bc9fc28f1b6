import { type LanguageCode, SUPPORTED_LANGUAGES } from './supportedLanguages.ts';

/** What a language calls itself, else its code. */
export function languageLabel(code: string): string {
  if (Object.hasOwn(SUPPORTED_LANGUAGES, code))
    return SUPPORTED_LANGUAGES[code as LanguageCode].label;
  try {
    return new Intl.DisplayNames([code], { type: 'language' }).of(code) ?? code;
  } catch {
    return code;
  }
}
