import { useEffect, useState } from 'react';
import { watchSpeakerReview } from './watchSpeakerReview.ts';

/**
 * Keeps the speaker review of a moment up to date while `enabled` is set. Returns whether the first response is still
 * awaited.
 */
export function useSpeakerReviewWatch(momentId: number, enabled: boolean): boolean {
  const watched = enabled && momentId > 0 ? momentId : undefined;
  const [answered, setAnswered] = useState<number>();
  useEffect(() => {
    if (watched === undefined) return undefined;
    return watchSpeakerReview(watched, () => setAnswered(watched));
  }, [watched]);
  return watched !== undefined && watched !== answered;
}
