import type { ReactElement } from 'react';
import { Menu } from '#ui/base/Menu.tsx';
import { setLanguage, SUPPORTED_LANGUAGES, type LanguageCode } from '#ui/i18n/languages.ts';
import { useTranslation } from '#ui/i18n/texts.ts';

/** The languages to choose from, open at first, below the button that is given. */
export function LanguageMenuList({ children }: { children: ReactElement }) {
  const { language } = useTranslation();
  return (
    <Menu.Root modal={false} defaultOpen>
      <Menu.Trigger asChild>{children}</Menu.Trigger>
      <Menu.Content className="vl-u2-lang-menu" align="end">
        <Menu.Choices
          value={language}
          onValueChange={(code) => void setLanguage(code as LanguageCode)}
        >
          {Object.entries(SUPPORTED_LANGUAGES).map(([code, { label, locale }]) => (
            <Menu.Choice key={code} value={code} lang={locale} className="vl-u2-lang-menu__item">
              {label}
            </Menu.Choice>
          ))}
        </Menu.Choices>
      </Menu.Content>
    </Menu.Root>
  );
}
