import {
  type TranscribePartial,
  type TranscribeRevision,
  TranscribeRevisionTarget,
  type TranscribeSegment,
} from '#schema/vorlane/recording/v1/transcribe_pb.ts';
import { speakerSubjectName } from '#schema/readers/speakerSubject.ts';
import { segmentSpeakerFields } from './segmentSpeakers.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import type { LiveTranscriptSegment } from '#records/transcripts/liveTranscriptSegment.ts';
import { realtimeSegmentID } from '#records/liveSummary/segmentId.ts';
import { realtimeSpeakerKey } from './speakerKey.ts';
import { realtimeTranscriptGlobalMs } from './transcriptLines.ts';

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
export const isDisplayOnly = ({ target }: TranscribeRevision): boolean =>
  target !== TranscribeRevisionTarget.UNSPECIFIED && target !== TranscribeRevisionTarget.CANONICAL;

/** The lines that a revision replaces, and what comes in their place. */
export function readRevision({ replaces, segments }: TranscribeRevision, source: LineSource) {
  const replacedIds = replaces.map((id) => realtimeSegmentID(source.sessionId, id)).filter(Boolean);
  const newLines = segments
    .map((segment) => finalLine(segment, '', source))
    .filter((line) => line !== undefined);
  return { replacedIds, newLines };
}
