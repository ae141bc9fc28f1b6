/*
 * Runs the spring frame by frame without a clock or a page, and checks its resting time, its
 * overshoot, the default options and the speed limit on a restart.
 */
import { expect, test } from 'vitest';
import { MorphSpring, springParams, springPresets, type SpringOption } from './spring.ts';

/**
 * The limit of 10 seconds ends the loop even if the spring never comes to rest. The peak is taken
 * at frame ends only, not at the smaller steps inside a frame.
 */
function run(option: SpringOption, frame: number) {
  const spring = new MorphSpring();
  const { stiffness, damping } = springParams(option);
  spring.config(stiffness, damping);
  spring.start();
  let highest = 0;
  let seconds = 0;
  for (let atRest = false; !atRest && seconds < 10; seconds += frame) {
    atRest = spring.step(frame);
    highest = Math.max(highest, spring.progress);
  }
  return { seconds, highest };
}

test.each<[SpringOption, boolean]>([
  ['smooth', false],
  ['snappy', true],
  ['bouncy', true],
])('brings a %s spring to rest within two seconds at any frame rate', (option, overshoots) => {
  for (const frame of [1 / 120, 1 / 60, 0.1]) {
    const { seconds, highest } = run(option, frame);
    expect(seconds).toBeLessThan(2);
    // The threshold lies above the 0.001 tolerance for rest, so tiny deviations around 1 don't
    // count as overshoot.
    expect(highest > 1.005).toBe(overshoots);
  }
});

test('takes missing options from the snappy preset', () => {
  expect(springParams()).toEqual(springPresets.snappy);
  expect(springParams({ damping: 12 })).toEqual({ stiffness: 420, damping: 12 });
});

test('keeps the speed of an interrupted morph, up to a limit', () => {
  const spring = new MorphSpring();
  spring.velocity = 40;
  spring.start();
  expect([spring.progress, spring.velocity]).toEqual([0, 14]);
});
