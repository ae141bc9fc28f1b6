import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { isMomentGone } from '#models/moments/isMomentGone.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { isTextOnlyConversation } from '../detail/rules/content.ts';
import { useMomentStore } from '../momentStore.ts';
import { readReviewedMoment } from './saveSpeaker.ts';
import { SpeakerReviewPanel } from './SpeakerReviewPanel.tsx';
import { useAutoOpen } from './useAutoOpen.ts';
import { useSpeakerReview } from './useSpeakerReview.ts';

/**
 * Loads a moment for its speaker review, and loads the moment again whenever the review changes. Calls `onFailure` if the
 * moment can't be loaded for the first time.
 */
function useReviewedMoment(momentId: number, onFailure: () => void): MomentDetail | undefined {
  const prompt = useMomentStore((store) => store.speakerReviews[momentId]);
  const [detail, setDetail] = useState<MomentDetail>();
  const fail = useEffectEvent(() => detail || onFailure());
  useEffect(() => {
    if (!prompt) return undefined;
    let isWanted = true;
    const isSameSession = sessionGuard();
    readReviewedMoment(momentId).then(
      (read) => isWanted && isSameSession() && setDetail(read),
      () => isWanted && fail(),
    );
    return () => void (isWanted = false);
  }, [momentId, prompt]);
  return detail;
}

/** Calls `onLost` if the moment of an open review has been deleted elsewhere. */
function useLostMoment(momentId: number, isOpened: boolean, onLost: () => void): void {
  const isAsked = useMomentStore((store) => momentId in store.speakerReviews);
  const lose = useEffectEvent(onLost);
  useEffect(() => {
    if (isAsked || !isOpened) return undefined;
    let isWanted = true;
    isMomentGone(momentId).then(
      (isGone) => isGone && isWanted && lose(),
      () => {},
    );
    return () => void (isWanted = false);
  }, [momentId, isAsked, isOpened]);
}

interface SpeakerReviewPromptSheetProps {
  momentId: number;
  userId: number;
  onOpen: () => void;
  /**
   * Called when the user has finished or closed the review, or if there is nothing to ask. That includes a review that
   * has opened by itself before, and a moment that can't be loaded.
   */
  onDismiss: () => void;
}

/** Asks the user who spoke in a moment while they are on another page. */
export function SpeakerReviewPromptSheet({
  momentId,
  userId,
  onOpen,
  onDismiss,
}: SpeakerReviewPromptSheetProps) {
  const { t } = useTranslation();
  const detail = useReviewedMoment(momentId, onDismiss);
  const review = useSpeakerReview(momentId, detail);
  const { isOpen } = useAutoOpen({ momentId, userId, mayOpen: detail !== undefined, review });
  useLostMoment(momentId, isOpen === true, onDismiss);

  const hasQuestion = review.current !== undefined && !(detail && isTextOnlyConversation(detail));
  function statusNow(): 'waiting' | 'asking' | 'done' {
    if (isOpen === undefined) return 'waiting';
    return isOpen && hasQuestion ? 'asking' : 'done';
  }
  const status = statusNow();
  const report = useEffectEvent(() => {
    if (status === 'asking') onOpen();
    if (status === 'done') onDismiss();
  });
  useEffect(() => report(), [status]);

  return (
    <FloatingSheet
      open={status === 'asking'}
      onClose={onDismiss}
      ariaLabel={t('speakerReview.title')}
      width="min(26rem, 100%)"
    >
      <SpeakerReviewPanel review={review} recording={detail?.moment.title} onClose={onDismiss} />
    </FloatingSheet>
  );
}
