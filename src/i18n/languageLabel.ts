import { SUPPORTED_LANGUAGES } from './supportedLanguages.ts';

/** Returns the name of a language in that language, or the code if the language is unknown. */
export function languageLabel(code: string): string {
  const trimmedCode = code.trim();
  const supported = Object.entries(SUPPORTED_LANGUAGES).find(
    ([key, { locale }]) =>
      key === trimmedCode || locale.toLowerCase() === trimmedCode.toLowerCase(),
  );
  if (trimmedCode === '' || supported) return supported?.[1].label ?? trimmedCode;
  try {
    return (
      new Intl.DisplayNames([trimmedCode], { type: 'language' }).of(trimmedCode) ?? trimmedCode
    );
  } catch {
    return trimmedCode;
  }
}
