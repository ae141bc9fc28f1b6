/*
 * Drives the recorder store by hand through a failed start and a full recording, and checks which
 * listeners are called.
 */
import { expect, test, vi } from 'vitest';
import { writeRecorder } from '#features/recorder/recorderStore.ts';
import { onRecordingEnd } from './onRecordingEnd.ts';

test('the end of a recording is told once, and that of a failed start is not', () => {
  const [ended, endedLater] = [vi.fn(), vi.fn()];
  onRecordingEnd(ended);
  writeRecorder({ elapsed: 1 });
  writeRecorder({ starting: true });
  writeRecorder({ starting: false });

  // The failed start has already used up the first listener, so only this one sees the real
  // recording.
  onRecordingEnd(endedLater);
  writeRecorder({ starting: true });
  writeRecorder({ starting: false, recording: true });
  writeRecorder({ recording: false, stopping: true });
  expect(endedLater).not.toHaveBeenCalled();
  // The end counts only once stopping is over, too.
  writeRecorder({ stopping: false });
  writeRecorder({ starting: true });
  writeRecorder({ starting: false });
  expect(ended).not.toHaveBeenCalled();
  expect(endedLater).toHaveBeenCalledOnce();
});
