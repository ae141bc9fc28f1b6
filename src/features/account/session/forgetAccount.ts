import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { appCallbacks } from '#transport/appCallbacks.ts';
import { forgetOwnRecords } from '#transport/session/userStorage.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';

interface Deletion {
  /** What the sign-in page then tells the owner. */
  notice?: string;
  /** Otherwise the service has only been asked for it: its answer can get lost. */
  isDone?: boolean;
}

/** The accounts whose deletion this device has still to see to, by the ids of their users. */
const deletions = storedRecord('vorlane.account_deletions', (stored) =>
  isRecord(stored) ? (stored as Record<string, Deletion>) : {},
);

export const noteDeletion = (userId: number, deletion: Deletion): void =>
  deletions.write({ ...deletions.read(), [userId]: deletion });

/** The account is still there, or nothing of it is. */
export function dropDeletion(userId: number): void {
  const { [userId]: dropped, ...others } = deletions.read();
  if (!dropped) return;
  if (Object.keys(others).length > 0) deletions.write(others);
  else deletions.remove();
}

/** A session has ended. If its user has asked for the deletion of the account, that has happened. */
export function confirmDeletion(userId?: number): Deletion | undefined {
  const deletion = userId === undefined ? undefined : deletions.read()[userId];
  if (deletion) noteDeletion(userId!, { ...deletion, isDone: true });
  return deletion;
}

async function forgetAccount(userId: number): Promise<void> {
  const { forgetDraftFiles } = await import('#transport/session/draftFiles.ts');
  await Promise.all([appCallbacks.deleteRecordingsOf(userId), forgetDraftFiles(userId)]);
  forgetOwnRecords(userId, 'account');
  dropDeletion(userId);
}

/** Takes from the device what is left there of accounts that are gone: nobody will come back for it. */
export async function forgetDeletedAccounts(): Promise<void> {
  for (const [userId, { isDone }] of Object.entries(deletions.read()))
    if (isDone) await forgetAccount(Number(userId)).catch(reportUnexpectedError);
}
