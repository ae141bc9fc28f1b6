import { useEffect } from 'react';
import { watchSpeakerReview } from './watchSpeakerReview.ts';

/** Follows what the service asks about the speakers of a moment. */
export function useSpeakerReviewWatch(momentId: number, enabled: boolean): void {
  const watched = enabled && momentId > 0 ? momentId : undefined;
  useEffect(() => (watched === undefined ? undefined : watchSpeakerReview(watched)), [watched]);
}
