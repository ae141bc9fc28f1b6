import { expect, test } from 'vitest';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { TakePhase } from '#features/recorderState/state.ts';
import { showSoundGaps } from './showSoundGaps.ts';

test('says how much sound is missing, until the sound arrives or the recording ends', async () => {
  const inputs = new AbortController();
  const take = { phase: 'recording' as TakePhase, inputsSignal: inputs.signal };
  const add = showSoundGaps(take);
  const errorAfter = (ms: number) => {
    add(ms);
    return useRecorderStore.getState().error;
  };
  expect(errorAfter(7000)).toBeUndefined();
  // The 7 s before were too short to count, so 361 s round to 6 min.
  expect(errorAfter(361_000)).toContain('about 6 min');
  // 361 s less 321 s leave 40 s, which are shown in seconds.
  expect(errorAfter(-321_000)).toContain('about 40 s');
  expect(errorAfter(-40_000)).toBeUndefined();

  expect(errorAfter(60_000)).toContain('about 1 min');
  take.phase = 'paused';
  expect(errorAfter(600_000)).toContain('about 1 min');
  // Late sound of an uncounted gap must not lower the total, which stays at 60 s.
  expect(errorAfter(-30_000)).toContain('about 1 min');
  take.phase = 'recording';
  expect(errorAfter(120_000)).toContain('about 3 min');
  inputs.abort();
  expect(useRecorderStore.getState().error).toBeUndefined();
});
