import { afterEach, expect, test, vi } from 'vitest';
import { phaseForProgress, promoSignal } from './promoSignal.ts';

afterEach(() => vi.useRealTimers());

test.each([
  [0.09, 'wave'],
  [0.1, 'stream'],
  [0.375, 'grid'],
  [0.874, 'orbit'],
  [0.875, 'collapse'],
  [1.5, 'collapse'],
  [Number.NaN, 'wave'],
])('at %f the phase is %s', (progress, phase) => {
  expect(phaseForProgress(progress)).toBe(phase);
});

test('the signal keeps its values in bounds and its phase in step', () => {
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

test('a pulse fades by half in 320 ms and never passes 1', () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  promoSignal.pulse(0.7);
  promoSignal.pulse(0.7);
  expect(promoSignal.pulseAt()).toBe(1);
  vi.advanceTimersByTime(320);
  promoSignal.pulse(-1);
  expect(promoSignal.pulseAt()).toBeCloseTo(0.5);
  vi.advanceTimersByTime(3200);
  expect(promoSignal.pulseAt()).toBe(0);
});
