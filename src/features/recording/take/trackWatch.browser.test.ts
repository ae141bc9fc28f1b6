/*
 * Checks in a real browser that a lost microphone stops the recording only while its track is the
 * one being watched. Two recordings begin one after the other, and `ended` is fired on their
 * tracks by hand.
 */
import { expect, test, vi } from 'vitest';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { leaveFormerRecording } from '#features/recorder/current.ts';
import { useRecorderStore, writeRecorder } from '#features/recorder/recorderStore.ts';
import { endCaptureTrackWatch, watchCaptureTracks } from './trackWatch.ts';
import { playingStream } from '#features/microphone/sources/testSound.ts';

const stopRecording = vi.fn();

/** A recording whose microphone can be pulled out. */
function record() {
  const stream = playingStream();
  watchCaptureTracks(stream, leaveFormerRecording());
  writeRecorder({ recording: true, error: undefined, stopRecording });
  return { unplug: () => stream.getAudioTracks()[0]!.dispatchEvent(new Event('ended')) };
}

test('only the microphone of the running recording interrupts it', () => {
  const earlier = record();
  // Beginning the second watch aborts the first, so `ended` on the earlier track must have no
  // effect.
  const current = record();
  earlier.unplug();
  expect(stopRecording).not.toHaveBeenCalled();
  current.unplug();
  const pauseReason = RecordingPauseReason.CAPTURE_DEVICE_UNAVAILABLE;
  expect(stopRecording.mock.calls).toEqual([[{ reason: 'interrupted', pauseReason }]]);
  expect(useRecorderStore.getState().error).not.toBe('');

  // Ending the watch removes the listeners, so the count stays at one.
  endCaptureTrackWatch();
  current.unplug();
  expect(stopRecording).toHaveBeenCalledTimes(1);
});
