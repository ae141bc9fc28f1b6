import { useEffect, useRef, useState } from 'react';
import { useLatest } from '#ui/environment/useLatest.ts';
import type { ConferenceReplayStatus } from '#models/conferences/broadcast.ts';
import type { ConferenceReplayAccessRecord } from '#models/conferences/replayAccess.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { mergeReplayAccess } from './mergeReplayAccess.ts';
import { isReplayPlayable } from './replayMode.ts';

type Access = ConferenceReplayAccessRecord;

export interface ReplayAccessInput {
  status: ConferenceReplayStatus;
  readyPartCount?: number;
  /** Memoize this function, because each new function is called at once. */
  loadAccess: () => Promise<Access>;
  onPlaybackError?: () => void;
  /**
   * Called before the new addresses are used. If `hadFailed` is set, the file must be loaded again, even from the same
   * address.
   */
  onAccessChange: (previous: Access | undefined, next: Access, hadFailed: boolean) => void;
}

/** Returns the addresses of a replay's files, and requests new addresses when the old ones no longer work. */
export function useReplayAccess(input: ReplayAccessInput) {
  const { status, readyPartCount, loadAccess } = input;
  const latest = useLatest(input);
  const used = useRef<Access>(undefined);
  /** Set when the current addresses no longer work, so that the next response replaces them. */
  const hasFailed = useRef(false);
  const newest = useRef(0);
  const [access, setAccess] = useState<Access>();
  const [loading, setLoading] = useState(true);
  const [error, setError] = useState('');
  const [refreshError, setRefreshError] = useState('');

  function fail(message: string): void {
    hasFailed.current = true;
    setError(message);
    latest.current.onPlaybackError?.();
  }

  async function load(): Promise<boolean> {
    const request = (newest.current += 1);
    const isCurrent = () => request === newest.current;
    setLoading(true);
    setError('');
    setRefreshError('');
    try {
      const answered = await latest.current.loadAccess();
      if (!isCurrent()) return false;
      const next = hasFailed.current ? answered : mergeReplayAccess(used.current, answered);
      latest.current.onAccessChange(used.current, next, hasFailed.current);
      hasFailed.current = false;
      used.current = next;
      setAccess(next);
      setError('');
      return true;
    } catch (failure) {
      if (!isCurrent()) return false;
      if (used.current && !hasFailed.current) setRefreshError(errorMessage(failure));
      else fail(errorMessage(failure));
      return false;
    } finally {
      if (isCurrent()) setLoading(false);
    }
  }

  /** Replaces the current addresses, because they no longer work. */
  function renew(): Promise<boolean> {
    hasFailed.current = true;
    return load();
  }

  const isPlayable = isReplayPlayable(status);
  const read = useLatest(load);
  useEffect(() => {
    if (isPlayable) void read.current();
    return () => void (newest.current += 1);
  }, [isPlayable, status, readyPartCount, loadAccess, read]);

  return {
    access,
    /** Returns the latest response, even if React hasn't rendered it yet. */
    newestAccess: () => used.current,
    loading: loading && isPlayable,
    error,
    refreshError,
    load,
    renew,
    fail,
  };
}
