import { type LanguageCode, SUPPORTED_LANGUAGES } from '#i18n/supportedLanguages.ts';

/** Returns the language that a request prefers, or English if the service doesn't support it. */
export function languageFor(accepted = ''): LanguageCode {
  const language = accepted.slice(0, 2);
  return Object.hasOwn(SUPPORTED_LANGUAGES, language) ? (language as LanguageCode) : 'en';
}
