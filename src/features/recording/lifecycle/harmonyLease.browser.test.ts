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

test('the host knows whether something is recorded, and can interrupt it', async () => {
  const pauseRecording = vi.fn((_reason?: RecorderPauseReason) => {
    writeRecorder({ phase: 'paused' });
    setRecordingKeepAlive({ active: true, finishing: false });
  });
  writeRecorder({ phase: 'recording', pauseRecording });
  setRecordingKeepAlive({ active: true, finishing: false });
  await expectLease(true, false);

  host.emit('WebRecording', 'interruption');
  // Its user has not paused it, and must know.
  expect(pauseRecording).toHaveBeenCalledWith(RecordingPauseReason.SYSTEM_AUDIO_INTERRUPTION);
  await expectLease(false, false);
  host.emit('WebRecording', 'interruption');
  expect(pauseRecording).toHaveBeenCalledTimes(1);

  // Somebody has just wanted to go on.
  writeRecorder({ resuming: true });
  host.emit('WebRecording', 'interruption');
  expect(pauseRecording).toHaveBeenCalledTimes(2);
  writeRecorder({ phase: 'stopping', resuming: false });
  setRecordingKeepAlive({ active: true, finishing: false });
  await expectLease(true, true);
});

test('a page that goes away gives the lease back, and takes it again when it returns', async () => {
  writeRecorder({ phase: 'recording' });
  setRecordingKeepAlive({ active: true, finishing: false });
  await expectLease(true, false);
  window.dispatchEvent(new PageTransitionEvent('pagehide'));
  await expectLease(false, false);
  window.dispatchEvent(new PageTransitionEvent('pageshow'));
  await expectLease(true, false);
});

test('a lease that the host did not take is sent again with the next change', async () => {
  host.answer('WebRecording.setState', new Error('busy'));
  setRecordingKeepAlive({ active: false, finishing: true });
  await expectLease(false, true);
  const sent = host.inputsOf('WebRecording.setState').length;
  host.answer('WebRecording.setState', undefined);
  const sendAgain = () => {
    setRecordingKeepAlive({ active: false, finishing: true });
    return host.inputsOf('WebRecording.setState').length;
  };
  await expect.poll(sendAgain).toBeGreaterThan(sent);
  setRecordingKeepAlive({ active: false, finishing: true });
  expect(host.inputsOf('WebRecording.setState')).toHaveLength(sent + 1);
});
