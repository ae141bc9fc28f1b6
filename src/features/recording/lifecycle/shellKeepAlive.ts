import { restartable } from '#base/restartable.ts';
import { retry } from '#base/retry.ts';
import { getMobilePlugin } from '#hosts/mobile.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';

const patienceMs = 10_000;
const retryDelayMs = 500;

let isWanted = false;
/** Whether the client has started the phone's keep-alive service. The system may have stopped that service since. */
let isRunning = false;

/**
 * Starts or stops the phone's keep-alive service, which prevents the system from stopping a recording in the
 * background.
 */
async function callService(start: boolean): Promise<void> {
  const plugin = getMobilePlugin('RecordingKeepAlive', ['start', 'stop']);
  // Phones refuse to start the keep-alive service for a hidden page.
  if (!plugin || (start ? document.hidden : !isRunning)) return;
  try {
    await withTimeout(
      start ? plugin.start() : plugin.stop(),
      patienceMs,
      'The service has not answered in time',
    );
    isRunning = start;
  } catch (failure) {
    const event = start ? 'start_failed' : 'stop_failed';
    reportClientErrorThrottled('recording-keepalive', event, { cause: String(failure) });
    throw failure;
  }
}

/**
 * Starts or stops the keep-alive service. Starts it even if it seems to run, because the system may have stopped it.
 */
const synchronize = restartable((signal) =>
  retry(
    () => callService(isWanted),
    (_failure, attempt) => (attempt === 0 && !document.hidden ? retryDelayMs : undefined),
    signal,
  ),
);

/**
 * Starts the phone's keep-alive service, or lets it stop. A new recording always starts the service again, because the
 * system may have stopped it.
 */
export function keepShellAlive(isNeeded: boolean, isNewRecording: boolean): void {
  if (isNeeded === isWanted && !isNewRecording) return;
  isWanted = isNeeded;
  synchronize();
}

/**
 * Starts the keep-alive service again if it is still needed. The phone's own recorder stops this service when it ends.
 */
export function resetKeepAliveAfterNativeRecorder(): void {
  isRunning = false;
  if (isWanted) synchronize();
}

// Check the keep-alive service when the page becomes visible again, because the system may have stopped the service
// without an event.
document.addEventListener('visibilitychange', () => {
  if (!document.hidden && (isWanted || isRunning)) synchronize();
});
