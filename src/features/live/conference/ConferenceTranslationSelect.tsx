import { LanguageSelect, type LanguageSelectProps } from '#features/summary/LanguageSelect.tsx';
import { useTranslation } from '#i18n/texts.ts';

/** Chooses the language in which somebody reads a session. */
export function ConferenceTranslationSelect(props: LanguageSelectProps) {
  const { t } = useTranslation();
  return <LanguageSelect {...props} label={t('conference.translation.display')} />;
}
