/*
 * Lays out the appearance settings: the theme section first, then a card whose single row carries
 * the language menu as its action. No state is held here; the children get nothing but their text,
 * icon and class.
 */
import { LanguageGlyph } from '#shell/sidebar/navItems.tsx';
import { Ui2ThemeSection } from '#skins/ui2/Ui2ThemeSection.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { LanguageMenu } from '#ui/page/LanguageMenu.tsx';
import { SettingsCard } from '../SettingsCard.tsx';
import { SettingsRow } from '../SettingsRow.tsx';

export function AppearancePanel() {
  const { t } = useTranslation();
  return (
    <>
      <Ui2ThemeSection />
      <SettingsCard>
        <SettingsRow
          icon={LanguageGlyph}
          label={t('settings.language')}
          action={<LanguageMenu className="-mr-2" />}
        />
      </SettingsCard>
    </>
  );
}
