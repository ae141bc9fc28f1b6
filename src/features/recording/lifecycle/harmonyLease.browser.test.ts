/*
 * Drives the HarmonyOS lease through a doubled host, and compares the last state sent to it with
 * the requested lease and the recorder's phase. The tests share one host, one recorder store and
 * the module state of the lease, so each sets the phase and lease it starts from. Sending is
 * asynchronous, which is why leases are polled for.
 */
import { expect, test, vi } from 'vitest';
import { installHarmonyHost } from '#hosts/doubles/harmony.ts';
import type { RecorderPauseReason } from '#features/recorderState/pauseReasons.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { setRecordingKeepAlive } from './keepAlive.ts';

const host = installHarmonyHost();
const lastLease = () => host.inputsOf('WebRecording.setState').at(-1);
const expectLease = (active: boolean, finishing: boolean) =>
  expect.poll(lastLease).toEqual({ active, finishing });

test('reports to the host whether a recording runs, and pauses when the host interrupts it', async () => {
  const pauseRecording = vi.fn((_reason?: RecorderPauseReason) => {
    writeRecorder({ phase: 'paused' });
    // Requests an active lease even though the phase is now 'paused'. The phase overrides the
    // request, so the host still gets active: false.
    setRecordingKeepAlive({ active: true, finishing: false });
  });
  writeRecorder({ phase: 'recording', pauseRecording });
  setRecordingKeepAlive({ active: true, finishing: false });
  // The subscription to interruptions is made before the lease is sent, so once this lease has
  // arrived, an interruption will be heard.
  await expectLease(true, false);

  host.emit('WebRecording', 'interruption');
  // The reason shows users that they have not paused the recording themselves.
  expect(pauseRecording).toHaveBeenCalledWith(RecordingPauseReason.SYSTEM_AUDIO_INTERRUPTION);
  await expectLease(false, false);
  host.emit('WebRecording', 'interruption');
  expect(pauseRecording).toHaveBeenCalledTimes(1);

  // The host also interrupts a recording that is about to continue.
  writeRecorder({ resuming: true });
  host.emit('WebRecording', 'interruption');
  expect(pauseRecording).toHaveBeenCalledTimes(2);
  // The phase 'stopping' alone sets finishing: the request below says false, yet the host receives
  // true.
  writeRecorder({ phase: 'stopping', resuming: false });
  setRecordingKeepAlive({ active: true, finishing: false });
  await expectLease(true, true);
});

test('gives up the lease when the user leaves the page, and requests it again when they return', async () => {
  writeRecorder({ phase: 'recording' });
  setRecordingKeepAlive({ active: true, finishing: false });
  await expectLease(true, false);
  window.dispatchEvent(new PageTransitionEvent('pagehide'));
  await expectLease(false, false);
  // The return starts with a new page state that has no accepted lease, so the unchanged request
  // is sent again.
  window.dispatchEvent(new PageTransitionEvent('pageshow'));
  await expectLease(true, false);
});

test('hears interruptions after the page returns, even if it left during a call to the host', async () => {
  const pauseRecording = vi.fn();
  writeRecorder({ phase: 'recording', pauseRecording });
  setRecordingKeepAlive({ active: true, finishing: false });
  await expectLease(true, false);
  let answer = () => {};
  // Keeps the next call to the host open, so that the page leaves and returns while that call is
  // still unanswered.
  host.answer('WebRecording.setState', new Promise<void>((resolve) => (answer = resolve)));
  setRecordingKeepAlive({ active: true, finishing: true });
  await expectLease(true, true);
  window.dispatchEvent(new PageTransitionEvent('pagehide'));
  window.dispatchEvent(new PageTransitionEvent('pageshow'));
  answer();
  // The page subscribes anew some time after the answer, and an interruption before that goes
  // unheard. Each poll therefore emits another one.
  const interrupt = () => {
    host.emit('WebRecording', 'interruption');
    return pauseRecording.mock.calls.length;
  };
  await expect.poll(interrupt).toBeGreaterThan(0);
  host.answer('WebRecording.setState', undefined);
});

test('sends a lease again after the host has refused it', async () => {
  host.answer('WebRecording.setState', new Error('busy'));
  setRecordingKeepAlive({ active: false, finishing: true });
  await expectLease(false, true);
  const sent = host.inputsOf('WebRecording.setState').length;
  host.answer('WebRecording.setState', undefined);
  // Only an accepted lease is remembered. After the refusal, the same request still differs from
  // the last accepted lease and goes out again.
  const sendAgain = () => {
    setRecordingKeepAlive({ active: false, finishing: true });
    return host.inputsOf('WebRecording.setState').length;
  };
  await expect.poll(sendAgain).toBeGreaterThan(sent);
  setRecordingKeepAlive({ active: false, finishing: true });
  expect(host.inputsOf('WebRecording.setState')).toHaveLength(sent + 1);
});
