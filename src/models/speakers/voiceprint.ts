/*
 * Turns voiceprint messages of the service into plain records with words for enums, ISO texts for
 * times and undefined for empty optional texts. `readVoiceprint` unwraps a response and hands its
 * message to `parseVoiceprint`, which checks the id and the status and then converts the samples
 * one by one. A failed check throws, so a caller gets a whole voiceprint or none.
 */
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import { type SpeakerSubjectName, speakerSubjectName } from '#schema/readers/speakerSubject.ts';
import {
  type Voiceprint as VoiceprintMessage,
  type VoiceprintResponse,
  type VoiceprintSample as VoiceprintSampleMessage,
  VoiceprintSampleScene,
  VoiceprintSampleSource,
  VoiceprintStatus,
} from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import {
  invalidReply,
  requirePart,
  timestampToIso,
  toSafeInteger,
} from '#transport/calls/replyChecks.ts';

/** A recording of a voice, from which a voiceprint was built. */
export interface VoiceprintSample {
  sample_id: string;
  invalidated: boolean;
  /**
   * 'session_speaker' is excluded because `parseSample` replaces it with 'moment_speaker'.
   */
  source: 'unspecified' | Exclude<WordOf<typeof VoiceprintSampleSource>, 'session_speaker'>;
  scene: 'unspecified' | WordOf<typeof VoiceprintSampleScene>;
  label?: string;
  quality_score?: number;
  duration_ms?: number;
  created_at?: string;
}

/** The service's model of a person's voice. */
export interface Voiceprint {
  feature_id: string;
  display_name: string;
  sample_label: string;
  sample_count: number;
  /** A decimal number. */
  content_revision?: string;
  matching_sample_count?: number;
  quality_score: number;
  match_threshold: number;
  /**
   * There is no 'unspecified' here, unlike for a sample's source and scene: a status without a
   * known word is an error.
   */
  status: 'active' | 'deleted' | 'pending';
  subject: SpeakerSubjectName;
  /** The id of this person among the people around the user. */
  linked_relation_id?: string;
  samples: VoiceprintSample[];
  created_at?: string;
  updated_at?: string;
  pending_expires_at?: string;
}

/**
 * Tolerates a source or scene without a known word and reports it as 'unspecified', so that such a
 * sample doesn't make the whole voiceprint unreadable. An absent duration stays undefined, while a
 * duration of 0 is still converted, because the check compares with undefined and not with falsy
 * values.
 */
function parseSample(sample: VoiceprintSampleMessage): VoiceprintSample {
  const source = enumWord(VoiceprintSampleSource, sample.source) ?? 'unspecified';
  return {
    sample_id: sample.sampleId,
    invalidated: sample.invalidated,
    source: source === 'session_speaker' ? 'moment_speaker' : source,
    scene: enumWord(VoiceprintSampleScene, sample.scene) ?? 'unspecified',
    label: sample.label || undefined,
    quality_score: sample.qualityScore,
    duration_ms:
      sample.durationMs === undefined
        ? undefined
        : toSafeInteger(sample.durationMs, 'voiceprint sample duration_ms'),
    created_at: timestampToIso(sample.createdAt),
  };
}

/**
 * Also used for the result of a registration. Nothing is caught here, so an error while converting
 * one sample rejects the whole voiceprint. An empty `linkedRelationId` becomes undefined, but a
 * `contentRevision` of 0 is kept as '0', since `?.` only skips a missing value.
 */
export function parseVoiceprint(voiceprint: VoiceprintMessage): Voiceprint {
  const feature_id = requirePart(voiceprint.featureId, 'feature_id');
  const status = enumWord(VoiceprintStatus, voiceprint.status);
  // The message contains the raw status number, because there is no word to show for it.
  if (!status) throw invalidReply(`unsupported voiceprint status ${voiceprint.status}`);
  return {
    feature_id,
    display_name: voiceprint.displayName,
    sample_label: voiceprint.sampleLabel,
    sample_count: voiceprint.sampleCount,
    content_revision: voiceprint.contentRevision?.toString(),
    matching_sample_count: voiceprint.matchingSampleCount,
    quality_score: voiceprint.qualityScore,
    match_threshold: voiceprint.matchThreshold,
    status,
    subject: speakerSubjectName(voiceprint.subject),
    linked_relation_id: voiceprint.linkedRelationId || undefined,
    samples: voiceprint.samples.map(parseSample),
    created_at: timestampToIso(voiceprint.createdAt),
    updated_at: timestampToIso(voiceprint.updatedAt),
    pending_expires_at: timestampToIso(voiceprint.pendingExpiresAt),
  };
}

/** Reads the voiceprint from a response. Throws if there is none. */
export const readVoiceprint = ({ voiceprint }: VoiceprintResponse): Voiceprint =>
  parseVoiceprint(requirePart(voiceprint, 'voiceprint'));
