/*
 * Keeps the voice sample and its loading state for one speaker of one moment. Loading and playback
 * failures both go through `change`, which writes only while the stored key still belongs to the
 * speaker for whom the call was made.
 */
import { useState } from 'react';
import type { SpeakerVoicePreview } from '#features/speakers/voicePreviews.ts';
import { voiceprintApi } from '#features/speakers/voiceprints/api.ts';
import type { SpeakerReviewCandidate } from './candidates.ts';

interface SpeakerAudio {
  preview?: SpeakerVoicePreview;
  previewLoading: boolean;
  /** Set when the sound could not be loaded or played. */
  audioUnavailable: boolean;
}

const silence: SpeakerAudio = { previewLoading: false, audioUnavailable: false };

/** Loads the voice sample of the current speaker. The state is reset for the next speaker. */
export function useSpeakerAudio(
  momentId: number,
  speaker: SpeakerReviewCandidate | undefined,
  onFailure: () => void,
) {
  // A string, so that a new candidate object for the same speaker, such as after a reload, doesn't
  // discard the loaded sound.
  const subject = speaker && JSON.stringify([momentId, speaker.speaker_id]);
  const [{ audio, ...known }, setAudio] = useState({ subject, audio: silence });
  if (known.subject !== subject) setAudio({ subject, audio: silence });
  // Each call keeps the `subject` of its own render. If the sample of speaker A arrives when B is
  // current, the keys differ and the state stays as it is.
  const change = (step: Partial<SpeakerAudio>) =>
    setAudio((now) =>
      now.subject === subject ? { subject, audio: { ...now.audio, ...step } } : now,
    );

  return {
    ...audio,
    markAudioUnavailable: () => change({ audioUnavailable: true }),

    async loadPreview(): Promise<void> {
      if (!speaker?.preview_available) return;
      change({ previewLoading: true });
      try {
        const preview = await voiceprintApi.getSpeakerVoicePreview(momentId, speaker.speaker_id);
        change({ preview, previewLoading: false, audioUnavailable: false });
      } catch {
        change({ previewLoading: false, audioUnavailable: true });
        onFailure();
      }
    },
  };
}
