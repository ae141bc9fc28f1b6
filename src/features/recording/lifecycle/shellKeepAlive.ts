import { restartable } from '#base/restartable.ts';
import { retry } from '#base/retry.ts';
import { getMobilePlugin } from '#hosts/mobile.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';

const patienceMs = 10_000;
const retryDelayMs = 500;

let isWanted = false;
/** As far as the client knows: the system may have stopped the service. */
let isRunning = false;

/** Starts or stops the phone's own service, which keeps the system from stopping a recording in the background. */
async function callService(start: boolean): Promise<void> {
  const plugin = getMobilePlugin('RecordingKeepAlive', ['start', 'stop']);
  // A phone refuses to start the service for a hidden page.
  if (!plugin || (start ? document.hidden : !isRunning)) return;
  try {
    await withTimeout(start ? plugin.start() : plugin.stop(), patienceMs, 'No answer');
    isRunning = start;
  } catch (failure) {
    const event = start ? 'start_failed' : 'stop_failed';
    reportClientErrorThrottled('recording-keepalive', event, { cause: String(failure) });
    throw failure;
  }
}

/** Starts the service, even if it seems to run, or stops it. */
const synchronize = restartable((signal) =>
  retry(
    () => callService(isWanted),
    (_failure, attempt) => (attempt === 0 && !document.hidden ? retryDelayMs : undefined),
    signal,
  ),
);

/** A new recording starts the service once more, whatever is known of it. */
export function keepShellAlive(wanted: boolean, isNewRecording: boolean): void {
  if (wanted === isWanted && !isNewRecording) return;
  isWanted = wanted;
  synchronize();
}

/** The phone's own recorder takes the service that keeps the page alive down with itself. */
export function resetKeepAliveAfterNativeRecorder(): void {
  isRunning = false;
  if (isWanted) synchronize();
}

// While the page was hidden, the system may have stopped the service unnoticed, or a call may have failed.
document.addEventListener('visibilitychange', () => {
  if (!document.hidden && (isWanted || isRunning)) synchronize();
});
