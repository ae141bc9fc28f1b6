import { useCallback, useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { whenSeenFor } from '#ui/environment/observeVisibility.ts';
import { useFreeRoom } from '#ui/geometry/useFreeRoom.ts';
import { useAutoOpen } from '../../speakerReview/useAutoOpen.ts';
import { useSpeakerReview } from '../../speakerReview/useSpeakerReview.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isTextOnlyConversation } from '../rules/content.ts';
import { useIsReviewBeside } from './useIsReviewBeside.ts';

/** Once the end of the summary has been visible for this time, the summary counts as read. */
const readingTimeMs = 10_000;

/**
 * Returns the state of the speaker review. On narrow screens, the review covers the summary, so it opens automatically
 * only after the user has read the summary.
 */
export function useDetailReview(id: number, detail: MomentDetail | undefined, mayName: boolean) {
  const isBeside = useIsReviewBeside();
  const [isSummaryRead, setSummaryRead] = useState(false);
  const summaryEndRef = useCallback(
    (end: HTMLElement | null) =>
      end ? whenSeenFor(readingTimeMs, end, () => setSummaryRead(true)) : undefined,
    [],
  );
  const hasSpeakers = detail !== undefined && !isTextOnlyConversation(detail);
  const review = useSpeakerReview(id, detail, hasSpeakers);
  const { candidates, confirmCurrent } = review;
  const reviewAvailable = candidates.length > 0;
  const userId = useAuthStore(({ authed, user }) => (authed ? user?.id : undefined));
  const { isOpen, setOpen, isExpected } = useAutoOpen({
    momentId: id,
    accountId: hasSpeakers && (isBeside || isSummaryRead) ? userId : undefined,
    review,
  });
  const reviewShown = reviewAvailable && isOpen === true;
  // Close the review when all speakers have been named or skipped.
  if (reviewShown && !review.current) setOpen(false);
  // Leave space for the review early, so that the text doesn't move when the review opens.
  const needsRoom = isBeside && reviewAvailable && (isOpen ?? isExpected);
  useFreeRoom('--vl-side-room', needsRoom ? 'calc(22rem + 24px)' : undefined);

  const isOfRun = Boolean(detail?.editable_transcript?.run_id || detail?.moment.summary_run_id);
  const canRename = mayName && hasSpeakers && isOfRun && reviewAvailable;

  const nameSpeaker = useCallback(
    (speakerId: string, displayName: string) => confirmCurrent({ speakerId, displayName }),
    [confirmCurrent],
  );
  const renamerOf = useCallback(
    (speakerId: string) =>
      candidates.some(({ speaker_id }) => speaker_id === speakerId)
        ? (name: string) => nameSpeaker(speakerId, name)
        : undefined,
    [candidates, nameSpeaker],
  );
  return {
    review,
    reviewAvailable,
    reviewShown,
    setReviewOpen: setOpen,
    /** Ref callback for an element at the end of the summary. */
    summaryEndRef,
    /** Returns the function that renames a speaker in the summary, or undefined for a speaker who can't be renamed. */
    renameSpeaker: canRename ? renamerOf : undefined,
    nameSpeaker: canRename ? nameSpeaker : undefined,
  };
}
