/*
 * Checks `broadcastView` with small tables of cases, without rendering anything. The first table
 * covers the choice of the stage, the second the texts during a pause, and the third the detection
 * of an open rehearsal. In each table, one object of a case serves both as the broadcast and as
 * the recorder, merged over a shared target whose broadcast has been opened.
 */
import { expect, test } from 'vitest';
import { testTarget } from '#models/conferences/testTarget.ts';
import { broadcastView } from './broadcastView.ts';

/**
 * These two values let the rows below use the shorthand `{ phase }` and `{ stopped }`.
 */
const [phase, stopped] = ['recording', true] as const;
const evening = '2026-03-05T18:00:00Z';
/**
 * The broadcast starts 15 hours before its session, well beyond the 120 minutes that make it a
 * rehearsal when the start of a pause is unknown.
 */
const target = {
  ...testTarget,
  broadcast_id: 3,
  broadcast_started_at: evening,
  session_starts_at: '2026-03-06T09:00:00Z',
};

// The order of the checks matters here: `completing` gives "ending" only until `stopped` is set.
// Without `stoppedAtMs`, a stopped broadcast counts as finished, not as finished early.
test.each([
  ['notStarted', { phase: 'idle', target: testTarget }],
  ['notStarted', { phase: 'starting', target: testTarget }],
  ['interrupted', { phase: 'idle' }],
  ['sentElsewhere', { phase: 'idle', sentElsewhere: true }],
  ['onAir', { phase }],
  ['onAir', { phase: 'stopping' }],
  ['stopping', { phase: 'stopping', stopped }],
  ['ending', { phase: 'paused', busy: 'completing' }],
  ['finished', { phase: 'idle', stopped }],
  ['finished', { phase: 'idle', stopped, busy: 'completing' }],
  ['finishedEarly', { phase: 'idle', stopped, stoppedAtMs: Date.parse(evening) }],
] as const)('finds the stage "%s" for %o', (stage, broadcast) => {
  // A `target` in the row replaces the shared one, because the row is spread last.
  expect(broadcastView({ target, ...broadcast }, broadcast).stage).toBe(stage);
});

const paused = 'conference.recordingControl.paused';

// The running stage has no description of its own, so the text of the pause fills both fields.
test.each([
  ['the status and the description of a running broadcast', {}, [paused, paused]],
  [
    'both while it resumes',
    { resuming: true },
    Array(2).fill(paused.replace('paused', 'resuming')),
  ],
])('a pause replaces %s', (_, broadcast, texts) => {
  const { status, description } = broadcastView(
    { target, ...broadcast },
    { phase: 'paused', ...broadcast },
  );
  expect([status, description]).toEqual(texts);
});

/**
 * The start is 30 minutes ahead of the plan, between the limits of 10 and 120 minutes, so the time
 * of the pause decides.
 */
const soundCheck = { ...target, session_starts_at: '2026-03-05T18:30:00Z' };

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
  expect(broadcastView({ target, ...about }, about).rehearsedSince).toBe(since);
});
