import { getMobilePlugin } from '#hosts/mobile.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';

const patience = 10_000;
const retryDelay = 500;
const retryLimit = 1;

/** The phone's own service, which keeps the system from stopping a recording in the background. */
const service = {
  wanted: false,
  /** As far as the client knows: the system may have stopped it. */
  running: false,
  isCalled: false,
  /** It is started once more even if it seems to run. */
  needsRestart: false,
  /** What was wanted when the last call failed. */
  failedFor: undefined as boolean | undefined,
  retries: 0,
  retryTimer: undefined as ReturnType<typeof setTimeout> | undefined,
};

function forgetFailure(): void {
  service.failedFor = undefined;
  service.retries = 0;
  clearTimeout(service.retryTimer);
  service.retryTimer = undefined;
}

function retryOnce(): void {
  const { retryTimer, retries, failedFor } = service;
  if (retryTimer || retries >= retryLimit || document.hidden) return;
  service.retryTimer = setTimeout(() => {
    service.retryTimer = undefined;
    service.retries += 1;
    if (service.failedFor === failedFor) void synchronize({ again: true });
  }, retryDelay);
}

async function call(start: boolean): Promise<void> {
  const plugin = getMobilePlugin('RecordingKeepAlive', ['start', 'stop']);
  if (!plugin) return;
  service.isCalled = true;
  if (start) service.needsRestart = false;
  try {
    await withTimeout(start ? plugin.start() : plugin.stop(), patience, 'No answer');
    service.running = start;
    service.retries = 0;
  } catch (failure) {
    const event = start ? 'start_failed' : 'stop_failed';
    reportClientErrorThrottled('recording-keepalive', event, { cause: String(failure) });
    if (service.wanted === start) {
      service.failedFor = start;
      retryOnce();
    }
  }
  service.isCalled = false;
  if (service.wanted !== start || service.needsRestart) await synchronize();
}

/** Starts or stops the service as wanted. After a failure only `again` lets it try the same once more. */
async function synchronize({ again = false } = {}): Promise<void> {
  const { wanted, running, failedFor, needsRestart, isCalled } = service;
  const isDone = wanted === running && failedFor === undefined && !needsRestart;
  // A phone refuses to start the service for a page that nobody sees.
  if (isCalled || isDone || (wanted && document.hidden)) return;
  if (failedFor === wanted && !again) return;
  service.failedFor = undefined;
  await call(wanted);
}

/** A new recording starts the service once more, whatever is known of it. */
export function keepShellAlive(wanted: boolean, isNewRecording: boolean): void {
  if (service.wanted !== wanted) forgetFailure();
  service.wanted = wanted;
  service.needsRestart = wanted && (service.needsRestart || isNewRecording);
  void synchronize();
}

/** The phone's own recorder takes the service that keeps the page alive down with itself. */
export function resetKeepAliveAfterNativeRecorder(): void {
  service.running = false;
  service.needsRestart = service.wanted;
  void synchronize();
}

/** While nobody saw the page, the system may have stopped the service unnoticed. */
function restartWhenVisible(): void {
  if (document.hidden) return;
  service.needsRestart = service.wanted;
  const again = service.failedFor === service.wanted;
  if (again) service.retries = 0;
  void synchronize({ again });
}

document.addEventListener('visibilitychange', restartWhenVisible);
