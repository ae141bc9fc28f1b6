import { useCallback, useState } from 'react';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { withUnloadWarning } from '#base/warnBeforeUnload.ts';
import { suggestionActionsApi } from '#features/personal/suggestions/actions/api.ts';
import type { Suggestion } from '#features/personal/suggestions/suggestion.ts';
import { useSuggestionActions } from '#features/personal/suggestions/useSuggestionActions.ts';
import { renamedSpeaker, speakerByNewName } from '#features/speakers/renamedSpeaker.ts';
import { useNotYouToast } from '#features/speakers/useNotYouToast.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { RunSpeaker } from '#models/speakers/map/runSpeaker.ts';
import { preloadApi } from '#transport/calls/lazyApi.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { inDialogTurn } from '#ui/dialogQueue/openingTurns.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useMomentStore } from '../momentStore.ts';
import {
  pendingSpeakerCount,
  reviewedSpeakerIds,
  type SpeakerReviewCandidate,
} from './candidates.ts';
import { confirmedSpeakers, type ReviewAccess, withSpeaker } from './reviewProgress.ts';
import { RunUnavailable, type SavedSpeaker, saveSpeaker, type SpeakerSave } from './saveSpeaker.ts';
import {
  type SpeakerReviewChoice,
  speakerPatchOf,
  voiceprintSuggestionEdit,
} from './speakerChoice.ts';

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
  return isStaleEditError(failure) ? 'speakerReview.conflictRetry' : 'common.saveFailed';
}

/** A change of one speaker. */
interface Change extends Pick<SpeakerSave, 'entryOf'> {
  /** The details that the user has entered. */
  answer: SpeakerReviewChoice;
  onSaved?: (saved: SavedSpeaker) => void;
}

/**
 * Returns a function that saves the draft of the current speaker. Called with a new name, it saves only this name, for
 * any speaker. Resolves to whether the save has succeeded.
 */
