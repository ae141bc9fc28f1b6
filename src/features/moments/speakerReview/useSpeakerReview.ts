import { useCallback, useEffect, useMemo } from 'react';
import { whenIdle } from '#base/whenIdle.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { nameOfSubject } from '#features/speakers/nameOfSubject.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../momentStore.ts';
import { useMomentSuggestions } from '../useMomentSuggestions.ts';
import { addVoiceprint } from './addVoiceprint.ts';
import {
  mergeSpeakerReviewCandidates,
  pendingSpeakerCount,
  speakersFromTranscript,
} from './candidates.ts';
import {
  choiceOf,
  choiceOfVoiceprint,
  confirmedSpeakers,
  draftOf,
  isIdentityLocked,
  isUserAmongOthers,
  type SpeakerProgress,
  speakersInReview,
  voiceKeeping,
  withEverybody,
  withSpeaker,
} from './reviewProgress.ts';
import { speakerPatchOf, type SpeakerReviewChoice } from './speakerChoice.ts';
import { useRecordingClip } from './useRecordingClip.ts';
import { useReviewProgress } from './useReviewProgress.ts';
import { useSpeakerAudio } from './useSpeakerAudio.ts';
import { useSpeakerConfirmation } from './useSpeakerConfirmation.ts';
import { useVoiceprintCandidates } from './useVoiceprintCandidates.ts';

/**
 * Manages the speaker review of a moment. The user names one speaker after the other, and each name is saved at once.
 */
