import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { sessionEnd } from './sessionEnd.ts';

/** What an owner has asked for, and perhaps not been told. */
interface Deletion {
  /** The refresh token of their session, by which the next start asks what has become of the account. */
  token?: string;
}

/** The accounts whose deletion this device has still to see to, by the ids of their users. */
const deletions = storedRecord('vorlane.account_deletions', (stored) =>
  isRecord(stored) ? (stored as Partial<Record<string, Deletion>>) : {},
);

export const readDeletions = deletions.read;

export const noteDeletion = (userId: number, deletion: Deletion = {}): void =>
  deletions.write({ ...deletions.read(), [userId]: deletion });

/** The account is still there, or nothing of it is. */
export function dropDeletion(userId: number): void {
  const { [userId]: dropped, ...others } = deletions.read();
  if (!dropped) return;
  if (Object.keys(others).length > 0) deletions.write(others);
  else deletions.remove();
}

/** The service says that the account is gone. That counts where its user has asked for it on this device. */
export function confirmDeletion(userId?: number): void {
  if (userId !== undefined && deletions.read()[userId]) sessionEnd(userId).write('accountDeleted');
}
