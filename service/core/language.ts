import { type LanguageCode, SUPPORTED_LANGUAGES } from '#i18n/supportedLanguages.ts';

/** The language that the request accepts, or English where the service does not speak it. */
export function languageFor(accepted = ''): LanguageCode {
  const language = accepted.slice(0, 2);
  return Object.hasOwn(SUPPORTED_LANGUAGES, language) ? (language as LanguageCode) : 'en';
}
