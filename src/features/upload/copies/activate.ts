/*
 * Reads the stored copies from the disk, finishes off those already attached to a moment, and puts
 * the rest of the user's copies into `copiesAtHand` for the list.
 */
import { isId } from '#base/isId.ts';
import { completeRecordingUploadRecovery } from './complete.ts';
import { parseRecordingRecovery } from './records.ts';
import { storedCopies } from './copyDatabase.ts';
import { indexCopy, keepIndexed } from './copyIndex.ts';
import { ownerGuard, publishNotices, copiesAtHand, setOwner } from './copies.ts';

/** Brings the user's copies back to mind, as far as their audio is in no moment yet. */
export async function loadRecordingUploadRecoveries(ownerId: number): Promise<void> {
  if (!isId(ownerId)) return;
  setOwner(ownerId);
  // Must come after `setOwner`, which may replace the owner object and would make an earlier guard
  // fail at once.
  const isCurrent = ownerGuard();
  const kept = new Set<string>();
  for (const value of await storedCopies.getAll()) {
    if (!isCurrent()) return;
    const record = parseRecordingRecovery(value);
    if (!record) continue;
    const { recoveryId } = record;
    const isMine = record.ownerId === ownerId || record.ownerId === 0;
    if (record.attached && isMine) {
      copiesAtHand.set(recoveryId, record);
      await completeRecordingUploadRecovery(recoveryId);
      continue;
    }
    kept.add(recoveryId);
    indexCopy(record);
    if (isMine && !copiesAtHand.has(recoveryId)) copiesAtHand.set(recoveryId, record);
  }
  if (!isCurrent()) return;
  // Copies that only the memory holds don't come from the disk, so their ids are added here.
  keepIndexed(new Set([...kept, ...copiesAtHand.keys()]));
  publishNotices();
}
