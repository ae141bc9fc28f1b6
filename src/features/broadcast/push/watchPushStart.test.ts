/*
 * Checks how `watchPushStart` turns the events of a push into a result. Each row plays its steps
 * on a fresh observer, then compares the outcome of `ready` with `before`, and the messages passed
 * to `onFailure` with `afterwards`.
 */
import { expect, test, vi } from 'vitest';
import { emptyObserver, type PushObserver } from './pushClient.ts';
import { watchPushStart } from './watchPushStart.ts';

type Step = (observer: PushObserver) => void;
const start: Step = (observer) => observer.onPushStarted();
const stop: Step = (observer) => observer.onPushStopped();
const fail =
  (code: number): Step =>
  (observer) =>
    observer.onError(code, 'refused');

test.each<[title: string, steps: Step[], before: string, afterwards: string[]]>([
  [
    'a camera that does not open before the start',
    [fail(1001)],
    'Volcengine push failed (1001): refused',
    [],
  ],
  ['a camera that does not open after the start', [start, fail(1001), fail(1003)], 'started', []],
  [
    'an error and then a stop',
    [start, fail(7), stop],
    'started',
    ['Volcengine push failed (7): refused'],
  ],
  ['a stop', [start, stop], 'started', ['Volcengine push stopped unexpectedly']],
  ['no event', [], 'Volcengine push did not start before timeout', []],
])('reports the result of a push with %s', async (_, steps, before, afterwards) => {
  const observer = emptyObserver();
  const onFailure = vi.fn();
  // Only the row without events has to wait for these 20 ms. In the other rows, a step settles
  // `ready` first.
  const watch = watchPushStart(observer, onFailure, 20);
  for (const step of steps) step(observer);
  const outcome = await watch.ready.then(
    () => 'started',
    (failure: Error) => failure.message,
  );
  expect(outcome).toBe(before);
  watch.dispose();
  // After `dispose`, a stop must no longer count as a failure. The row with capture errors after
  // the start would otherwise report one here.
  stop(observer);
  expect(onFailure.mock.calls.map(([failure]) => (failure as Error).message)).toEqual(afterwards);
});
