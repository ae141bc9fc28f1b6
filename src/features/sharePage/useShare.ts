import { useState } from 'react';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';
import { ReportedFailure } from '#transport/failures/errors.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { openShare } from './openShare.ts';

const notFound = 404;

/** Loads the content of a link. While `isOpening` is set, `share` has only title and summary. */
export function useShare(token: string) {
  const [attempt, setAttempt] = useState(0);
  const [preview, setPreview] = useState<SharedMomentView>();
  const [hasEnded, setEnded] = useState(false);
  const { value, error, replace } = useLoaded(attempt, (signal) =>
    openShare(token, (share) => signal.aborted || setPreview(share)),
  );
  return {
    attempt,
    share: hasEnded ? undefined : (value ?? preview),
    isOpening: value === undefined,
    failure: hasEnded ? new ReportedFailure('The link has ended', undefined, notFound) : error,
    replace,
    end: () => setEnded(true),
    /** Removes the old content and loads the link again. */
    reload() {
      setPreview(undefined);
      setEnded(false);
      setAttempt(attempt + 1);
    },
  };
}
