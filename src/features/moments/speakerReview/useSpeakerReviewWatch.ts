import { useEffect } from 'react';
import { whenIdle } from '#base/whenIdle.ts';
import { watchSpeakerReview } from './watchSpeakerReview.ts';

/** Keeps the speaker review of a moment up to date while `enabled` is set. */
export function useSpeakerReviewWatch(momentId: number, enabled: boolean): void {
  const watched = enabled && momentId > 0 ? momentId : undefined;
  useEffect(() => {
    if (watched === undefined) return undefined;
    let stop = whenIdle(() => (stop = watchSpeakerReview(watched)));
    return () => stop();
  }, [watched]);
}
