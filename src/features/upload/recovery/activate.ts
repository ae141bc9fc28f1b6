/*
 * Reads the stored copies back into memory after a sign-in. Copies already attached are only
 * completed; the others are indexed, and the user's own ones enter `recoveries`. Sending starts
 * last, once the notices are published.
 */
import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import { completeRecordingUploadRecovery } from './complete.ts';
import { never, parseRecordingRecovery } from './records.ts';
import { storedRecoveries } from './recoveryDatabase.ts';
import { indexRecovery, keepRecoveries } from './recoveryIndex.ts';
import { retryWaitingRecoveries, uploadInTurn } from './send.ts';
import { ownerGuard, persist, publishNotices, recoveries, setOwner } from './shelf.ts';

/** Takes up what the user's earlier sessions could not send. */
export async function activateRecordingUploadRecoveries(ownerId: number): Promise<void> {
  if (!isId(ownerId)) return;
  setOwner(ownerId);
  const isCurrent = ownerGuard();
  const stored = await storedRecoveries.getAll();
  const kept = new Set<string>();
  for (const value of stored) {
    // Each round may wait for the disk, and the owner may change meanwhile.
    if (!isCurrent()) return;
    const record = parseRecordingRecovery(value);
    if (!record) continue;
    const { recoveryId } = record;
    // Owner 0 matches whoever signs in, but `undecided` below requires the exact id, so such a
    // copy is not sent from there.
    const isMine = record.ownerId === ownerId || record.ownerId === 0;
    if (record.attached && isMine) {
      recoveries.set(recoveryId, record);
      await completeRecordingUploadRecovery(recoveryId);
      continue;
    }
    kept.add(recoveryId);
    indexRecovery(record);
    // A copy already in memory wins over the stored one.
    if (!isMine || recoveries.has(recoveryId)) continue;
    recoveries.set(recoveryId, record);
    // The page that was to send it is gone.
    const isForsaken =
      record.manualUploadState === 'STANDBY' || (isRecord(value) && value.expiresAt !== never);
    if (isForsaken) {
      record.manualUploadState = 'ACTION_REQUIRED';
      await persist(record);
    }
  }
  if (!isCurrent()) return;
  keepRecoveries(new Set([...kept, ...recoveries.keys()]));
  publishNotices();
  const undecided = [...recoveries.values()].filter(
    (record) =>
      record.ownerId === ownerId &&
      record.momentId === undefined &&
      record.manualUploadState === undefined,
  );
  // Not awaited: activation ends before the uploads do.
  void uploadInTurn(undecided);
  void retryWaitingRecoveries();
}
