import { t } from '#i18n/texts.ts';
import { escapeMarkdown } from '#models/export/escapeMarkdown.ts';
import { isNoSpeechFailure, isUnreadableCode } from '#models/moments/noSpeech.ts';
import type { Moment } from '#models/moments/moment.ts';

/** What a moment is about, or how far it is while nobody knows, in Markdown. */
export function momentPreviewText(moment: Moment): string {
  if (isNoSpeechFailure(moment)) return t('momentProcessing.noSpeechTitle');
  if (isUnreadableCode(moment.processing_error?.code)) return t('momentProcessing.unreadableTitle');
  return (
    moment.summary?.trim() ||
    // Of what was heard, every sign is one of its own.
    escapeMarkdown(moment.transcript_preview?.trim() ?? '') ||
    t(`moment.preview.${moment.status}`)
  );
}
