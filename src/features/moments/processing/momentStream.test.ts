import { expect, test } from 'vitest';
import { runFilter } from './momentStream.ts';

test('a stream tells of the run that is followed, and of those that replace it', () => {
  const isWanted = runFilter({ runId: 'a', generation: 2 });
  const told = (runId: string, generation: number) =>
    isWanted({ runId, generation: BigInt(generation) });
  expect([told('a', 1), told('b', 2), told('a', 2)]).toEqual([false, false, true]);
  expect([told('b', 3), told('a', 2), told('a', 3), told('b', 3)]).toEqual([
    true,
    false,
    false,
    true,
  ]);
});

test('a run of no known generation is not replaced', () => {
  const isWanted = runFilter({ runId: 'a' });
  expect(isWanted({ runId: 'b', generation: 7n })).toBe(false);
  expect(isWanted({ runId: 'a', generation: 0n })).toBe(true);
});
