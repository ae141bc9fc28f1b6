import { useRecordingUploadRecoveryNotices } from '../copies/notices.ts';
import { concernsUser, reasonOf } from './queueTotals.ts';

/** Whether the card of the one recording that waits for the user says just that. */
export function isOnRecoveryCard(message: string): boolean {
  const { items } = useRecordingUploadRecoveryNotices.getState();
  const [only, ...others] = items.filter((item) => concernsUser(item, navigator.onLine));
  // Among several, the card may tell of another, or have been put away.
  return only !== undefined && others.length === 0 && reasonOf(only) === message;
}
