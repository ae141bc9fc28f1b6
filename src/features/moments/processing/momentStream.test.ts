/*
 * Checks the filter for stream events. It remembers the newest run that it has accepted, so the
 * order of the calls within a test matters.
 */
import { expect, test } from 'vitest';
import { runFilter } from './momentStream.ts';

test('accepts events of the followed run and of newer runs', () => {
  const isWanted = runFilter({ runId: 'a', generation: 2 });
  const told = (runId: string, generation: number) =>
    isWanted({ runId, generation: BigInt(generation) });
  expect([told('a', 1), told('b', 2), told('a', 2)]).toEqual([false, false, true]);
  // Once b is accepted with generation 3, a is refused even with generation 3.
  expect([told('b', 3), told('a', 2), told('a', 3), told('b', 3)]).toEqual([
    true,
    false,
    false,
    true,
  ]);
});

test('accepts only the followed run if its generation is unknown', () => {
  const isWanted = runFilter({ runId: 'a' });
  // Without a known generation, 7 does not prove that b is newer.
  expect(isWanted({ runId: 'b', generation: 7n })).toBe(false);
  expect(isWanted({ runId: 'a', generation: 0n })).toBe(true);
});
