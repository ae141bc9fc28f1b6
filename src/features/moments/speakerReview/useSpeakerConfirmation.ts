import { useCallback, useRef } from 'react';
import { useLatest } from '#ui/environment/useLatest.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { useMomentStore } from '../momentStore.ts';
import { useSuggestionActions } from '#features/personal/suggestions/useSuggestionActions.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { useOthersWords } from '#ui/saving/useUnsavedTextToast.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { renamedSpeaker, speakerByNewName } from '#features/speakers/renamedSpeaker.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import {
  pendingSpeakerCount,
  reviewedSpeakerIds,
  type SpeakerReviewCandidate,
  type SpeakerReviewChoice,
  speakerPatchOf,
  voiceprintSuggestionEdit,
} from './candidates.ts';
import { confirmedSpeakers, type ReviewAccess, withSpeaker } from './reviewProgress.ts';
import { NamedElsewhere, RunUnavailable, saveSpeaker } from './saveSpeaker.ts';

/** A new name that the user has given to a speaker outside the review. */
export interface SpeakerNameChange {
  speakerId: string;
  displayName: string;
}

interface Confirmation {
  momentId: number;
  detail?: MomentDetail;
  candidates: readonly SpeakerReviewCandidate[];
  /** Returns the candidates of the moment after it has been loaded again. */
  candidatesIn: (detail: MomentDetail) => SpeakerReviewCandidate[];
  current?: SpeakerReviewCandidate;
  draft?: SpeakerReviewChoice;
  /** Whether the suggestion to create a voiceprint is accepted, too. */
  keepsVoice: boolean;
  review: ReviewAccess;
}

function failureText(failure: unknown) {
  if (failure instanceof RunUnavailable) return 'speakerReview.runUnavailable';
  const isChanged = failure instanceof NamedElsewhere || isStaleEditError(failure);
  return isChanged ? 'speakerReview.conflictRetry' : 'common.saveFailed';
}

/**
 * Returns a function that saves the details of the current speaker, or a new name for any speaker. The function
 * resolves to whether the save has succeeded.
 */
export function useSpeakerConfirmation(confirmation: Confirmation) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const showOthersWords = useOthersWords();
  const { accept } = useSuggestionActions();
  /** Names that the user has entered here, or has seen in a message about a conflict. */
  const seenNames = useRef<string[]>([]);

  async function keepVoice(
    { speaker_id, suggestion }: SpeakerReviewCandidate,
    choice: SpeakerReviewChoice,
    isCurrent: () => boolean,
  ): Promise<void> {
    if (!suggestion) return;
    const { suggestion_id: id } = suggestion;
    const voiceprint_override = voiceprintSuggestionEdit(choice);
    const accepted = await accept([suggestion], { [id]: { voiceprint_override } });
    if (accepted.length === 0 || !isCurrent()) return;
    const { voiceprint } = accepted.find(({ suggestion_id }) => suggestion_id === id) ?? {};
    const step = { addedFeatureId: voiceprint?.feature_id };
    if (voiceprint) confirmation.review.set((now) => withSpeaker(now, speaker_id, step));
    await useVoiceprintStore.getState().load({ force: true });
  }

  async function confirm(rename?: SpeakerNameChange): Promise<boolean> {
    const { momentId, detail, candidates, candidatesIn, current, draft, review } = confirmation;
    const target = rename
      ? candidates.find(({ speaker_id }) => speaker_id === rename.speakerId)
      : current;
    const name = rename?.displayName.trim();
    const wanted = rename
      ? name && target && { ...speakerPatchOf(target), display_name: name }
      : draft;
    const { saving, registering, speakers } = review.get();
    if (!target || !wanted || !detail || saving || registering) return false;
    const keepsVoice = !rename && confirmation.keepsVoice;
    const { speaker_id } = target;
    const confirmed = confirmedSpeakers(review.get()).add(speaker_id);
    const isCurrent = review.guard();
    review.set({ saving: true, error: undefined });
    try {
      const { display_name: nameBefore } = speakers[speaker_id]?.voiceprint ?? target;
      // If only the name was changed, `speakerByNewName` finds out whether the speaker can still be the user.
      const changeName = rename ? speakerByNewName : renamedSpeaker;
      const choice = await changeName({ ...wanted, display_name: nameBefore }, wanted.display_name);
      await saveSpeaker(detail, {
        momentId,
        choice,
        isRename: rename !== undefined,
        hasChosenVoice: !rename && speakers[speaker_id]?.voiceprint !== undefined,
        nameSeen: rename ? undefined : speakers[speaker_id]?.nameSeen,
        seenNames: seenNames.current,
        settledSpeakers: (moment) => reviewedSpeakerIds(candidatesIn(moment), confirmed),
        isCurrent,
      });
      seenNames.current.push(choice.display_name);
      if (!isCurrent()) return false;
      if (keepsVoice) await keepVoice(target, choice, isCurrent);
      if (!isCurrent()) return true;
      review.set((now) => ({
        ...withSpeaker(now, speaker_id, { draft: choice, confirmed: true, skipped: true }),
        selected: undefined,
      }));
      const { refreshMoment, dismissSpeakerReview } = useMomentStore.getState();
      refreshMoment(momentId).catch(() => {});
      if (pendingSpeakerCount(candidates, confirmed) === 0) dismissSpeakerReview(momentId);
      return true;
    } catch (failure) {
      if (!isCurrent()) return false;
      report(failure, { message: t(failureText(failure)) });
      if (failure instanceof NamedElsewhere) {
        seenNames.current.push(failure.displayName);
        showOthersWords(failure.displayName);
      }
      return false;
    } finally {
      review.set({ saving: false });
    }
  }

  const newest = useLatest(confirm);
  return useCallback((rename?: SpeakerNameChange) => newest.current(rename), [newest]);
}
