import { useEffect } from 'react';
import { whenIdle } from '#base/whenIdle.ts';
import { watchSpeakerReview } from './watchSpeakerReview.ts';

/** Follows what the service asks about the speakers of a moment. */
export function useSpeakerReviewWatch(momentId: number, enabled: boolean): void {
  const watched = enabled && momentId > 0 ? momentId : undefined;
  useEffect(() => {
    if (watched === undefined) return undefined;
    let stop = whenIdle(() => (stop = watchSpeakerReview(watched)));
    return () => stop();
  }, [watched]);
}
