/*
 * Checks that `follow` replays stored events, waits for new ones and ends on abort.
 */
import { expect, test } from 'vitest';
import { EventLog } from './eventLog.ts';

test('yields earlier and new events until the listener leaves', async () => {
  const log = new EventLog<string>();
  log.add('before');
  const left = new AbortController();
  const heard = log.follow(0, left.signal);
  expect((await heard.next()).value).toBe('before');
  // Asked for before `add`, so the generator is already waiting when the event comes.
  const next = heard.next();
  log.add('next');
  expect((await next).value).toBe('next');
  const last = heard.next();
  left.abort();
  expect((await last).done).toBe(true);
});
