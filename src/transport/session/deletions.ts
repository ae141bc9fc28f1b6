import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { sessionEnd } from './sessionEnd.ts';

/** What an owner has asked for, and perhaps not been told. */
interface Deletion {
  /** What the sign-in page then tells them. */
  notice?: string;
  /** The refresh token of their session: the service takes none of an account that is gone. */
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

/** The service still knew the session when this token had been spent. */
export function disproveDeletion(token: string): void {
  for (const [userId, deletion] of Object.entries(deletions.read()))
    if (deletion?.token === token) dropDeletion(Number(userId));
}

/** The service has ended a session. If its user has asked for the deletion of the account, that has happened. */
export function confirmDeletion(userId?: number): Deletion | undefined {
  const deletion = userId === undefined ? undefined : deletions.read()[userId];
  if (deletion) sessionEnd(userId!).write('accountDeleted');
  return deletion;
}
