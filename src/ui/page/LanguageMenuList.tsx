import type { ReactElement } from 'react';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { setLanguage } from '#texts/languages.ts';
import { SUPPORTED_LANGUAGES, type LanguageCode } from '#texts/supportedLanguages.ts';
import { useTranslation } from '#texts/texts.ts';

/** The languages to choose from, open at first, below the button that is given. */
export function LanguageMenuList({ children }: { children: ReactElement }) {
  const { language } = useTranslation();
  return (
    <DropdownMenu.Root modal={false} defaultOpen>
      <DropdownMenu.Trigger asChild>{children}</DropdownMenu.Trigger>
      <DropdownMenu.Content className="vl-u2-lang-menu" align="end">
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
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}
