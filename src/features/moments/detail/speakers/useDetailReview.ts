import { useCallback, useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { whenSeenFor } from '#ui/environment/observeVisibility.ts';
import { useAutoOpen } from '../../speakerReview/useAutoOpen.ts';
import { useSpeakerReview } from '../../speakerReview/useSpeakerReview.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isTextOnlyConversation } from '../rules/content.ts';

/** How long whoever has read a summary looks at its end. */
const lookAtEndMs = 10_000;

/** Naming the speakers of a moment. Where the question would cover the summary, it waits until that has been read. */
export function useDetailReview(id: number, detail: MomentDetail | undefined, mayName: boolean) {
  /** Unknown until the question has been offered. */
  const [reviewOpen, setReviewOpen] = useState<boolean>();
  const isBeside = useMediaQuery('(min-width: 64rem)');
  const [isSummaryRead, setSummaryRead] = useState(false);
  const summaryEnd = useCallback(
    (end: HTMLElement | null) =>
      end ? whenSeenFor(lookAtEndMs, end, () => setSummaryRead(true)) : undefined,
    [],
  );
  const hasSpeakers = detail !== undefined && !isTextOnlyConversation(detail);
  const review = useSpeakerReview(id, detail, hasSpeakers);
  const { candidates, confirmCurrent } = review;
  const reviewAvailable = candidates.length > 0;
  const userId = useAuthStore(({ authed, user }) => (authed ? user?.id : undefined));
  const reviewShown = reviewAvailable && reviewOpen === true;
  // Nobody is left to ask about.
  if (reviewShown && !review.current) setReviewOpen(false);
  const isExpected = useAutoOpen({
    momentId: id,
    accountId: hasSpeakers && (isBeside || isSummaryRead) ? userId : undefined,
    review,
    isOpen: reviewShown,
    offer: (isFirst) => setReviewOpen((open) => open || isFirst),
  });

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
    /** What is to stand beside the page takes its room before anybody reads there. */
    needsRoom: isBeside && reviewAvailable && (reviewOpen ?? isExpected),
    setReviewOpen,
    /** Marks the end of the summary. */
    summaryEnd,
    /** For the summary, where only some names can be changed. */
    renameSpeaker: canRename ? renamerOf : undefined,
    nameSpeaker: canRename ? nameSpeaker : undefined,
  };
}
