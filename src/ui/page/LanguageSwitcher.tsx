/*
 * Offers the supported languages in a native select, with an icon beside it. A choice goes to
 * `setLanguage` as a language code.
 */
import { setLanguage } from '#i18n/languages.ts';
import { SUPPORTED_LANGUAGES, type LanguageCode } from '#i18n/supportedLanguages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { ChevronsUpDownIcon } from '#ui/icons/icons.ts';

/** A compact selection of the interface language, for a row of a menu. */
export function LanguageSwitcher({ className }: { className?: string }) {
  // The select is controlled by `language`, so it shows a new choice only once the translation
  // hook returns it.
  const { t, language } = useTranslation();
  return (
    <span className={cn('vl-u2-lang-switcher', className)}>
      <select
        aria-label={t('userMenu.language')}
        value={language}
        onChange={(event) => void setLanguage(event.target.value as LanguageCode)}
      >
        {Object.entries(SUPPORTED_LANGUAGES).map(([code, { label, locale }]) => (
          <option key={code} value={code} lang={locale}>
            {label}
          </option>
        ))}
      </select>
      <ChevronsUpDownIcon size={13} />
    </span>
  );
}
