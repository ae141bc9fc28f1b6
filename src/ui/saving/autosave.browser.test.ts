/*
 * Drives an autosave with fake timers and a mocked `save`, and checks what is sent, when, and
 * which status is shown. Each test writes through `begin`, then lets time pass, flushes or leaves
 * the editor. The outcomes are set on the mock: by default a save succeeds, and a test queues
 * failures or holds an answer back. The variable `text` plays the editor's field, which the
 * autosave reads through `readValue`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ReportedFailure } from '#transport/failures/errors.ts';
import { resetSession } from '#transport/session/generation.ts';
import { createAutosave, type SaveValue } from './autosave.ts';
import type { SaveOutcome } from './saveOutcome.ts';

let text: string;
const save = vi.fn<SaveValue>();

beforeEach(() => {
  vi.useFakeTimers();
  text = 'stored';
  // The reset also drops outcomes that an earlier test has queued but not used.
  save.mockReset().mockResolvedValue('saved');
});
afterEach(() => void vi.useRealTimers());

function begin() {
  const autosave = createAutosave({ save, readValue: () => text });
  // Makes the current text the one that counts as stored, so that writing it again needs no save.
  autosave.prime(text);
  const write = (next: string) => {
    text = next;
    autosave.changed();
  };
  return { ...autosave, write, shown: () => autosave.status.getState() };
}

/** Lets the next save wait. Returns a function that ends the save with an outcome. */
function answerLater(): (outcome: SaveOutcome) => void {
  // The promise runs its callback at once, so `answer` is set before the returned function can be
  // called.
  let answer: (outcome: SaveOutcome) => void;
  save.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  return (outcome) => answer(outcome);
}

test('saves a text when the user pauses', async () => {
  const { write, shown, saved } = begin();
  write('a');
  vi.advanceTimersByTime(1000);
  write('ab');
  vi.advanceTimersByTime(1000);
  // 2000 ms have passed since the first change, but only 1000 since the second, which started the
  // wait again. The save follows within the next 200 ms, and "a" is never sent.
  expect(shown()).toBe('pending');
  await vi.advanceTimersByTimeAsync(200);
  expect(save.mock.calls).toEqual([['ab']]);
  expect([shown(), saved()]).toEqual(['saved', true]);
});

test("doesn't save an unchanged text, but saves the original text again after another text was saved", async () => {
  const { write, flush, shown } = begin();
  write('a');
  write('stored');
  expect(await flush()).toBe(true);
  expect([shown(), save.mock.calls.length]).toEqual(['idle', 0]);
  write('a');
  await flush();
  // The text is now compared with "a", the last one saved, so the original text counts as a
  // change.
  write('stored');
  await flush();
  expect(save.mock.calls).toEqual([['a'], ['stored']]);
});

test('saves two changes one after the other, and a flush waits for both', async () => {
  const { write, flush, shown } = begin();
  const answer = answerLater();
  write('a');
  void flush();
  write('ab');
  const finished = flush();
  // The second flush must not send "ab" while the save of "a" is still unanswered.
  expect(save.mock.calls).toEqual([['a']]);
  answer('saved');
  expect(await finished).toBe(true);
  expect(save.mock.calls).toEqual([['a'], ['ab']]);
  expect(shown()).toBe('saved');
});

test('sends the text again after an error', async () => {
  const { write, flush, shown, unsaved } = begin();
  save.mockRejectedValueOnce(new Error('offline'));
  write('a');
  expect(await flush()).toBe(false);
  expect([shown(), unsaved()]).toEqual(['error', true]);
  // No new change is needed: the flush itself sends the failed text again, and this time the mock
  // answers with its default, "saved".
  expect(await flush()).toBe(true);
  expect(save).toHaveBeenCalledTimes(2);
});

test('sends nothing more after a conflict', async () => {
  const { write, flush, shown } = begin();
  save.mockResolvedValueOnce('conflict');
  write('a');
  await flush();
  // Even a new text isn't sent now, so the flush returns false and the count stays at 1.
  write('ab');
  expect(await flush()).toBe(false);
  expect([shown(), save.mock.calls.length]).toEqual(['conflict', 1]);
});

test.each([
  ['cannot be stored', () => save.mockResolvedValue('refused')],
  ['its writer may not change', () => save.mockRejectedValue(new ReportedFailure('no', {}, 403))],
  ['somebody has deleted', () => save.mockRejectedValue(new ReportedFailure('no', {}, 404))],
])(
  'tries only once to save a text that %s, and returns the text after the editor has closed',
  async (_, refuse) => {
    const { write, leave } = begin();
    refuse();
    write('a');
    // Not awaited yet, because timers that the promise may depend on run only in the next line.
    // Running them all would also reveal a second attempt.
    const words = leave();
    await vi.runAllTimersAsync();
    expect(await words).toBe('a');
    expect(save).toHaveBeenCalledTimes(1);
  },
);

test('neither saves nor returns a text if the user has signed out before the editor closes', async () => {
  const { write, leave } = begin();
  write('a');
  // The change is still waiting for its pause here, so the save that is due must be dropped.
  resetSession();
  const words = leave();
  await vi.runAllTimersAsync();
  expect(await words).toBe('');
  expect(save).not.toHaveBeenCalled();
});

test('saves the last text after the editor has closed, even if several attempts fail', async () => {
  const { write, flush, leave } = begin();
  const answer = answerLater();
  write('a');
  void flush();
  write('ab');
  void leave();
  // Changes the field after leaving. The later attempts must still send "ab", the text at the time
  // of leaving.
  text = 'gone';
  // The attempts for "ab" end in a rejection, then in the outcome "error", then in the default
  // "saved". With the held save of "a", that makes four calls.
  save.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce('error');
  answer('error');
  await vi.runAllTimersAsync();
  expect(save.mock.calls).toEqual([['a'], ['ab'], ['ab'], ['ab']]);
});

test.each([
  { after: 'when the network is back', change: () => {}, sent: ['a'] },
  { after: 'unless the user has signed out', change: resetSession, sent: [] },
])('saves the last text $after', async ({ change, sent }) => {
  const { write, leave } = begin();
  save.mockRejectedValue(new Error('offline'));
  write('a');
  const words = leave();
  await vi.advanceTimersByTimeAsync(100_000);
  // Also forgets the failed calls so far, so that only what is sent after the `online` event is
  // counted.
  save.mockReset().mockResolvedValue('saved');
  change();
  window.dispatchEvent(new Event('online'));
  expect(await words).toBe('');
  expect(save.mock.calls.flat()).toEqual(sent);
});
