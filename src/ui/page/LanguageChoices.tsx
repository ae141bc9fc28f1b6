/*
 * Lists the supported languages as radio items, each under its own label and marked with its
 * locale. Choosing one calls `setLanguage` with its code.
 */
import { setLanguage } from '#i18n/languages.ts';
import { SUPPORTED_LANGUAGES, type LanguageCode } from '#i18n/supportedLanguages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';

/** The menu items with which the user chooses the language of the interface. */
export function LanguageChoices() {
  // The checked item follows this value, not the click, so the mark moves once the language has
  // really changed.
  const { language } = useTranslation();
  return (
    <DropdownMenu.RadioGroup
      value={language}
      onValueChange={(code) => void setLanguage(code as LanguageCode)}
    >
      {Object.entries(SUPPORTED_LANGUAGES).map(([code, { label, locale }]) => (
        <DropdownMenu.RadioItem
          key={code}
          value={code}
          mark="check"
          lang={locale}
          className="vl-u2-lang-menu__item"
        >
          {label}
        </DropdownMenu.RadioItem>
      ))}
    </DropdownMenu.RadioGroup>
  );
}
