/*
 * Checks the phase boundaries, the limits on values and the fading of pulses. The tests write to
 * one shared signal object, so values set in one test are still there in the next.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { phaseForProgress, promoSignal } from './promoSignal.ts';

// Restores the real clock even when the test with fake time fails.
afterEach(() => vi.useRealTimers());

// A phase includes its starting value: 0.874 is still orbit, and 0.875 is already collapse.
test.each([
  [0.09, 'wave'],
  [0.1, 'stream'],
  [0.375, 'grid'],
  [0.874, 'orbit'],
  [0.875, 'collapse'],
  [1.5, 'collapse'],
  [Number.NaN, 'wave'],
])('a progress of %f belongs to the phase %s', (progress, phase) => {
  expect(phaseForProgress(progress)).toBe(phase);
});

// The progress of 0.5 has passed two phase starts, which selects grid. The unknown phase and the
// NaN must leave that untouched, while 7 is cut to 1.
test('limits values to their range, ignores invalid values, and derives the phase from the progress', () => {
  promoSignal.progress = 0.5;
  promoSignal.phase = 'nonsense' as never;
  promoSignal.progress = Number.NaN;
  promoSignal.pointer.x = 7;
  expect([promoSignal.progress, promoSignal.phase, promoSignal.pointer.x]).toEqual([
    0.5,
    'grid',
    1,
  ]);
});

test('a pulse loses half its strength in 320 ms, and never exceeds 1', () => {
  // Faking performance is enough, because the signal reads its time from performance.now().
  vi.useFakeTimers({ toFake: ['performance'] });
  promoSignal.pulse(0.7);
  promoSignal.pulse(0.7);
  expect(promoSignal.pulseAt()).toBe(1);
  vi.advanceTimersByTime(320);
  // A negative amount counts as 0, so this pulse only records the remaining 0.5 with a new start
  // time.
  promoSignal.pulse(-1);
  expect(promoSignal.pulseAt()).toBeCloseTo(0.5);
  // Ten half-lives reduce 0.5 to about 0.0005, which is below the cutoff of 0.001 and therefore
  // reads as exactly 0.
  vi.advanceTimersByTime(3200);
  expect(promoSignal.pulseAt()).toBe(0);
});
