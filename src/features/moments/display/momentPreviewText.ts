import { t } from '#i18n/texts.ts';
import { escapeMarkdown } from '#models/export/escapeMarkdown.ts';
import type { Moment } from '#models/moments/moment.ts';
import { isNoSpeechFailure, isUnreadableCode } from '#models/moments/noSpeech.ts';

/** Returns the summary of a moment in Markdown, or else its transcript or its status. */
export function momentPreviewText(moment: Moment): string {
  if (isNoSpeechFailure(moment)) return t('momentProcessing.noSpeechTitle');
  if (isUnreadableCode(moment.processing_error?.code)) return t('momentProcessing.unreadableTitle');
  return (
    moment.summary?.trim() ||
    // The transcript is plain text, so escape characters that Markdown would interpret.
    escapeMarkdown(moment.transcript_preview?.trim() ?? '') ||
    t(`moment.preview.${moment.status}`)
  );
}
