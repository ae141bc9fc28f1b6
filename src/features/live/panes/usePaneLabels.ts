import { useTranslation } from '#i18n/texts.ts';

/** What the panes of a live view are called, one by one and together. */
export function usePaneLabels() {
  const { t } = useTranslation();
  const transcript = t('record.liveTranscript');
  const summary = t('record.liveSummary');
  return { transcript, summary, both: `${transcript} / ${summary}` };
}
