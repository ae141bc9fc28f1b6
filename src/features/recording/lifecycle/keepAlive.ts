import { currentTake } from '#features/recorderState/currentTake.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { isHarmonyHost } from '#hosts/harmonyHost.ts';
import { type Lease, requestHarmonyLease } from './harmonyLease.ts';
import { keepShellAlive } from './shellKeepAlive.ts';
import { keepScreenAwake } from './wakeLock.ts';

let wasActive = false;

/** Asks the host to let the page run in the background, and keeps the screen on. */
export function setRecordingKeepAlive(lease: Lease): void {
  const { active, finishing } = lease;
  const isHarmony = isHarmonyHost();
  if (isHarmony) requestHarmonyLease(lease);
  keepShellAlive(!isHarmony && (active || finishing), active && !wasActive);
  if (active !== wasActive) keepScreenAwake(active);
  wasActive = active;
}

/**
 * Asks the device to keep the page running while a recording is being made or saved. While only system audio is
 * recorded, this isn't necessary.
 */
export function applyRecordingKeepAlive(): void {
  const recorder = useRecorderStore.getState();
  const sound = currentTake()?.sound;
  const hearsMicrophone = sound !== undefined && sound.source !== 'system';
  setRecordingKeepAlive({
    active: hearsMicrophone && isRecordingUnderWay(recorder),
    finishing: recorder.saving || recorder.localCommitPending,
  });
}
