import { isId } from '#base/isId.ts';
import { storedRecord } from '#base/stored.ts';
import { appCallbacks } from '#transport/appCallbacks.ts';
import { deleteOwnRecords } from '#transport/session/userStorage.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';

/** Ids of users whose account was deleted, and whose data may still be on this device. */
const deletedAccounts = storedRecord('vorlane.deleted_accounts', (stored) =>
  Array.isArray(stored) ? stored.filter(isId) : [],
);

export const addDeletedAccount = (userId: number): void =>
  deletedAccounts.write([...deletedAccounts.read(), userId]);

/**
 * Deletes what this device still stores for deleted accounts. Call this at the start of a page, because the page in which
 * the user deletes the account may store a running recording while it reloads.
 */
export async function deleteDataOfDeletedAccounts(): Promise<void> {
  for (const userId of deletedAccounts.read()) {
    try {
      await appCallbacks.deleteRecordingsOf(userId);
      deleteOwnRecords(userId, true);
      deletedAccounts.write(deletedAccounts.read().filter((id) => id !== userId));
    } catch (failure) {
      reportUnexpectedError(failure);
    }
  }
}
