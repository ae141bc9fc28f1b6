import { backoffDelay } from '#base/backoffDelay.ts';
import { isPaused, isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { channel, type SlowRecovery } from './channel.ts';
import { reconnectHandlers } from './reconnectHandlers.ts';

/** The delay between the loss of live transcription and the first attempt to restart it. The recording continues. */
const firstDelayMs = 15_000;
const longestDelayMs = 60_000;

export function isSlowRecoveryCurrent(recovery: SlowRecovery): boolean {
  return (
    channel.slowRecovery === recovery &&
    recovery.isCurrent() &&
    isRecording(useRecorderStore.getState()) &&
    !channel.isTerminal &&
    !channel.managed?.stopping
  );
}

/** Whether an attempt has begun and isn't over yet, although it may have failed already. */
export const isAttemptRunning = ({ stage }: SlowRecovery): boolean =>
  stage === 'connecting' || stage === 'failing';

/** Plans the next attempt. If the device is offline, the attempt begins when the network is back. */
export function scheduleSlowRecovery(recovery: SlowRecovery, delay?: number): void {
  if (!isSlowRecoveryCurrent(recovery) || isAttemptRunning(recovery)) return;
  if (recovery.timer !== undefined) return;
  const wait = delay ?? backoffDelay(recovery.failures, firstDelayMs, longestDelayMs);
  recovery.dueAt = Date.now() + wait;
  if (!navigator.onLine) {
    recovery.isOffline = true;
    return;
  }
  recovery.timer = setTimeout(() => {
    recovery.timer = undefined;
    attempt(recovery);
  }, wait);
}

function attempt(recovery: SlowRecovery): void {
  if (!isSlowRecoveryCurrent(recovery)) return;
  if (!navigator.onLine) recovery.isOffline = true;
  // During a pause, the attempt would fail, so plan it again.
  else if (isPaused(useRecorderStore.getState()) || channel.isSkippingToLiveEdge)
    scheduleSlowRecovery(recovery);
  else void reconnectHandlers.runSlowRecovery(recovery);
}

/**
 * Begins the planned attempt now if `immediate` is set or the device was offline. Otherwise, the attempt begins at the
 * planned time.
 */
export function runSlowRecoveryNow(immediate = false): void {
  const recovery = channel.slowRecovery;
  const { socket, isConnecting } = channel.connection;
  if (!recovery || !isSlowRecoveryCurrent(recovery)) return;
  if (isAttemptRunning(recovery) || socket || isConnecting || !navigator.onLine) return;
  clearSlowRecoveryTimer(recovery);
  const isDue = immediate || recovery.isOffline;
  recovery.isOffline = false;
  scheduleSlowRecovery(recovery, isDue ? 0 : Math.max(0, recovery.dueAt - Date.now()));
}

/**
 * Marks the last attempt as failed, if there was one, and counts it unless the device is offline. The next attempt begins
 * only after the capture has been closed.
 */
export function failAttempt(recovery: SlowRecovery): void {
  clearSlowRecoveryTimer(recovery);
  if (!navigator.onLine) recovery.isOffline = true;
  else if (recovery.stage === 'tried') recovery.failures += 1;
  recovery.baseline = undefined;
  recovery.stage = 'failing';
}

function clearSlowRecoveryTimer(recovery: SlowRecovery): void {
  clearTimeout(recovery.timer);
  recovery.timer = undefined;
}

export function clearSlowRecovery(): void {
  if (channel.slowRecovery) clearSlowRecoveryTimer(channel.slowRecovery);
  channel.slowRecovery = undefined;
  channel.isRecovering = false;
}
