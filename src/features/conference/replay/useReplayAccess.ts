import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { ConferenceReplayStatus } from '#records/conferences/broadcast.ts';
import type { ConferenceReplayAccessRecord } from '#records/conferences/replayAccess.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { mergeReplayAccess } from './mergeReplayAccess.ts';
import { isReplayPlayable } from './replayMode.ts';

type Access = ConferenceReplayAccessRecord;

export interface ReplayAccessInput {
  status: ConferenceReplayStatus;
  readyPartCount?: number;
  /** The same function as long as it reads the same replay: another one is asked at once. */
  loadAccess: () => Promise<Access>;
  onPlaybackError?: () => void;
  /** Told before the new access is used. */
  onAccessChange: (previous: Access | undefined, next: Access) => void;
}

/** The addresses of a replay, which are read again when there are more parts or when they no longer work. */
export function useReplayAccess(input: ReplayAccessInput) {
  const { status, readyPartCount, loadAccess } = input;
  const latest = useRef(input);
  useLayoutEffect(() => void (latest.current = input));
  const used = useRef<Access>(undefined);
  const newest = useRef(0);
  const [access, setAccess] = useState<Access>();
  const [loading, setLoading] = useState(true);
  const [error, setError] = useState('');
  const [refreshError, setRefreshError] = useState('');

  function fail(message: string): void {
    setError(message);
    latest.current.onPlaybackError?.();
  }

  /** A fresh one takes no address over from the one in use. */
  async function load(fresh = false): Promise<Access | undefined> {
    const request = (newest.current += 1);
    const isCurrent = () => request === newest.current;
    setLoading(true);
    setError('');
    setRefreshError('');
    try {
      const answered = await latest.current.loadAccess();
      if (!isCurrent()) return undefined;
      const next = fresh ? answered : mergeReplayAccess(used.current, answered);
      latest.current.onAccessChange(used.current, next);
      used.current = next;
      setAccess(next);
      return next;
    } catch (failure) {
      if (!isCurrent()) return undefined;
      if (used.current && !fresh) setRefreshError(errorMessage(failure));
      else fail(errorMessage(failure));
      return undefined;
    } finally {
      if (isCurrent()) setLoading(false);
    }
  }

  const isPlayable = isReplayPlayable(status);
  const read = useRef(load);
  useLayoutEffect(() => void (read.current = load));
  useEffect(() => {
    if (isPlayable) void read.current();
    return () => void (newest.current += 1);
  }, [isPlayable, status, readyPartCount, loadAccess]);

  return { access, loading: loading && isPlayable, error, refreshError, load, fail };
}
