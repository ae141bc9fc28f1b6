/*
 * Decides from a moment's detail whether a summary can be written or renewed, whether it is
 * outdated, and whether the transcript can be edited. The functions are independent checks without
 * state of their own. Ownership and read-only access aren't considered here, so callers must add
 * them.
 */
import { isUnderWay, type MomentSource } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isReadable, isStored, isTextSourcedDetail } from '#models/moments/textSource.ts';
import type { SummaryCapabilities } from '#models/summary/capabilities/summaryCapabilities.ts';
import { editableSourceTranscript } from '#models/transcripts/sourceText.ts';
import { hasTranscriptContent, readableTranscript, speakerTranscriptOf } from './content.ts';

const isFilledLink = ({ type, uri }: MomentSource): boolean =>
  type === 'link' && Boolean(uri?.trim());

const isImageAttachment = (source: MomentSource): boolean =>
  source.type === 'image' && isStored(source) && Boolean(source.mime_type?.startsWith('image/'));

/**
 * A source without a size or type fails, because the defaults are 0 and an empty string.
 */
const isMediaSource = ({ uri, size_bytes = 0, mime_type = '' }: MomentSource): boolean =>
  Boolean(uri?.trim()) && size_bytes > 0 && /^(audio|video)\//i.test(mime_type);

/** Whether the moment has any content that can be summarized. */
export const canGenerateMomentSummary = ({ moment, sources }: MomentDetail): boolean =>
  sources.some(
    (source) => isReadable(source) || isFilledLink(source) || isImageAttachment(source),
  ) ||
  (Boolean(moment.duration_sec) && sources.some(isMediaSource));

/**
 * Even where the capability is given, a moment with transcript revision 0 is refused.
 */
export const canRegenerateMomentSummary = (
  { moment }: MomentDetail,
  capabilities?: SummaryCapabilities,
): boolean => capabilities?.transcript_editing_supported === true && moment.transcript_revision > 0;

/** Whether the transcript was corrected after the summary had been written, and after the last edit of the summary. */
export function isSummaryOutdated(detail: MomentDetail): boolean {
  // Without updated_at the result is false, since no time sorts before an empty string.
  const { user_edited, updated_at = '' } = readableTranscript(detail) ?? {};
  const { generated_at, sections = [] } = detail.summary_document ?? {};
  if (!user_edited || !generated_at) return false;
  const lastEdits = sections.map(({ last_edited_at = '' }) => last_edited_at);
  // Times are compared as strings, which is right only while they share one format and time zone.
  // A section that was never edited yields an empty string and so doesn't count against a dated
  // correction.
  return [generated_at, ...lastEdits].every((time) => time < updated_at);
}

export function canEditMomentTranscript(
  detail: MomentDetail | undefined,
  capabilities: SummaryCapabilities | undefined,
  processing: boolean,
  recordingInProgress: boolean,
): boolean {
  if (!detail || !capabilities?.transcript_editing_supported || recordingInProgress) return false;
  // A note is the user's own text, which can be edited even before it has a summary.
  if (isTextSourcedDetail(detail)) return editableSourceTranscript(detail) !== undefined;
  // A conversation pasted as text has no speaker transcript, so it is refused here.
  return (
    Boolean(speakerTranscriptOf(detail)?.segments.length) &&
    hasTranscriptContent(detail) &&
    !processing &&
    !isUnderWay(detail.moment)
  );
}
