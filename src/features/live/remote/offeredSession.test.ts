/*
 * Checks, row by row, which recording `offeredSession` shows, which one it offers only on request,
 * and whether the shown one is missing from the service's list. A row overrides a few default
 * inputs, and `offer` reduces the result to two moment ids and a flag that can be compared
 * directly.
 */
import { expect, test } from 'vitest';
import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import { offeredSession } from './offeredSession.ts';

/**
 * Holds just the fields that `offeredSession` reads, hence the cast.
 */
const session = (id: number, status = 'running') =>
  ({ moment: { id }, summary_run: { run_id: `run-${id}`, status } }) as ActiveRecordingSession;
const [one, two, ended] = [session(1), session(2), session(3, 'completed')];

const offer = (more: Partial<Parameters<typeof offeredSession>[0]>) => {
  // The empty list means that the service has answered with no recordings. That differs from
  // `undefined`, for which nothing is reported as missing.
  const offers = {
    listed: [],
    localMomentIds: new Set([]),
    dismissedRunIds: [],
    finishedRunIds: [],
  };
  const {
    session: shown,
    dismissedSession,
    producerMissing,
  } = offeredSession({ ...offers, ...more });
  return [shown?.moment.id, dismissedSession?.moment.id, producerMissing];
};

// For example, `lastOffered: ended` with the default empty list gives `[3, undefined, true]`: the
// status of the recording on the screen isn't checked, so 3 stays although it is completed, and no
// listed run matches `run-3`. If both runs are dismissed, only the first, 1, is offered as a way
// back.
test.each<[string, Parameters<typeof offer>[0], ReturnType<typeof offer>]>([
  ['the first running recording', { listed: [ended, one, two] }, [1, undefined, false]],
  [
    'no recording of this device',
    { listed: [one], localMomentIds: new Set([1]) },
    [undefined, undefined, false],
  ],
  ['the recording on the screen', { listed: [one, two], lastOffered: two }, [2, undefined, false]],
  [
    'the recording on the screen, though the service no longer lists it',
    { lastOffered: ended },
    [3, undefined, true],
  ],
  [
    'the recording on the screen, before the service has answered',
    { listed: undefined, lastOffered: one },
    [1, undefined, false],
  ],
  [
    'no recording that turns out to belong to this device',
    { lastOffered: one, localMomentIds: new Set([1]) },
    [undefined, undefined, false],
  ],
  [
    'the next recording after the user has seen the end of the first',
    { listed: [one, two], lastOffered: one, finishedRunIds: ['run-1'] },
    [2, undefined, false],
  ],
  [
    'a way back to a recording that the user has closed',
    { listed: [one, two], lastOffered: one, dismissedRunIds: ['run-1', 'run-2'] },
    [undefined, 1, false],
  ],
  [
    'only a way to a recording if another has just ended here',
    { listed: [one], hasJustRecorded: true },
    [undefined, 1, false],
  ],
])('offers %s', (_, offers, expected) => {
  expect(offer(offers)).toEqual(expected);
});
