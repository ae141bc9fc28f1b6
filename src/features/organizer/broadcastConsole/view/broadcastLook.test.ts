/*
 * Tests how the fields of a broadcast are reduced to a stage, and how a pause changes the texts
 * shown for it. Both tests are tables of inputs, each merged over a common default, so a row names
 * only what sets it apart. The functions are called directly, without rendering.
 */
import { expect, test } from 'vitest';
import { testTarget } from '#models/conferences/testTarget.ts';
import { broadcastLook, stageOf } from './broadcastLook.ts';

const [phase, stopped] = ['recording', true] as const;
/**
 * The broadcast id separates 'interrupted' from 'notStarted' for an idle recorder.
 */
const target = { ...testTarget, broadcast_id: 3 };

// Neighbouring rows often differ in one field, which shows what decides: the phase 'stopping' is
// still 'onAir' until `stopped` is set, and a takeover becomes 'endingRecording' once 'completing'
// is added.
test.each([
  ['notStarted', { phase: 'idle', target: testTarget }],
  ['notStarted', { phase: 'starting', target: testTarget }],
  ['interrupted', { phase: 'idle' }],
  ['sentElsewhere', { phase: 'idle', sentElsewhere: true }],
  ['onAir', { phase }],
  ['onAir', { phase: 'stopping' }],
  ['stopping', { phase: 'stopping', stopped }],
  ['ending', { phase: 'paused', busy: 'completing' }],
  ['takenOver', { phase, stopped, conferenceLoss: 'takenOver' }],
  ['shutOut', { phase, stopped, conferenceLoss: 'shutOut' }],
  ['endingRecording', { phase, stopped, conferenceLoss: 'takenOver', busy: 'completing' }],
  ['finished', { phase: 'idle', stopped }],
  ['finishedEarly', { phase: 'idle', stopped, endedEarly: true }],
  ['finishedByOthers', { phase: 'idle', stopped, conferenceLoss: 'ended' }],
  ['continuedElsewhere', { phase: 'idle', stopped, conferenceLoss: 'takenOver' }],
] as const)('finds the stage "%s" for %o', (stage, broadcast) => {
  // The default target comes first, so that the rows with `testTarget` can replace it.
  expect(stageOf({ target, ...broadcast })).toBe(stage);
});

const paused = 'conference.recordingControl.paused';

// The last row shows the exception: after a takeover the status still says paused, but the
// description tells of the takeover.
test.each([
  ['the status and the description of a running broadcast', {}, [paused, paused]],
  [
    'both while it resumes',
    { resuming: true },
    Array(2).fill(paused.replace('paused', 'resuming')),
  ],
  [
    'only the status of a recording without an audience',
    { stopped, conferenceLoss: 'takenOver' } as const,
    [paused, 'conference.takeOver.takenOver'],
  ],
])('a pause replaces %s', (_, broadcast, texts) => {
  // Each row starts out paused and adds its own fields.
  const { status, description } = broadcastLook({ target, phase: 'paused', ...broadcast });
  expect([status, description]).toEqual(texts);
});
