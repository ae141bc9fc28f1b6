/*
 * Adapts the phone's system audio plugin to the session shape that the desktop hosts use, too. The
 * shared session supplies the id, start, stop and event listeners; this code adds decoding and
 * acknowledgement of the sound, and reports of slow or failed starts and of interruptions. Without
 * the plugin, there is no capture.
 */
import { fromBase64 } from '#hosts/base64.ts';
import type { NativeSystemAudioSession } from '#hosts/desktop/adapters.ts';
import { createSystemAudioSession } from '#hosts/systemAudioSession.ts';
import { t } from '#i18n/texts.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { getAndroidSystemAudioPlugin } from '../devices/recordingHost.ts';

const slowStartMs = 3000;

const report = (event: string, details: Record<string, unknown>): void =>
  reportClientErrorThrottled('system-audio', event, { ...details, ...visibilityDiagnostics() });

/** Creates a capture of the sound that the phone plays. Each capture can be started only once. */
export function createAndroidSystemAudioCapture(): NativeSystemAudioSession | undefined {
  const plugin = getAndroidSystemAudioPlugin();
  if (!plugin) return undefined;
  const session = createSystemAudioSession(plugin);
  const { sessionId } = session;
  return {
    async start() {
      const answer: Awaited<ReturnType<typeof plugin.start>> = await session.start();
      const { started, reason, captureReadyMs = 0 } = answer;
      // A missing time counts as 0 and so is never slow. 2999 ms isn't reported, 3000 ms is.
      if (started && captureReadyMs >= slowStartMs)
        report('native_start_slow', { capture_ready_ms: captureReadyMs });
      if (!started && reason !== 'cancelled')
        report('native_start_failed', { reason: reason ?? 'failed' });
      return answer;
    },
    stop: session.stop,
    onData: (callback) =>
      session.listen('data', ({ pcm, sequence }) => {
        // A malformed event is dropped without an acknowledgement, because there may be no valid
        // sequence number to confirm.
        if (typeof pcm !== 'string' || !Number.isInteger(sequence)) return;
        callback(fromBase64(pcm));
        const frame = { sessionId, sequence: sequence as number };
        // Sent only after the callback has returned, so sound whose decoding or handling throws
        // stays unacknowledged. A failed acknowledgement doesn't disturb the capture.
        plugin.acknowledge(frame).catch(() => undefined);
      }),
    onError: (callback) =>
      session.listen('error', ({ reason = 'interrupted' }) => {
        report('native_interrupted', { reason });
        callback(t('errors.systemAudioInterrupted'));
      }),
  };
}
