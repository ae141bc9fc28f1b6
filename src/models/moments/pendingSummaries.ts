import { isId } from '#base/isId.ts';
import { userRecord } from '#transport/session/userStorage.ts';

/** The ids of moments that need a summary. An id is repeated for each failure of the service. */
const stored = () =>
  userRecord('momentsToSumUp', (ids): number[] => (Array.isArray(ids) ? ids.filter(isId) : []));

/** Returns the ids of new moments for which this device still has to request a summary. */
export const pendingSummaries = (): number[] => [...new Set(stored().read())];

/** Stores that a moment needs a summary, in case the request fails. */
export function addPendingSummary(momentId: number): void {
  const { read, write } = stored();
  const pendingIds = read();
  if (!pendingIds.includes(momentId)) write([...pendingIds, momentId]);
}

/** Stores a failure of the service, and returns the number of failures for this moment. */
export function countSummaryFailure(momentId: number): number {
  const { read, write } = stored();
  const pendingIds = read();
  write([...pendingIds, momentId]);
  return pendingIds.filter((id) => id === momentId).length;
}

export function removePendingSummary(momentId: number): void {
  const { read, write } = stored();
  write(read().filter((id) => id !== momentId));
}
