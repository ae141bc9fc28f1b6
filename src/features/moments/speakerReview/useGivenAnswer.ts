/*
 * Freezes the answer fields of a review during a save by taking them from the last review stored
 * before it, while the other fields stay current.
 */
import { useState } from 'react';
import type { SpeakerReviewState } from './useSpeakerReview.ts';

/** Returns the review, but keeps the user's answer unchanged while it is being saved. */
export function useGivenAnswer(review: SpeakerReviewState): SpeakerReviewState {
  const [given, setGiven] = useState(review);
  const isBeingSaved = review.saving && given.current?.speaker_id === review.current?.speaker_id;
  // Stored during rendering, so the caller must pass the same object when only this state changes,
  // or rendering would never settle.
  if (!isBeingSaved && given !== review) setGiven(review);
  if (!isBeingSaved) return review;
  return {
    ...review,
    draft: given.draft,
    identityLocked: given.identityLocked,
    hasVoiceAudio: given.hasVoiceAudio,
    voiceNeedsName: given.voiceNeedsName,
    canRegisterVoiceprint: given.canRegisterVoiceprint,
    registerVoiceprint: given.registerVoiceprint,
    voiceprintAdded: given.voiceprintAdded,
    voiceprintSampleUnavailable: given.voiceprintSampleUnavailable,
  };
}