export function useSpeakerConfirmation(confirmation: Confirmation) {
  const { momentId, detail, candidates, candidatesIn, current, draft, keepsVoice, review } =
    confirmation;
  const { t } = useTranslation();
  const report = useErrorToast();
  const offerText = useUnsavedTextToast();
  const isMounted = useIsMounted();
  const showNotYou = useNotYouToast();
  const { accept } = useSuggestionActions();
  const [saves] = useState(createSerialQueue);

  async function save(
    speaker: SpeakerReviewCandidate,
    { onSaved, ...change }: Change,
    isSameSession: () => boolean,
  ): Promise<boolean> {
    if (!detail || !isSameSession()) return false;
    const { speaker_id } = speaker;
    const confirmed = confirmedSpeakers(review.get()).add(speaker_id);
    try {
      const saved = await saveSpeaker(detail, {
        ...change,
        momentId,
        speaker: speakerPatchOf(speaker),
        reviewedIds: (moment) => reviewedSpeakerIds(candidatesIn(moment), confirmed),
        isSameSession,
      });
      if (!isSameSession()) return false;
      // A review of all speakers also shows confirmed ones, so set `skipped` to move on to the next speaker.
      const step = { draft: saved.after, confirmed: true, skipped: true };
      review.set((now) => withSpeaker(now, speaker_id, step));
      if (pendingSpeakerCount(candidates, confirmed) === 0)
        useMomentStore.getState().dismissSpeakerReview(momentId);
      onSaved?.(saved);
      return true;
    } catch (failure) {
      report(failure, { message: t(failureText(failure)) });
      return false;
    }
  }

  /** Saves the change after all earlier ones, and marks the speaker as confirmed. */
  async function saveInTurn(speaker: SpeakerReviewCandidate, change: Change): Promise<boolean> {
    const isSameSession = sessionGuard();
    const setAnswer = (answer?: SpeakerReviewChoice) =>
      review.set((now) => withSpeaker(now, speaker.speaker_id, { answer }));
    setAnswer(change.answer);
    // Several names may still be waiting, and would be lost with the page.
    const isSaved = await withUnloadWarning(() =>
      saves.inTurn(() => save(speaker, change, isSameSession)),
    );
    setAnswer(undefined);
    // Wait until the moment has loaded again. If the form closed earlier, the page would show the old name.
    const { refreshMoment } = useMomentStore.getState();
    if (isSaved) await refreshMoment(momentId).catch(() => {});
    return isSaved;
  }

  /** Accepts the suggestion to create a voiceprint of the speaker. */
  async function keepVoice(suggestion: Suggestion, speaker: RunSpeaker): Promise<void> {
    const { suggestion_id: id } = suggestion;
    const voiceprint_override = voiceprintSuggestionEdit(speaker);
    const isSameSession = sessionGuard();
    // The user may already be naming the next speaker, so the message has to say what has failed.
    const failureMessage = t('speakerReview.voiceprintSaveFailed');
    const keep = async () =>
      isSameSession()
        ? accept([suggestion], { [id]: { voiceprint_override } }, failureMessage)
        : [];
    // For the user's own voice, a dialog opens that records samples.
    const accepted = await (speaker.subject === 'self' ? inDialogTurn(keep) : keep());
    if (accepted.length === 0) return;
    const { voiceprint } = accepted.find(({ suggestion_id }) => suggestion_id === id) ?? {};
    const step = { addedFeatureId: voiceprint?.feature_id };
    if (voiceprint) review.set((now) => withSpeaker(now, speaker.speaker_id, step));
    await useVoiceprintStore.getState().load({ force: true });
  }

  async function confirmDraft(): Promise<boolean> {
    const { registering, speakers } = review.get();
    if (!current || !draft || registering) return false;
    const { answer, voiceprint } = speakers[current.speaker_id] ?? {};
    if (answer) return false;
    // If the save fails, the review returns to this speaker, unless the user is already naming another one.
    review.set({ selected: current.speaker_id, error: undefined });
    const isSameSession = sessionGuard();
    const { suggestion } = current;
    // Load this code now, so that the voice is sent at once when the name is saved. The user may then close the page.
    if (suggestion && keepsVoice) void preloadApi(suggestionActionsApi);
    /** The person in the draft, with the name that they had before the user changed it. */
    const person = { ...draft, display_name: (voiceprint ?? current).display_name };
    const isSaved = await saveInTurn(current, {
      answer: draft,
      async entryOf(stored) {
        const choice = await renamedSpeaker(person, draft.display_name);
        const isNoLongerUser = stored.subject === 'self' && choice.subject !== 'self';
        // Without a chosen voiceprint, keep the stored one. `renamedSpeaker` drops it if the new name is another person's.
        const { voiceprint_resolution } =
          voiceprint || isNoLongerUser ? choice : await renamedSpeaker(stored, choice.display_name);
        return { ...speakerPatchOf(choice), voiceprint_resolution };
      },
      onSaved({ after }) {
        if (suggestion && keepsVoice) void keepVoice(suggestion, after);
      },
    });
    // If the user has closed the review meanwhile, its field no longer shows the name.
    if (!isSaved && !isMounted() && isSameSession()) offerText(draft.display_name);
    return isSaved;
  }

  async function renameSpeaker({ speakerId, displayName }: SpeakerNameChange): Promise<boolean> {
    const speaker = candidates.find(({ speaker_id }) => speaker_id === speakerId);
    const name = displayName.trim();
    if (!speaker || !name) return false;
    return saveInTurn(speaker, {
      answer: { ...speakerPatchOf(speaker), display_name: name },
      entryOf: (current, speakers) => speakerByNewName(current, name, speakers),
      onSaved({ before, after }) {
        if (before.subject !== 'self' || after.subject === 'self') return;
        const entryOf = async ({ display_name }: RunSpeaker) => ({ ...before, display_name });
        showNotYou(after.display_name, () => saveInTurn(speaker, { answer: before, entryOf }));
      },
    });
  }

  const newest = useLatest({ confirmDraft, renameSpeaker });
  return useCallback(
    (rename?: SpeakerNameChange) =>
      rename ? newest.current.renameSpeaker(rename) : newest.current.confirmDraft(),
    [newest],
  );
}
