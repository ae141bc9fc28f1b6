import {
  type TranscribeEvent,
  type TranscribePartial,
  type TranscribeRevision,
  TranscribeRevisionTarget,
  type TranscribeSegment,
} from '#schema/vorlane/recording/v1/transcribe_pb.ts';
import { speakerSubjectName } from '#schema/readers/speakerSubject.ts';
import { type LiveContent, withFinished, withRevision } from '#models/live/liveContent.ts';
import { segmentSpeakerFields } from '#models/live/segmentSpeakers.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { realtimeSegmentID } from '#models/liveSummary/segmentId.ts';
import { realtimeSpeakerKey } from './speakerKey.ts';

/** A line as both the recorder and the transcript of a run tell it. */
type SpokenLine = Pick<
  TranscribeSegment,
  'segmentId' | 'text' | 'startMs' | 'speaker' | 'translations'
>;

/** The transcription session that lines come from. */
export interface LineSource {
  sessionId: string;
  /** Where the session begins in the recording. */
  audioOffsetMs: number;
  runId: string;
}

/** A time of the session's audio on the time line of the whole recording. */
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

/** Nothing for a line without words. */
export function partialLine(
  partial: TranscribePartial,
  id: string,
  source: LineSource,
): LiveTranscriptSegment | undefined {
  const line = { ...textsOf(partial, source), id, translations: [], partial: true };
  return line.text ? line : undefined;
}

/** A finished line. The id serves where the service gives none; without words there is no line. */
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

/** Conferences show the transcript itself, without what is only rewritten for display. */
const isDisplayOnly = ({ target }: TranscribeRevision): boolean =>
  target !== TranscribeRevisionTarget.UNSPECIFIED && target !== TranscribeRevisionTarget.CANONICAL;

/** The content after the service has finished a line, or written some anew. */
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
