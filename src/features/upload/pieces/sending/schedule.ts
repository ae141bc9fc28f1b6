import { currentPeriod } from '../period.ts';
import type { SegmentedRecordingManifest } from '../device/records.ts';

type Pass = (localId: string) => Promise<unknown>;

let runPass: Pass | undefined;

/** The sync names itself here: it sets the timers that start it. */
export const registerSegmentedSync = (pass: Pass): void => void (runPass = pass);

export function cancelSegmentedSync(localId: string): void {
  const { timers } = currentPeriod();
  clearTimeout(timers.get(localId));
  timers.delete(localId);
}

const shortestDelay = 1000;

function setTimer({ localId, nextRetryAt = 0 }: SegmentedRecordingManifest, delay?: number): void {
  const { timers } = currentPeriod();
  if (delay === undefined && timers.has(localId)) return;
  cancelSegmentedSync(localId);
  const start = () => {
    timers.delete(localId);
    runPass?.(localId).catch(() => {});
  };
  timers.set(
    localId,
    setTimeout(start, delay ?? Math.max(shortestDelay, nextRetryAt - Date.now())),
  );
}

/** Lets the upload go on when its time has come, or after a delay that counts instead. */
export function scheduleSegmentedSync(manifest: SegmentedRecordingManifest, delay?: number): void {
  const isMine = manifest.ownerId === currentPeriod().ownerId;
  if (isMine && manifest.phase !== 'FAILED') setTimer(manifest, delay);
}

/** Lets a recording be thrown away when its time has come. */
export function scheduleDiscard(manifest: SegmentedRecordingManifest): void {
  if (manifest.ownerId === currentPeriod().ownerId) setTimer(manifest);
}
