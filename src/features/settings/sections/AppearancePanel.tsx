/*
 * Puts the theme section above a card with the language menu. The panel has no state and hands
 * neither part a value or a callback, so each deals with its own choice.
 */
import { ThemeSection } from '#features/skins/themes/ThemeSection.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { LanguageGlyph } from '#ui/icons/navGlyphs.tsx';
import { LanguageMenu } from '#ui/page/LanguageMenu.tsx';
import { SettingsCard } from '../SettingsCard.tsx';
import { SettingsRow } from '../SettingsRow.tsx';

export function AppearancePanel() {
  const { t } = useTranslation();
  return (
    <>
      <ThemeSection />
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
