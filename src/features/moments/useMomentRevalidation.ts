import { useEffect, useEffectEvent } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { isRecorderBusy } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { revalidateOnReturn } from '#ui/environment/revalidateOnReturn.ts';
import { useMomentStore } from './momentStore.ts';

/** The lists of moments that are currently shown. */
const lists = new Set<{ mayChange: () => boolean }>();
let stop: (() => void) | undefined;

const canRefresh = () =>
  !isRecorderBusy(useRecorderStore.getState()) && [...lists].every(({ mayChange }) => mayChange());

/** Reloads the moments regularly, once for all lists, until the last list is removed. */
function keepFor(mayChange: () => boolean): () => void {
  const list = { mayChange };
  lists.add(list);
  stop ??= revalidateOnReturn(canRefresh, () => useMomentStore.getState().loadMoments(), {
    eachMinute: true,
  });
  return () => {
    lists.delete(list);
    if (lists.size > 0) return;
    stop?.();
    stop = undefined;
  };
}

/**
 * Keeps a list of moments up to date with changes on other devices. `mayChange` returns false while the user is reading
 * in the middle of the list, which stops the updates.
 */
export function useMomentRevalidation(mayChange: () => boolean = () => true): void {
  const userId = useAuthStore(({ authed, user }) => (authed ? user?.id : undefined));
  const latestCheck = useEffectEvent(mayChange);
  useEffect(() => (userId === undefined ? undefined : keepFor(() => latestCheck())), [userId]);
}
