import { voiceprintReviewApi } from '#features/speakers/review/api.ts';
import type { SpeakerVoiceprintCandidate } from '#features/speakers/review/calls.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

/** The existing voiceprints that are similar to a speaker's voice. */
export interface VoiceprintOptions {
  /** Sorted by similarity, the most similar first. */
  options: readonly SpeakerVoiceprintCandidate[];
  loading: boolean;
  /** The message for the user if the voiceprints could not be loaded. */
  error?: string;
  /** Whether the recording contains no usable sample of the voice. */
  sampleUnavailable: boolean;
  retry: () => void;
}

const none: VoiceprintOptions['options'] = [];
const unusableSample = 'VOICEPRINT_SAMPLE_UNAVAILABLE';

export function useVoiceprintCandidates(
  momentId: number,
  speakerId: string | undefined,
  transcriptRevision: number,
  enabled: boolean,
): VoiceprintOptions {
  const isWanted = enabled && speakerId !== undefined && transcriptRevision > 0;
  const { value, loading, error, reload } = useLoaded(
    isWanted ? JSON.stringify([momentId, speakerId, transcriptRevision]) : undefined,
    async (signal) => {
      try {
        const options = await voiceprintReviewApi.getSpeakerVoiceprintCandidates(
          momentId,
          speakerId!,
          transcriptRevision,
          undefined,
          signal,
        );
        return { options, sampleUnavailable: false };
      } catch (failure) {
        const code = errorCode(failure);
        if (code !== unusableSample && code !== 'VOICEPRINT_SPEAKER_NOT_FOUND') throw failure;
        return { options: none, sampleUnavailable: code === unusableSample };
      }
    },
  );
  return {
    options: value?.options ?? none,
    sampleUnavailable: value?.sampleUnavailable ?? false,
    loading,
    error: loading || error === undefined ? undefined : errorMessage(error),
    retry: () => void reload(),
  };
}
