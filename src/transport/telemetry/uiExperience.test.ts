/*
 * Checks how the theme is read from the attributes, and when the deduper sends, repeats or retries
 * a report. The clock is a plain variable and `send` is a mock, so minutes pass without waiting.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import {
  createUiExperienceDeduper,
  readUiExperienceAttributes,
  type UiExperienceReport,
} from './uiExperience.ts';

// The last theme has 65 characters, one more than the pattern allows.
test.each([
  [
    { uiVersion: '2', ui2Theme: 'classic' },
    { uiVersion: 2, themeId: 'classic' },
  ],
  [{ uiVersion: '1', ui2Theme: 'classic' }, undefined],
  [{ uiVersion: '2' }, undefined],
  [{ uiVersion: '2', ui2Theme: 'Classic' }, undefined],
  [{ uiVersion: '2', ui2Theme: 'c'.repeat(65) }, undefined],
])('reads the attributes %j', (marks, experience) => {
  expect(readUiExperienceAttributes(marks)).toEqual(experience);
});

let now: number;
const send = vi.fn<(report: UiExperienceReport) => Promise<void>>();
let deduper: ReturnType<typeof createUiExperienceDeduper>;

beforeEach(() => {
  now = 1_000_000;
  send.mockReset().mockResolvedValue();
  deduper = createUiExperienceDeduper(send, () => now);
});

/**
 * Moves the clock first, then observes. The two awaits let the attempt settle; until then it
 * counts as under way and blocks the next one.
 */
async function look(themeId: string, secondsLater = 0, account = '1:7'): Promise<void> {
  now += secondsLater * 1000;
  deduper.observe(account, { uiVersion: 2, themeId });
  await Promise.resolve();
  await Promise.resolve();
}

test('reports the same theme once in five minutes, but another theme or account at once', async () => {
  await look('classic');
  await look('classic', 10);
  expect(send).toHaveBeenCalledTimes(1);
  await look('forest');
  await look('forest', 0, '2:8');
  expect(send).toHaveBeenCalledTimes(3);
  // 299 seconds are still inside the window. One more makes exactly 300, which is outside.
  await look('forest', 299, '2:8');
  expect(send).toHaveBeenCalledTimes(3);
  await look('forest', 1, '2:8');
  expect(send).toHaveBeenCalledTimes(4);
  deduper.forgetReported();
  await look('forest', 1, '2:8');
  expect(send).toHaveBeenCalledTimes(5);
});

test('retries a failed report after a minute, with the same event id', async () => {
  send.mockRejectedValueOnce(new Error('offline'));
  await look('classic');
  await look('classic', 59);
  expect(send).toHaveBeenCalledTimes(1);
  await look('classic', 1);
  expect(send).toHaveBeenCalledTimes(2);
  // Equal arguments mean that the time of the event is kept too.
  expect(send.mock.calls[1]).toEqual(send.mock.calls[0]);
});
