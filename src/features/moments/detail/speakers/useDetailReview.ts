import { useCallback, useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { whenSeenFor } from '#ui/environment/observeVisibility.ts';
import { useFreeRoom } from '#ui/geometry/useFreeRoom.ts';
import { useAutoOpen } from '../../speakerReview/useAutoOpen.ts';
import { type SpeakerReviewState, useSpeakerReview } from '../../speakerReview/useSpeakerReview.ts';
import { isTextOnlyConversation } from '../rules/content.ts';
import { useIsReviewBeside } from './useIsReviewBeside.ts';

/** Once the end of the summary has been visible for this time, the summary counts as read. */
const readingTimeMs = 10_000;

/** Returns whether the user has read the summary, and a ref callback for an element at its end. */
function useSummaryRead() {
  const [isSummaryRead, setSummaryRead] = useState(false);
  const summaryEndRef = useCallback(
    (end: HTMLElement | null) =>
      end ? whenSeenFor(readingTimeMs, end, () => setSummaryRead(true)) : undefined,
    [],
  );
  return { isSummaryRead, summaryEndRef };
}

/** Returns functions that rename a speaker outside the review. */
function useSpeakerNaming({ candidates, confirmCurrent }: SpeakerReviewState) {
  const nameSpeaker = useCallback(
    (speakerId: string, displayName: string) => confirmCurrent({ speakerId, displayName }),
    [confirmCurrent],
  );
  /** Returns the function that renames a speaker in the summary, or undefined for a speaker who can't be renamed. */
  const renameSpeaker = useCallback(
    (speakerId: string) =>
      candidates.some(({ speaker_id }) => speaker_id === speakerId)
        ? (name: string) => nameSpeaker(speakerId, name)
        : undefined,
    [candidates, nameSpeaker],
  );
  return { nameSpeaker, renameSpeaker };
}

/**
 * Returns the state of the speaker review. On narrow screens, the review covers the summary, so it opens automatically
 * only after the user has read the summary.
 */
export function useDetailReview(id: number, detail: MomentDetail | undefined, mayName: boolean) {
  const isBeside = useIsReviewBeside();
  const { isSummaryRead, summaryEndRef } = useSummaryRead();
  const hasSpeakers = detail !== undefined && !isTextOnlyConversation(detail);
  const review = useSpeakerReview(id, detail, hasSpeakers);
  const reviewAvailable = review.candidates.length > 0;
  const { isOpen, setOpen, isExpected } = useAutoOpen({
    momentId: id,
    userId: useAuthStore(({ authed, user }) => (authed ? user?.id : undefined)),
    mayOpen: hasSpeakers && (isBeside || isSummaryRead),
    review,
  });
  const reviewShown = reviewAvailable && isOpen === true;
  // Close the review when all speakers have been named or skipped.
  if (reviewShown && !review.current) setOpen(false);
  // Leave space for the review early, so that the text doesn't move when the review opens.
  const needsRoom = isBeside && reviewAvailable && (isOpen ?? isExpected);
  useFreeRoom('--vl-side-room', needsRoom ? 'calc(22rem + 24px)' : undefined);

  const naming = useSpeakerNaming(review);
  const hasRun = Boolean(detail?.editable_transcript?.run_id || detail?.moment.summary_run_id);
  const canRename = mayName && hasSpeakers && hasRun && reviewAvailable;
  return {
    review,
    reviewAvailable,
    reviewShown,
    setReviewOpen: setOpen,
    summaryEndRef,
    renameSpeaker: canRename ? naming.renameSpeaker : undefined,
    nameSpeaker: canRename ? naming.nameSpeaker : undefined,
  };
}
