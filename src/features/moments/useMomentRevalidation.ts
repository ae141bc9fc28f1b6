import { useEffect, useEffectEvent } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { isRecorderBusy } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { revalidateOnReturn } from '#ui/environment/revalidateOnReturn.ts';
import { useMomentStore } from './momentStore.ts';

/** The lists that show the moments now. */
const lists = new Set<{ mayChange: () => boolean }>();
let stop: (() => void) | undefined;

const canRefresh = () =>
  !isRecorderBusy(useRecorderStore.getState()) && [...lists].every(({ mayChange }) => mayChange());

/** Keeps the moments fresh for all lists together, as long as there is one. */
function keepFor(mayChange: () => boolean): () => void {
  const list = { mayChange };
  lists.add(list);
  stop ??= revalidateOnReturn(canRefresh, () => useMomentStore.getState().loadMoments(), {
    always: true,
  });
  return () => {
    lists.delete(list);
    if (lists.size > 0) return;
    stop?.();
    stop = undefined;
  };
}

/**
 * Shows in a list of moments what other devices add and delete. While one list may not change, because somebody reads
 * in the middle of it, none does.
 */
export function useMomentRevalidation(mayChange: () => boolean = () => true): void {
  const userId = useAuthStore(({ authed, user }) => (authed ? user?.id : undefined));
  const latestCheck = useEffectEvent(mayChange);
  useEffect(() => (userId === undefined ? undefined : keepFor(() => latestCheck())), [userId]);
}