export function useSpeakerReview(
  momentId: number,
  detail: MomentDetail | undefined,
  enabled = true,
) {
  const { t } = useTranslation();
  const showToast = useToast();
  const isReviewed = enabled && momentId > 0;
  const prompt = useMomentStore((store) => store.speakerReviews[momentId]);
  const { suggestions, settled } = useMomentSuggestions(momentId, isReviewed);
  const ownName = useAuthStore(({ user }) => getUserDisplayName(user));
  const voiceprints = useVoiceprintStore((store) => store.items);
  const hasVoiceprints = useVoiceprintStore(
    ({ items, error }) => items !== null || error !== undefined,
  );
  useEffect(
    () => (isReviewed ? whenIdle(() => void useVoiceprintStore.getState().load()) : undefined),
    [isReviewed],
  );

  const candidatesIn = useCallback(
    (moment?: MomentDetail) =>
      mergeSpeakerReviewCandidates(speakersFromTranscript(moment), prompt, suggestions, momentId),
    [prompt, suggestions, momentId],
  );
  const candidates = useMemo(() => candidatesIn(detail), [candidatesIn, detail]);
  const [progress, review] = useReviewProgress(momentId, prompt);
  const { current, ...place } = speakersInReview(candidates, progress);
  const currentProgress: SpeakerProgress = (current && progress.speakers[current.speaker_id]) ?? {};
  const draft =
    current &&
    choiceOf(current, currentProgress, voiceprints, {
      name: ownName,
      isFound: isUserAmongOthers(current.speaker_id, candidates, progress),
    });

  const voiceprintOptions = useVoiceprintCandidates(
    momentId,
    current?.speaker_id,
    detail?.editable_transcript?.revision ?? prompt?.transcript_revision ?? 0,
    isReviewed,
  );
  const { audioUnavailable, ...audio } = useSpeakerAudio(momentId, current, () =>
    review.set({ error: t('share.recordingFailed') }),
  );
  const { recordingClip, renewClip } = useRecordingClip(momentId, detail, current?.speaker_id);

  const hasVoiceAudio =
    !audioUnavailable &&
    Boolean(current?.preview_available || audio.preview?.download_url || recordingClip);
  const voice = voiceKeeping(current, progress, {
    hasAudio: hasVoiceAudio,
    hasSample: !voiceprintOptions.sampleUnavailable,
    name: draft?.display_name ?? '',
  });

  const suggestionId = current?.suggestion?.suggestion_id;
  const isSuggestionBusy = usePersonalizationStore(
    ({ busySuggestionIds }) =>
      suggestionId !== undefined && busySuggestionIds.includes(suggestionId),
  );

  const confirmCurrent = useSpeakerConfirmation({
    momentId,
    detail,
    candidates,
    candidatesIn,
    current,
    draft,
    keepsVoice: voice.isWanted,
    review,
  });

  const changeSpeaker = (step: SpeakerProgress) =>
    current &&
    review.set((now) => ({
      ...withSpeaker(now, current.speaker_id, step),
      selected: current.speaker_id,
    }));

  function updateDraft(patch: Partial<SpeakerReviewChoice>): void {
    if (!current || currentProgress.unansweredEnrollment) return;
    changeSpeaker({ draft: { ...draftOf(current, currentProgress), ...patch } });
    review.set({ error: undefined });
  }

  return {
    reviewId: prompt?.review_id,
    candidates,
    /** The speaker whom the user is naming. */
    current,
    /** The details that a confirmation would save for the current speaker. */
    draft,
    ...place,
    /** The number of speakers whom the user still has to confirm. */
    pending: pendingSpeakerCount(candidates, confirmedSpeakers(progress)),
    /** Whether the suggestions and voiceprints have loaded. The suggested details of a speaker depend on them. */
    isReady: settled && hasVoiceprints,
    showAll: progress.showAll,
    saving: currentProgress.answer !== undefined || progress.registering,
    error: progress.error,

    ...audio,
    recordingClip,
    async markAudioUnavailable(): Promise<void> {
      // The URL of the clip may have changed, so try the new one first.
      if (audio.preview || !(await renewClip())) audio.markAudioUnavailable();
    },
    hasVoiceAudio,
    voiceprintOptions,
    voiceprintSampleUnavailable: voiceprintOptions.sampleUnavailable && !voice.isKept,
    /** Whether a voiceprint can be created as soon as the speaker has a name. */
    voiceNeedsName: voice.needsName,
    /** Whether a confirmation can also create a voiceprint. `registerVoiceprint` tells whether it will. */
    canRegisterVoiceprint: voice.isSuggested,
    registerVoiceprint: voice.isWanted,
    voiceprintAdded: voice.isKept,
    addingVoiceprint: progress.registering || isSuggestionBusy,
    /**
     * Whether the details are locked, because a request for a voiceprint got no response and must be repeated
     * unchanged.
     */
    voiceprintInputLocked: currentProgress.unansweredEnrollment !== undefined,
    /** Whether the user can't change if the speaker is "me", because the voiceprints already show that. */
    identityLocked:
      current !== undefined && isIdentityLocked(current, currentProgress, voiceprints),

    confirmCurrent,

    updateDraft,

    /** Sets whether the speaker is the user. */
    chooseSubject(subject: 'self' | 'other'): void {
      if (!current || !draft) return;
      const { display_name: name } = draft;
      const display_name = nameOfSubject(subject, name, current.display_name, ownName);
      updateDraft({ subject, display_name });
    },

    /** Assigns a voiceprint to the speaker. Without an argument, the assignment is removed. */
    chooseVoiceprint(voiceprint?: Voiceprint): void {
      if (!current || currentProgress.answer || currentProgress.unansweredEnrollment) return;
      const choice = voiceprint && choiceOfVoiceprint(current.speaker_id, voiceprint);
      changeSpeaker({ voiceprint, draft: choice ?? speakerPatchOf(current) });
    },

    async addVoiceprint(): Promise<void> {
      if (!current || !draft || !voice.canBeKept || momentId <= 0) return;
      if (await addVoiceprint(review, momentId, draft, current.display_name))
        showToast(t('settings.vpRegistered'), 'success');
    },

    setRegisterVoiceprint: (keepsVoice: boolean): void => void changeSpeaker({ keepsVoice }),
    selectSpeaker: (selected: string): void => review.set({ selected, error: undefined }),
    showAllSpeakers: (): void => review.set(withEverybody),
    dismissError: (): void => review.set({ error: undefined }),

    skipCurrent(): void {
      changeSpeaker({ skipped: true });
      review.set({ selected: undefined });
    },
  };
}

export type SpeakerReviewState = ReturnType<typeof useSpeakerReview>;
