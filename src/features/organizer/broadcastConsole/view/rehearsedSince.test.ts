/*
 * Checks when `rehearsedSince` returns the start time of a broadcast, which marks it as a
 * rehearsal that is still open, and when it returns undefined.
 */
import { expect, test } from 'vitest';
import { testTarget } from '#models/conferences/testTarget.ts';
import { rehearsedSince } from './rehearsedSince.ts';

const evening = '2026-03-05T18:00:00Z';
/**
 * Starts 15 hours before the session, so it counts as a rehearsal even if the start of the pause
 * is unknown.
 */
const target = {
  ...testTarget,
  broadcast_id: 3,
  broadcast_started_at: evening,
  session_starts_at: '2026-03-06T09:00:00Z',
};

const soundCheck = { ...target, session_starts_at: '2026-03-05T18:30:00Z' };

// Without a known pause, a lead of 90 minutes is too short, as the limit is 120. With a known
// pause, a lead of 30 minutes suffices if the pause began before the planned start, but a lead of
// 8 minutes doesn't exceed the required 10.
test.each([
  ['was interrupted', { phase: 'idle' }, evening],
  ['is paused', { phase: 'paused' }, evening],
  ['is sent by another device', { phase: 'idle', sentElsewhere: true }, undefined],
  [
    'started shortly before the planned time',
    { phase: 'idle', target: { ...target, session_starts_at: '2026-03-05T19:30:00Z' } },
    undefined,
  ],
  [
    'was paused before its talk',
    { phase: 'paused', target: soundCheck, pausedAtMs: Date.parse('2026-03-05T18:05:00Z') },
    evening,
  ],
  [
    'is paused for the first break of its talk',
    { phase: 'paused', target: soundCheck, pausedAtMs: Date.parse('2026-03-05T19:00:00Z') },
    undefined,
  ],
  [
    'began a few minutes early',
    {
      phase: 'paused',
      target: { ...target, session_starts_at: '2026-03-05T18:08:00Z' },
      pausedAtMs: Date.parse('2026-03-05T18:05:00Z'),
    },
    undefined,
  ],
] as const)('finds out whether a broadcast that %s is an open rehearsal', (_, about, since) => {
  expect(rehearsedSince({ target, ...about })).toBe(since);
});
