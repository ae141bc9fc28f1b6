import { expect, test, vi } from 'vitest';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { onRecordingEnd } from './onRecordingEnd.ts';

const { setState } = useRecorderStore;

test('the end of a recording is told once, and that of a failed start is not', () => {
  const [ended, endedLater] = [vi.fn(), vi.fn()];
  onRecordingEnd(ended);
  setState({ elapsed: 1 });
  setState({ starting: true });
  setState({ starting: false });

  onRecordingEnd(endedLater);
  setState({ starting: true });
  setState({ starting: false, recording: true });
  setState({ recording: false, stopping: true });
  expect(endedLater).not.toHaveBeenCalled();
  setState({ stopping: false });
  setState({ starting: true });
  setState({ starting: false });
  expect(ended).not.toHaveBeenCalled();
  expect(endedLater).toHaveBeenCalledOnce();
});
