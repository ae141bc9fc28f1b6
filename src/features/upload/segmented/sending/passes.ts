import { ifFree } from '#base/locks.ts';
import { syncLock } from '../locks.ts';
import { currentPeriod, type SyncResult } from '../period.ts';
import { registerSegmentedSync, scheduleDiscard, scheduleSegmentedSync } from './schedule.ts';
import { segmentedRecordings } from '../device/segmentedDatabase.ts';
import { syncSegmentedRecording } from './sync.ts';
import { RecordingWork } from '../work.ts';

/** One pass, unless another window is at it. */
async function runPass(localId: string): Promise<SyncResult> {
  const work = new RecordingWork(localId);
  const free = await ifFree(syncLock(localId), async () =>
    work.isCurrent() ? syncSegmentedRecording(work) : undefined,
  );
  if (free) return free.result;
  const manifest = await segmentedRecordings.getManifest(localId);
  if (!manifest || !work.isFor(manifest.ownerId)) return undefined;
  if (manifest.discardPending) scheduleDiscard(manifest);
  else scheduleSegmentedSync(manifest, 2000);
  return undefined;
}

/**
 * Sends a recording as far as it is there. Whoever asks while that goes on gets the next pass, which knows what has
 * been recorded meanwhile.
 */
export function runSegmentedRecordingSync(localId: string): Promise<SyncResult> {
  const { passes } = currentPeriod();
  const start = () => {
    const running = runPass(localId);
    const pass = { running };
    const end = () => {
      if (passes.get(localId) === pass) passes.delete(localId);
    };
    passes.set(localId, pass);
    running.then(end, end);
    return running;
  };
  const pass = passes.get(localId);
  if (!pass) return start();
  return (pass.next ??= pass.running.then(start, start));
}

registerSegmentedSync(runSegmentedRecordingSync);

/** The pass that goes on for the recording, if one does, and what it has achieved. */
export const currentPass = async (localId: string): Promise<void> => {
  await currentPeriod()
    .passes.get(localId)
    ?.running.catch(() => {});
};
