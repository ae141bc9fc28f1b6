import { type LiveContent, withFinished, withRevision } from '#models/live/liveContent.ts';
import { segmentSpeakerFields } from '#models/live/segmentSpeakers.ts';
import { realtimeSegmentID } from '#models/liveSummary/segmentId.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { speakerSubjectName } from '#schema/readers/speakerSubject.ts';
import {
  type TranscribeEvent,
  type TranscribePartial,
  type TranscribeRevision,
  TranscribeRevisionTarget,
  type TranscribeSegment,
} from '#schema/vorlane/recording/v1/transcribe_pb.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { realtimeSpeakerKey } from './speakerKey.ts';

/** The fields that a line has both in live events and in the stored transcript of a run. */
type SpokenLine = Pick<
  TranscribeSegment,
  'segmentId' | 'text' | 'startMs' | 'speaker' | 'translations'
>;

/** The transcription session that has created a line. */
export interface LineSource {
  sessionId: string;
  /** Where the session begins in the recording. */
  audioOffsetMs: number;
  runId: string;
}

/** Converts a time in the audio of the session into a time in the whole recording. */
function realtimeTranscriptGlobalMs(value: bigint | number, offsetMs: number): number {
  const ms = Number(value);
  return Math.max(0, Math.round(Number.isFinite(ms) ? ms + offsetMs : offsetMs));
}

const textsOf = (
  { text, startMs, speaker }: TranscribePartial | SpokenLine,
  { sessionId, audioOffsetMs, runId }: LineSource,
): Omit<LiveTranscriptSegment, 'id' | 'translations'> => ({
  text: text.trim(),
  start_ms: realtimeTranscriptGlobalMs(startMs, audioOffsetMs),
  speaker: speakerLabel(speaker?.displayName || speaker?.speakerId) || undefined,
  speaker_key: realtimeSpeakerKey(sessionId, speaker),
  speaker_subject: speaker && speakerSubjectName(speaker.subject),
  ...segmentSpeakerFields(speaker, runId),
});

/** Returns an unfinished line, or undefined if it has no words. */
export function partialLine(
  partial: TranscribePartial,
  id: string,
  source: LineSource,
): LiveTranscriptSegment | undefined {
  const line = { ...textsOf(partial, source), id, translations: [], partial: true };
  return line.text ? line : undefined;
}

/** Returns a finished line, or undefined if it has no words. `id` is used if the service sends none. */
export function finalLine(
  segment: SpokenLine,
  id: string,
  source: LineSource,
): LiveTranscriptSegment | undefined {
  const segment_id = realtimeSegmentID(source.sessionId, segment.segmentId) || undefined;
  const translations = segment.translations.map(({ language, text }) => ({ language, text }));
  const line = { ...textsOf(segment, source), id: segment_id ?? id, segment_id, translations };
  return line.text ? line : undefined;
}

/**
 * Whether a revision changes only the displayed text. Conferences ignore such revisions, and show the transcript
 * itself.
 */
const isDisplayOnly = ({ target }: TranscribeRevision): boolean =>
  target !== TranscribeRevisionTarget.UNSPECIFIED && target !== TranscribeRevisionTarget.CANONICAL;

/** Returns the live transcript after an event that finishes a line or revises earlier lines. */
export function withTranscribed(
  live: LiveContent,
  { sequence, payload }: TranscribeEvent,
  source: LineSource & { isOfConference: boolean },
): LiveContent {
  const { sessionId, isOfConference } = source;
  if (payload.case === 'segment') {
    const id = `final-${sessionId}-${sequence}-${live.segments.length}`;
    const line = finalLine(payload.value, id, source);
    return line ? withFinished(live, line) : live;
  }
  if (payload.case !== 'revision' || (isOfConference && isDisplayOnly(payload.value))) return live;
  const replacedIds = payload.value.replaces.map((id) => realtimeSegmentID(sessionId, id));
  const lines = payload.value.segments
    .map((segment) => finalLine(segment, '', source))
    .filter((line) => line !== undefined);
  return withRevision(live, replacedIds.filter(Boolean), lines);
}
