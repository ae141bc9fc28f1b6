import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import type { SpeakerSubjectName } from '#schema/readers/speakerSubject.ts';

/** A line of a transcript during the recording. */
export interface LiveTranscriptSegment {
  /** Unique in the list of lines. */
  id: string;
  /** The service's id of the line, to which summaries and corrections refer. See `realtimeSegmentID`. */
  segment_id?: string;
  text: string;
  translations: { language: string; text: string }[];
  /** Counted from the beginning of the recording. */
  start_ms?: number;
  duration_ms?: number;
  /** The name of the speaker, or the speaker's id if there is no name. */
  speaker?: string;
  speaker_subject?: SpeakerSubjectName;
  /** The same for all lines of a person. */
  speaker_key?: string;
  speaker_id?: string;
  /** The original speaker, from before speakers were merged. */
  source_speaker_id?: string;
  /** The run to which the speaker ids belong. */
  speaker_scope_id?: string;
  voiceprint_feature_id?: string;
  /** The data about the speaker that the service sent with the line. */
  speaker_identity?: RunSpeaker;
  /** Whether the line is still being recognised. */
  partial?: boolean;
  /** The sequence number of the event that contained the line. */
  event_sequence?: number;
}
