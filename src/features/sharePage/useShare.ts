import { useState } from 'react';
import { shareApi } from '#records/shares/api.ts';
import { isLinkGone } from '#records/shares/isLinkGone.ts';
import type { SharedMomentView } from '#records/shares/shareMappers.ts';
import { ReportedFailure } from '#transport/failures/errors.ts';
import { isPageBusy } from '#ui/environment/isPageBusy.ts';
import { useKeptFresh } from '#ui/environment/keepFresh.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { openShare } from './openShare.ts';

const notFound = 404;

/** Whether the link shows a recording that others still make. Whoever follows it is told of everything. */
export const isFollowed = ({ content_mode, live }: SharedMomentView): boolean =>
  content_mode === 'follow_recording' && live?.state !== 'completed';

/** What a link shows, from its first words to its end. */
export function useShare(token: string) {
  const [attempt, setAttempt] = useState(0);
  const [firstWords, setFirstWords] = useState<SharedMomentView>();
  const [hasEnded, setEnded] = useState(false);
  const { value, error, replace } = useLoaded(attempt, (signal) =>
    openShare(token, (share) => signal.aborted || setFirstWords(share)),
  );
  const end = () => setEnded(true);
  /** Its owner may have changed it meanwhile, or taken it back. */
  const lookAgain = () =>
    shareApi.getShare(token).then(replace, (failure) => {
      if (isLinkGone(failure)) end();
    });
  useKeptFresh(lookAgain, {
    canRefresh: () => value !== undefined && !hasEnded && !isFollowed(value) && !isPageBusy(),
  });
  return {
    attempt,
    share: hasEnded ? undefined : (value ?? firstWords),
    isOpening: value === undefined,
    failure: hasEnded ? new ReportedFailure('The link has ended', undefined, notFound) : error,
    replace,
    end,
    lookAgain,
    /** Begins anew, with nothing of what was there. */
    reload() {
      setFirstWords(undefined);
      setEnded(false);
      setAttempt(attempt + 1);
    },
  };
}
