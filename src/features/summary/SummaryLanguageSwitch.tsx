import { useTranslation } from '#i18n/texts.ts';
import { LanguageSelect, type LanguageSelectProps } from './LanguageSelect.tsx';

/** Chooses between a summary as it was written and its translations. */
export function SummaryLanguageSwitch(props: LanguageSelectProps) {
  const { t } = useTranslation();
  return <LanguageSelect {...props} label={t('detail.summaryLanguage')} />;
}
