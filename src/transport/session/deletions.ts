import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { sessionEnd } from './sessionEnd.ts';

/**
 * An account whose deletion the user has requested. The response may have been lost, so the account may still exist.
 */
interface Deletion {
  /**
   * The refresh token of the user's session. At the next start, the client uses the token to find out whether the
   * account still exists.
   */
  token?: string;
}

/** Accounts whose deletion was requested, by user id. They may still exist. */
const deletions = storedRecord('vorlane.account_deletions', (stored) =>
  isRecord(stored) ? (stored as Partial<Record<string, Deletion>>) : {},
);

export const readDeletions = deletions.read;

export const noteDeletion = (userId: number, deletion: Deletion = {}): void =>
  deletions.write({ ...deletions.read(), [userId]: deletion });

/** Forgets a deletion, because the account still exists or its data has been removed from this device. */
export function dropDeletion(userId: number): void {
  const { [userId]: dropped, ...others } = deletions.read();
  if (!dropped) return;
  if (Object.keys(others).length > 0) deletions.write(others);
  else deletions.remove();
}

/**
 * Marks an account as deleted after the service has reported this. Does nothing if the user hasn't requested the
 * deletion on this device.
 */
export function confirmDeletion(userId?: number): void {
  if (userId !== undefined && deletions.read()[userId]) sessionEnd(userId).write('accountDeleted');
}
