import { useEffect } from 'react';
import { isId } from '#base/isId.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { useLasting } from '#ui/status/useLasting.ts';
import { useMomentStore } from '../momentStore.ts';
import { useSpeakerReviewWatch } from '../speakerReview/useSpeakerReviewWatch.ts';
import { openDetail } from '../store/state.ts';
import { isTextOnlyConversation } from './rules/content.ts';
import { useIsReviewBeside } from './speakers/useIsReviewBeside.ts';

/**
 * Loads the moment, and cancels the request when the page closes. On wide screens, the text leaves space for the speaker
 * review. To avoid moving the text later, the moment is returned only once its review is known, or half a second after
 * it has loaded.
 */
export function useOpenedMoment(momentId: number): MomentDetail | undefined {
  useEffect(() => {
    if (!isId(momentId)) return undefined;
    const { loadMoment, cancelMomentLoad } = useMomentStore.getState();
    void loadMoment(momentId);
    return cancelMomentLoad;
  }, [momentId]);
  const detail = useMomentStore((store) => openDetail(store, momentId));

  const mayHaveSpeakers = detail === undefined || !isTextOnlyConversation(detail);
  const isReviewAwaited = useSpeakerReviewWatch(momentId, mayHaveSpeakers);
  const isReviewLate = useLasting(isReviewAwaited && detail !== undefined);
  const isReviewBeside = useIsReviewBeside();
  return isReviewBeside && isReviewAwaited && !isReviewLate ? undefined : detail;
}
