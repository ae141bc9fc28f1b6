import { expect, test } from 'vitest';
import { testTarget } from '#models/conferences/testTarget.ts';
import { rehearsedSince } from './rehearsedSince.ts';

const evening = '2026-03-05T18:00:00Z';
const target = {
  ...testTarget,
  broadcast_id: 3,
  broadcast_started_at: evening,
  session_starts_at: '2026-03-06T09:00:00Z',
};

test.each([
  ['was cut off', { phase: 'idle' }, evening],
  ['is paused', { phase: 'paused' }, evening],
  ['is sent from elsewhere', { phase: 'idle', sentElsewhere: true }, undefined],
  [
    'has begun a little early',
    { phase: 'idle', target: { ...target, session_starts_at: '2026-03-05T19:30:00Z' } },
    undefined,
  ],
] as const)('a broadcast that %s', (_, about, since) => {
  expect(rehearsedSince({ target, ...about })).toBe(since);
});
