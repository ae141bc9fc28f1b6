import { isHarmonyHost } from '#hosts/harmony.ts';
import { requestHarmonyLease } from './harmonyLease.ts';
import { keepShellAlive, restartShellKeepAlive } from './shellKeepAlive.ts';
import { keepScreenAwake } from './wakeLock.ts';

let wasActive = false;

/**
 * Asks everything that could stop a recording not to. `active`: the microphone is recorded. `finishing`: what was
 * recorded is not saved yet.
 */
export function setRecordingKeepAlive(active: boolean, finishing: boolean): void {
  const isHarmony = isHarmonyHost();
  if (isHarmony) requestHarmonyLease({ active, finishing });
  keepShellAlive(!isHarmony && (active || finishing), active && !wasActive);
  if (active !== wasActive) keepScreenAwake(active);
  wasActive = active;
}

/** The phone's own recorder takes the service that keeps the page alive down with itself. */
export const resetKeepAliveAfterNativeRecorder = (): void => restartShellKeepAlive();
