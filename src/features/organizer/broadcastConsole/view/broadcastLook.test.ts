import { expect, test } from 'vitest';
import { broadcastLook } from './broadcastLook.ts';

const stop = 'conference.media.stopBroadcast';
const control = 'conference.recordingControl';
const ready = 'conference.manage.readyToStart';
const [phase, stopped] = ['recording', true] as const;

test.each([
  [{ phase: 'paused', busy: 'completing' } as const, [stop, stop, 'ending']],
  [
    { phase: 'paused', resuming: true } as const,
    [`${control}.resuming`, `${control}.resuming`, 'active'],
  ],
  [{ phase: 'paused' } as const, [`${control}.paused`, `${control}.paused`, 'active']],
  [{ phase }, ['conference.liveBadge', undefined, 'active']],
  [{ phase: 'stopping' } as const, ['conference.liveBadge', undefined, 'active']],
  [
    { phase: 'idle', stopped } as const,
    ['conference.phase.ended', 'conference.media.broadcastFinished', 'finished'],
  ],
  [
    { phase: 'idle', stopped, conferenceLoss: 'ended' } as const,
    ['conference.phase.ended', 'conference.takeOver.ended', 'finished'],
  ],
  [
    { phase: 'idle', stopped, endedEarly: true } as const,
    ['conference.phase.ended', 'conference.media.endedEarly', 'finished'],
  ],
  [
    { phase: 'idle', stopped, conferenceLoss: 'takenOver' } as const,
    ['conference.liveBadge', 'conference.takeOver.elsewhere', 'finished'],
  ],
  [
    { phase, stopped, conferenceLoss: 'takenOver', busy: 'completing' } as const,
    ['record.stopRecording', 'record.stopRecording', 'ending'],
  ],
  [
    { phase, stopped, conferenceLoss: 'takenOver' } as const,
    ['conference.liveBadge', 'conference.takeOver.takenOver', 'active'],
  ],
  [
    { phase, stopped, conferenceLoss: 'offAir' } as const,
    ['conference.phase.ended', 'conference.takeOver.offAir', 'active'],
  ],
  [
    { phase, stopped, conferenceLoss: 'shutOut' } as const,
    ['record.dockRunning', 'conference.takeOver.shutOut', 'active'],
  ],
  [
    { phase, stopped, conferenceLoss: 'ended' } as const,
    ['conference.phase.ended', 'conference.takeOver.ending', 'active'],
  ],
  [
    { phase: 'idle', sentElsewhere: true } as const,
    ['conference.liveBadge', 'conference.media.publisherIdle', 'idle'],
  ],
  [{ phase: 'starting' } as const, [ready, 'conference.media.publisherIdle', 'idle']],
])('shows the right texts and buttons for %o', (broadcast, [status, description, actions]) => {
  expect(broadcastLook(broadcast)).toEqual({ status, description, actions });
});
