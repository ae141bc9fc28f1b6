import { isUnderWay, type MomentStatus } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { fullContentExcerpt } from '#models/summary/fullContentExcerpt.ts';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
} from '#models/transcripts/editableTranscript.ts';
import { matchQuoteLine } from '#ui/textAnchors/transcriptAnchor.ts';
import { activeSegmentAt } from '../../playback/activeSegment.ts';

export type DetailTab = 'summary' | 'transcript';

const hasText = ({ text }: { text?: string }): boolean => Boolean(text?.trim());

/** Returns the transcript, or its first lines while the rest is loading. */
export const readableTranscript = (detail?: MomentDetail): EditableTranscript | undefined =>
  detail?.editable_transcript ?? detail?.transcript_beginning;

export const hasTranscriptContent = (detail?: MomentDetail): boolean =>
  detail !== undefined &&
  (Boolean(detail.transcript_text?.trim()) ||
    Boolean(readableTranscript(detail)?.segments.some(hasText)) ||
    detail.sources.some(hasText));

export const hasSummaryContent = ({ moment, summary_document }: MomentDetail): boolean =>
  Boolean(moment.summary?.trim()) || Boolean(summary_document?.sections.length);

/** Returns the tab that is open at first. */
export function defaultDetailTab(detail: MomentDetail, processing: boolean): DetailTab {
  const { moment } = detail;
  const isDone = !processing && !isUnderWay(moment) && moment.status !== 'failed';
  const showsWords = isDone && !hasSummaryContent(detail) && hasTranscriptContent(detail);
  return showsWords ? 'transcript' : 'summary';
}

/** Whether the service failed to write the main part of the summary. */
export function summaryBodyUnavailable({ summary_document, warnings }: MomentDetail): boolean {
  const hasBody = summary_document?.sections.some(
    (section) => section.kind === 'full_content' && fullContentExcerpt(section).trim(),
  );
  if (!summary_document || hasBody) return false;
  return warnings.some(
    ({ metadata }) =>
      metadata.component === 'full_content' && metadata.reason === 'generation_failed',
  );
}

/** Whether the conversation was pasted as text, without a recording. */
export const isTextOnlyConversation = ({ moment, sources }: MomentDetail): boolean =>
  moment.type === 'conversation' &&
  sources.some((source) => source.type === 'text' && hasText(source)) &&
  sources.every(({ type }) => type !== 'audio');

/** Returns the transcript, or undefined if it has no speakers because it was pasted as text. */
export const speakerTranscriptOf = (detail: MomentDetail): EditableTranscript | undefined =>
  isTextOnlyConversation(detail) ? undefined : (detail.editable_transcript ?? undefined);

/** Whether the lines of the transcript are still loading. */
export const areLinesLoading = (detail: MomentDetail): boolean =>
  detail.editable_transcript === undefined && !detail.transcript_load_failed;

/** Whether the first lines were loaded, but loading the rest failed. */
export const hasOnlyFirstLines = (detail: MomentDetail): boolean =>
  detail.transcript_load_failed === true &&
  !detail.editable_transcript &&
  detail.transcript_beginning !== undefined;

export const transcriptLoadFailed = (detail: MomentDetail): boolean =>
  detail.transcript_load_failed === true && !hasTranscriptContent(detail);

/** Whether the transcript is still loading or being written. */
export const isTranscriptLoading = (
  status: MomentStatus,
  loading: boolean,
  processing: boolean,
  notApplicable = false,
): boolean => !notApplicable && (loading || processing || isUnderWay({ status }));

/** Returns the segment to which a link leads. The link contains the segment's id, a quote or a time. */
export function linkedSegment(
  detail: MomentDetail | undefined,
  { segmentId, quote, start }: { segmentId: string; quote: string; start: number },
): EditableTranscriptSegment | undefined {
  const segments = readableTranscript(detail)?.segments ?? [];
  const withId = (id?: string) => segments.find(({ segment_id }) => segment_id === id);
  const named = withId(segmentId);
  if (named) return named;
  // A quote may match several lines roughly. Wait until all lines have loaded, to find the best match.
  const hasAllLines = detail && hasTranscriptContent(detail) && !areLinesLoading(detail);
  if (!hasAllLines) return undefined;
  const texts = segments.map(({ text }) => text);
  if (quote) return segments[matchQuoteLine(texts, quote)];
  return start > 0 ? withId(activeSegmentAt(segments, start)) : undefined;
}
