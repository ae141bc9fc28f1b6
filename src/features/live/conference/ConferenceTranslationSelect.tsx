import { LanguageSelect, type LanguageSelectProps } from '#features/summary/LanguageSelect.tsx';
import { useTranslation } from '#i18n/texts.ts';

/** Lets a reader choose the language in which a session is shown. */
export function ConferenceTranslationSelect(props: LanguageSelectProps) {
  const { t } = useTranslation();
  return <LanguageSelect {...props} label={t('conference.translation.display')} />;
}
