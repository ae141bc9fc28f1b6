import { expect, test, vi } from 'vitest';
import { playingStream } from '#features/microphone/sources/testSound.ts';
import type { TakeSound } from '#features/recorder/currentTake.ts';
import { useRecorderStore, writeRecorder } from '#features/recorder/recorderStore.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { watchTracks } from './interruptions.ts';

const interruptRecording = vi.fn();

/** A recording whose microphone can be pulled out. */
function record() {
  const stream = playingStream();
  const hearing = new AbortController();
  watchTracks({ stream } as TakeSound, hearing.signal);
  writeRecorder({ recording: true, error: undefined, interruptRecording });
  return {
    end: () => hearing.abort(),
    unplug: () => stream.getAudioTracks()[0]!.dispatchEvent(new Event('ended')),
  };
}

test('only the microphone of the running recording interrupts it', () => {
  const earlier = record();
  earlier.end();
  const current = record();
  earlier.unplug();
  expect(interruptRecording).not.toHaveBeenCalled();
  current.unplug();
  const { CAPTURE_DEVICE_UNAVAILABLE } = RecordingPauseReason;
  expect(interruptRecording.mock.calls).toEqual([[CAPTURE_DEVICE_UNAVAILABLE]]);
  expect(useRecorderStore.getState().error).not.toBe('');
});
