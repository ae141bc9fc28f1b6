import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  SpeakerSubject,
  type TranscriptSpeaker,
  type TranscriptSpeakerSchema,
  type VoiceprintResolution,
  type VoiceprintResolutionSchema,
} from '#schema/agent/summary/v1/speaker_pb.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import { type SpeakerSubjectName, speakerSubjectName } from '#schema/readers/speakerSubject.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';

/**
 * How a speaker got a voiceprint: the service found a match, the user chose the voiceprint, or the service created a
 * new voiceprint from the recording.
 */
export interface SpeakerVoiceprintResolution {
  kind: 'matched' | 'userConfirmed' | 'discovered';
  feature_id: string;
  /** The name that the voiceprint had when it was assigned. Empty for a discovered voiceprint. */
  display_name_snapshot: string;
  /** The quality of a match. */
  score?: number;
  /** The speaker of a discovered voiceprint, which is only kept until `expires_at`. */
  speaker_id?: string;
  expires_at?: string;
}

/** A speaker of a run. The id is only valid within the run. */
export interface RunSpeaker {
  speaker_id: string;
  display_name: string;
  subject: SpeakerSubjectName;
  /** The id of this speaker among the people around the user. */
  relation_id?: string;
  voiceprint_feature_id?: string;
  voiceprint_resolution?: SpeakerVoiceprintResolution;
}

function parseVoiceprintResolution({
  outcome,
}: VoiceprintResolution): SpeakerVoiceprintResolution | undefined {
  if (!outcome.case) return undefined;
  const { case: kind, value } = outcome;
  return {
    kind,
    feature_id: value.featureId,
    display_name_snapshot: kind === 'discovered' ? '' : value.displayNameSnapshot,
    ...(kind === 'matched' && { score: value.score }),
    ...(kind === 'discovered' && {
      speaker_id: value.speakerId,
      expires_at: timestampToIso(value.expiresAt),
    }),
  };
}

export function parseRunSpeaker(speaker: TranscriptSpeaker): RunSpeaker {
  const resolution =
    speaker.voiceprintResolution && parseVoiceprintResolution(speaker.voiceprintResolution);
  return {
    speaker_id: speaker.speakerId,
    display_name: speaker.displayName,
    subject: speakerSubjectName(speaker.subject),
    relation_id: speaker.relationId || undefined,
    voiceprint_feature_id:
      (resolution ? resolution.feature_id : speaker.voiceprint?.featureId) || undefined,
    voiceprint_resolution: resolution,
  };
}

export function buildVoiceprintResolution(
  resolution?: SpeakerVoiceprintResolution,
): MessageInitShape<typeof VoiceprintResolutionSchema> | undefined {
  if (!resolution) return undefined;
  const { kind, feature_id: featureId, display_name_snapshot: displayNameSnapshot } = resolution;
  switch (kind) {
    case 'matched': {
      const value = { featureId, displayNameSnapshot, score: resolution.score ?? 0 };
      return { outcome: { case: kind, value } };
    }
    case 'userConfirmed':
      return { outcome: { case: kind, value: { featureId, displayNameSnapshot } } };
    case 'discovered': {
      const expiresAt = dateTextToTimestamp(resolution.expires_at);
      const value = { featureId, speakerId: resolution.speaker_id ?? '', expiresAt };
      return { outcome: { case: kind, value } };
    }
  }
}

/** Returns the speaker in the form that the service accepts. */
export const buildRunSpeaker = (
  speaker: RunSpeaker,
): MessageInitShape<typeof TranscriptSpeakerSchema> => ({
  speakerId: speaker.speaker_id,
  displayName: speaker.display_name,
  subject: enumValue(SpeakerSubject, speaker.subject),
  relationId: speaker.relation_id ?? '',
  voiceprintResolution: buildVoiceprintResolution(speaker.voiceprint_resolution),
});
