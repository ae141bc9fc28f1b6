import { useSyncExternalStore } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import {
  locallyRecordedMomentIds,
  onLocalMomentsChange,
} from '#features/upload/copies/localMarks.ts';

/** Whether the moment was recorded on this device, as far as the device remembers. */
export function useRecordedHere(momentId: number): boolean {
  const userId = useAuthStore(({ user }) => user?.id);
  return useSyncExternalStore(onLocalMomentsChange, () =>
    locallyRecordedMomentIds(userId).includes(momentId),
  );
}
