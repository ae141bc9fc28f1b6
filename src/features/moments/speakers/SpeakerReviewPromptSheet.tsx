import { useEffect, useState } from 'react';
import { isTextOnlyConversation } from '../detail/rules/content.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';
import { useMomentStore } from '../momentStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { readReviewedMoment } from './saveSpeaker.ts';
import { SpeakerReviewPanel } from './SpeakerReviewPanel.tsx';
import { useAutoOpen } from './useAutoOpen.ts';
import { useSpeakerReview } from './useSpeakerReview.ts';

/** A moment that is not open, read anew whenever something else is asked about it. */
function useReviewedMoment(momentId: number): MomentDetail | undefined {
  const prompt = useMomentStore((store) => store.speakerReviews[momentId]);
  const [detail, setDetail] = useState<MomentDetail>();
  useEffect(() => {
    if (!prompt) return undefined;
    let isWanted = true;
    const isSameSession = sessionGuard();
    readReviewedMoment(momentId).then(
      (read) => isWanted && isSameSession() && setDetail(read),
      () => {},
    );
    return () => void (isWanted = false);
  }, [momentId, prompt]);
  return detail;
}

interface SpeakerReviewPromptSheetProps {
  momentId: number;
  accountId: number;
  /** The user has answered, or is not to be asked. */
  onDismiss: () => void;
}

/** Asks who spoke in a moment while the user is elsewhere. */
export function SpeakerReviewPromptSheet({
  momentId,
  accountId,
  onDismiss,
}: SpeakerReviewPromptSheetProps) {
  const { t } = useTranslation();
  const detail = useReviewedMoment(momentId);
  const review = useSpeakerReview(momentId, detail, true);
  const [isOpened, setOpened] = useState(false);
  useAutoOpen(momentId, detail && accountId, review, (isFirst) => {
    const isReviewed = detail !== undefined && !isTextOnlyConversation(detail);
    // What is open stays open when its review is told an id, or is replaced.
    if (isReviewed && (isFirst || isOpened)) setOpened(true);
    else onDismiss();
  });

  return (
    <FloatingSheet
      open={isOpened && review.current !== undefined}
      onClose={onDismiss}
      ariaLabel={t('speakerReview.title')}
      width="min(26rem, 100%)"
    >
      <SpeakerReviewPanel review={review} onClose={onDismiss} />
    </FloatingSheet>
  );
}
