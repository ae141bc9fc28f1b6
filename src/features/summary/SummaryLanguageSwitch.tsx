import { useTranslation } from '#i18n/texts.ts';
import { LanguageSelect, type LanguageSelectProps } from './LanguageSelect.tsx';

/** Lets the user choose between the original summary and its translations. */
export function SummaryLanguageSwitch(props: LanguageSelectProps) {
  const { t } = useTranslation();
  return <LanguageSelect {...props} label={t('detail.summaryLanguage')} />;
}
