import { useCallback, useEffect, useRef, useState } from 'react';
import type { MomentDetail } from '#features/moments/momentDetail.ts';
import { withMomentTranscript } from '#features/moments/transcripts/withMomentTranscript.ts';
import { momentsApi } from '#features/moments/api.ts';

type Loaded = { detail: MomentDetail } | { failure: unknown };

/** The moment with its recording and its transcript. Only the last attempt to load it counts. */
export function useReviewedMoment(id: number) {
  const [loaded, setLoaded] = useState<Loaded>();
  const lastAttempt = useRef(0);
  const load = useCallback(async () => {
    lastAttempt.current += 1;
    const attempt = lastAttempt.current;
    const result: Loaded = await momentsApi
      .getMoment(id, ['recording_url'])
      .then(withMomentTranscript)
      .then(
        (detail) => ({ detail }),
        (failure: unknown) => ({ failure }),
      );
    if (attempt === lastAttempt.current) setLoaded(result);
  }, [id]);
  useEffect(() => {
    void load();
    return () => {
      lastAttempt.current += 1;
    };
  }, [load]);
  return { loaded, load };
}
