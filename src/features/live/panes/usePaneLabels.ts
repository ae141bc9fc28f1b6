import { useTranslation } from '#i18n/texts.ts';

/** Returns the names of the transcript pane and the summary pane, and a name for both. */
export function usePaneLabels() {
  const { t } = useTranslation();
  const transcript = t('record.liveTranscript');
  const summary = t('record.liveSummary');
  return { transcript, summary, both: `${transcript} / ${summary}` };
}
