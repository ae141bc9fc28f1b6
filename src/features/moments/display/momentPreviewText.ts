import { t } from '#i18n/texts.ts';
import { escapeMarkdown } from '#models/export/escapeMarkdown.ts';
import { isNoSpeechFailure, isUnreadableCode } from '#models/moments/noSpeech.ts';
import type { Moment } from '#models/moments/moment.ts';

/** What a note says is Markdown, what was said is not. */
const previewOf = ({ type, transcript_preview = '' }: Moment): string =>
  type === 'note' || type === 'reflection'
    ? transcript_preview
    : escapeMarkdown(transcript_preview);

/** What a moment is about, or how far it is while nobody knows, in Markdown. */
export function momentPreviewText(moment: Moment): string {
  if (isNoSpeechFailure(moment)) return t('momentProcessing.noSpeechTitle');
  if (isUnreadableCode(moment.processing_error?.code)) return t('momentProcessing.unreadableTitle');
  return moment.summary?.trim() || previewOf(moment).trim() || t(`moment.preview.${moment.status}`);
}
