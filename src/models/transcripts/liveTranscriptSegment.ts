import type { SpeakerSubjectName } from '#schema/readers/speakerSubject.ts';
import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';

/** A line of a transcript while it is being written. */
export interface LiveTranscriptSegment {
  /** Unique in the list. */
  id: string;
  /** The service's own id, by which summaries and corrections refer to the line: see `realtimeSegmentID`. */
  segment_id?: string;
  text: string;
  translations: { language: string; text: string }[];
  /** From the beginning of the recording. */
  start_ms?: number;
  duration_ms?: number;
  /** A name, or the bare id of the speaker. */
  speaker?: string;
  speaker_subject?: SpeakerSubjectName;
  /** All lines of one person share it. */
  speaker_key?: string;
  speaker_id?: string;
  /** Whom the recognition heard, before speakers were merged. */
  source_speaker_id?: string;
  /** The run in which the speaker ids hold. */
  speaker_scope_id?: string;
  voiceprint_feature_id?: string;
  /** The speaker as the line itself described it. */
  speaker_identity?: RunSpeaker;
  /** Still being recognised. */
  partial?: boolean;
  /** Of the event that brought the line. */
  event_sequence?: number;
}
