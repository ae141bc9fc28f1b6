import { isId } from '#base/isId.ts';
import { completeRecordingUploadRecovery } from './complete.ts';
import { parseRecordingRecovery } from './records.ts';
import { storedRecoveries } from './recoveryDatabase.ts';
import { indexRecovery, keepRecoveries } from './recoveryIndex.ts';
import { ownerGuard, publishNotices, recoveries, setOwner } from './copies.ts';

/** Brings the user's copies back to mind, as far as their audio is in no moment yet. */
export async function loadRecordingUploadRecoveries(ownerId: number): Promise<void> {
  if (!isId(ownerId)) return;
  setOwner(ownerId);
  const isCurrent = ownerGuard();
  const kept = new Set<string>();
  for (const value of await storedRecoveries.getAll()) {
    if (!isCurrent()) return;
    const record = parseRecordingRecovery(value);
    if (!record) continue;
    const { recoveryId } = record;
    const isMine = record.ownerId === ownerId || record.ownerId === 0;
    if (record.attached && isMine) {
      recoveries.set(recoveryId, record);
      await completeRecordingUploadRecovery(recoveryId);
      continue;
    }
    kept.add(recoveryId);
    indexRecovery(record);
    if (isMine && !recoveries.has(recoveryId)) recoveries.set(recoveryId, record);
  }
  if (!isCurrent()) return;
  keepRecoveries(new Set([...kept, ...recoveries.keys()]));
  publishNotices();
}
