/*
 * Plays a page that loads while the phone still records for an earlier, lost page. The lost
 * recording must survive a failed first attempt, go on while the page is hidden, and end before
 * this page starts its own. Recovery then finds it with its full length.
 */
import { expect, test, vi } from 'vitest';
import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { toBase64 } from '#hosts/base64.ts';
import { installMobileShell } from '#hosts/doubles/mobile.ts';

/**
 * 32,000 bytes are 16,000 samples of 16 bits, which is one second at this rate and matches
 * `durationMs` below.
 */
const second = { seq: 1, sampleRate: 16_000, data: toBase64(new Uint8Array(32_000).fill(1)) };
const is = { sessionId: 'lost', active: true, state: 'recording', durationMs: 1000, lastSeq: 1 };
const phone = installMobileShell({ left: [{ is, chunks: [second] }] });

test("stops the phone's recorder after its page was lost and the user is back, and recovers the recording", async () => {
  const { createNativeRecorderCapture } = await import('./nativeRecorderCapture.ts');
  const { endLostRecording } = await import('./endLostRecording.ts');
  const { getNativeRecorderPlugin } = await import('./recorderPlugin.ts');
  const { recoverNativeRecorderSessions } = await import('./recovery.ts');
  // The first call fails, because the phone isn't ready when the application starts.
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  vi.spyOn(getNativeRecorderPlugin()!, 'listSessions').mockRejectedValueOnce(
    new Error('Not ready'),
  );
  // The failure is caught and logged, and `mayRunForLostPage` stays true, so the next call tries
  // again.
  await endLostRecording();
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const ended = endLostRecording();
  await withSoftTimeout(ended, 100);
  // Still hidden, so the recorder runs on and gains 3200 samples, or 200 ms: 1000 + 200 = 1200.
  phone.recorder.capture(new Int16Array(3200));
  hidden.mockReturnValue(false);
  document.dispatchEvent(new Event('visibilitychange'));
  await ended;
  await createNativeRecorderCapture(16_000).start();
  const calls = phone.calls.map(({ name }) => name.replace('NativeRecorder.', ''));
  expect(calls).toEqual(['listSessions', 'stop', 'start']);

  const found: object[] = [];
  await recoverNativeRecorderSessions(
    7,
    async ({ sessionId, kind, durationMs }) => found.push({ sessionId, kind, durationMs }) > 0,
    () => {},
  );
  expect(found).toEqual([{ sessionId: 'lost', kind: 'stopped', durationMs: 1200 }]);
  // The recording of this page must continue.
  expect(phone.inputsOf('NativeRecorder.stop')).toHaveLength(1);
});
