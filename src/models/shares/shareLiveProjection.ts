/*
 * Builds the view of a shared recording from a snapshot, then derives a new view from each later
 * event. A snapshot sets all parts, while the update events replace one part and copy the others,
 * so a view is never changed in place. The caller keeps the view and passes it back in with the
 * next event. Both paths use the same helpers for state, summary and transcript, which keeps their
 * checks identical.
 */
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type SharedLiveSummary,
  type SharedRecordingLiveEvent,
  type SharedRecordingLiveSnapshot,
  SharedRecordingState,
} from '#schema/vorlane/sharing/v1/live_pb.ts';
import { ShareContentMode } from '#schema/vorlane/sharing/v1/share_link_pb.ts';
import type { SharedTranscript } from '#schema/vorlane/sharing/v1/shared_transcript_pb.ts';
import { invalidReply } from '#transport/calls/replyChecks.ts';

export type SharedRecordingStateName = WordOf<typeof SharedRecordingState>;

/** The parts of a recording in progress that a visitor can see. */
export interface SharedLiveView {
  state: SharedRecordingStateName;
  /** The summary of the recording so far. */
  markdown: string;
  transcript: EditableTranscript | null;
}

/** The content of a link: the moment as it is, or a recording that visitors can follow live. */
export type ShareContentModeName = WordOf<typeof ShareContentMode>;

export const shareContentModeName = (mode: ShareContentMode): ShareContentModeName =>
  enumWord(ShareContentMode, mode) ?? 'snapshot';

/**
 * A state without a word becomes "waiting", so an unfamiliar state doesn't stop the live view.
 */
const stateName = (state: SharedRecordingState): SharedRecordingStateName =>
  enumWord(SharedRecordingState, state) ?? 'waiting';

/**
 * Blocks take precedence over the whole text. With the blocks "# A" and "b", the result is "# A",
 * an empty line and "b", and `markdown` is ignored.
 */
export function joinLiveSummaryMarkdown(summary?: SharedLiveSummary): string {
  const { blocks = [], markdown = '' } = summary ?? {};
  return blocks.length > 0 ? blocks.map((block) => block.markdown).join('\n\n') : markdown;
}

function milliseconds(time: bigint, field: 'start_ms' | 'duration_ms'): number {
  const number = Number(time);
  // The check follows the conversion because Number rounds large values: 9007199254740993n becomes
  // 9007199254740992, which is no longer a safe integer and is refused.
  if (Number.isSafeInteger(number) && number >= 0) return number;
  throw invalidReply(`shared transcript ${field} is out of range`);
}

/** Returns null if the transcript has no segments. */
export function mapSharedTranscript(
  transcript: SharedTranscript | undefined,
  momentId: number,
): EditableTranscript | null {
  if (!transcript?.segments.length) return null;
  return {
    run_id: '',
    moment_id: String(momentId),
    revision: 0,
    etag: '',
    user_edited: false,
    segments: transcript.segments.map((segment) => {
      // One incomplete segment rejects the whole transcript, so no line disappears unnoticed.
      if (!segment.segmentId || !segment.text)
        throw invalidReply('shared transcript segment id and text are required');
      return {
        segment_id: segment.segmentId,
        text: segment.text,
        speaker_display_name: segment.speakerDisplayName || undefined,
        start_ms: milliseconds(segment.startMs, 'start_ms'),
        duration_ms: milliseconds(segment.durationMs, 'duration_ms'),
        origin: 'generated',
      };
    }),
  };
}

export const projectLiveSnapshot = (
  { state, summary, transcript }: SharedRecordingLiveSnapshot,
  momentId: number,
): SharedLiveView => ({
  state: stateName(state),
  markdown: joinLiveSummaryMarkdown(summary),
  transcript: mapSharedTranscript(transcript, momentId),
});

/** Returns the view after an event, or undefined if the link has ended. */
export function applyLiveEvent(
  view: SharedLiveView | undefined,
  { event }: SharedRecordingLiveEvent,
  momentId: number,
): SharedLiveView | undefined {
  // This must come before the check for a missing view, because a snapshot is what creates the
  // first view.
  if (event.case === 'snapshot') return projectLiveSnapshot(event.value, momentId);
  if (event.case === 'accessEnded') return undefined;
  // An update changes only one part, so without a snapshot there is nothing to complete it with.
  // This also drops updates that arrive after the access has ended.
  if (!view) return view;
  switch (event.case) {
    case 'transcriptUpdate':
      return { ...view, transcript: mapSharedTranscript(event.value, momentId) };
    case 'summaryUpdate':
      return { ...view, markdown: joinLiveSummaryMarkdown(event.value) };
    case 'stateChanged':
      return { ...view, state: stateName(event.value) };
    default:
      // An event of another kind returns the same object, so a comparison by reference shows no
      // change.
      return view;
  }
}
