/*
 * Turns transcript messages of the service into plain objects that can be edited and stored.
 * `mapEditableTranscript` first builds one lookup of speaker names from the speaker map, then
 * hands it to `parseTranscriptSegment` for each segment, so that all lines of a person resolve
 * against the same names. Segments keep the order of the message. Empty ids become undefined on
 * the way, so optional fields can be tested for presence alone.
 */
import type { SpeakerMap, SpeakerMapMessage } from '#models/speakers/map/speakerMap.ts';
import {
  type SpeakerNameMap,
  speakerNameOf,
  speakerNamesFromMap,
} from '#models/speakers/speakerNames.ts';
import {
  type MomentTranscript,
  type TranscriptSegment,
  TranscriptSegmentOrigin,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import { speakerSubjectName } from '#schema/readers/speakerSubject.ts';
import { timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** A stretch of speech by one person. */
export interface EditableTranscriptSegment {
  segment_id: string;
  text: string;
  speaker_id?: string;
  /** The original speaker, from before speakers were merged. */
  source_speaker_id?: string;
  speaker_display_name?: string;
  /**
   * Unset when the service leaves the subject unspecified, so there is no third word to handle.
   */
  speaker_subject?: 'self' | 'other';
  speaker_relation_id?: string;
  /** Counted from the beginning of the recording. */
  start_ms: number;
  /**
   * Unset when the message has no duration, which differs from a duration of 0.
   */
  duration_ms?: number;
  origin: WordOf<typeof TranscriptSegmentOrigin>;
  last_edited_at?: string;
  translations?: { language: string; text: string }[];
}

export interface EditableTranscript {
  run_id: string;
  moment_id?: string;
  /** Increases with every edit. */
  revision: number;
  etag: string;
  user_edited: boolean;
  segments: EditableTranscriptSegment[];
  languages?: string[];
  generated_at?: string;
  updated_at?: string;
  /** The revision of the speaker map that contains the names, as a decimal number. */
  speaker_map_revision?: string;
}

/** A change of a transcript. An `upsert` without `segment_id` adds a segment. */
export type TranscriptEditInput =
  | {
      kind: 'upsert';
      segment_id?: string;
      text: string;
      duration_ms?: number;
      after_segment_id?: string;
    }
  | { kind: 'delete'; segment_id: string };

/**
 * Resolves the speaker's name in `names` first and falls back to the name in the segment. If the
 * map says "Ana" and the segment says "Speaker 1", the result is "Ana". Without a map, the lookup
 * is empty.
 */
export function parseTranscriptSegment(
  segment: TranscriptSegment,
  names: SpeakerNameMap = new Map(),
): EditableTranscriptSegment {
  const { speaker, durationMs, translations } = segment;
  const subject = speakerSubjectName(speaker?.subject);
  // `||` turns empty strings into undefined, but the duration is compared with undefined, so that
  // 0 stays 0. An origin without a known word counts as 'generated', and an empty list of
  // translations is left out.
  return {
    segment_id: segment.segmentId,
    text: segment.text,
    speaker_id: speaker?.speakerId || undefined,
    source_speaker_id: speaker?.sourceSpeakerId || undefined,
    speaker_display_name:
      (speaker && (speakerNameOf(speaker, names) || speaker.displayName)) || undefined,
    speaker_subject: subject === 'unspecified' ? undefined : subject,
    speaker_relation_id: speaker?.relationId || undefined,
    start_ms: Number(segment.startMs),
    duration_ms: durationMs === undefined ? undefined : Number(durationMs),
    origin: enumWord(TranscriptSegmentOrigin, segment.origin) ?? 'generated',
    last_edited_at: timestampToIso(segment.lastEditedAt),
    translations:
      translations.length > 0
        ? translations.map(({ language, text }) => ({ language, text }))
        : undefined,
  };
}

export function mapEditableTranscript(
  transcript: MomentTranscript,
  speakerMap?: SpeakerMap | SpeakerMapMessage,
): EditableTranscript {
  const names = speakerNamesFromMap(speakerMap);
  // `languages` is the array of the message itself, not a copy, so changing one changes the other.
  // The segments are new objects.
  return {
    run_id: transcript.runId,
    moment_id: transcript.momentId || undefined,
    revision: toSafeInteger(transcript.revision, 'transcript revision'),
    etag: transcript.etag,
    user_edited: transcript.userEdited,
    segments: transcript.segments.map((segment) => parseTranscriptSegment(segment, names)),
    languages: transcript.languages,
    generated_at: timestampToIso(transcript.generatedAt),
    updated_at: timestampToIso(transcript.updatedAt),
    speaker_map_revision: String(transcript.speakerMapRevision),
  };
}
