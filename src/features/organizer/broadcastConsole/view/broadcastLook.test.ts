import { expect, test } from 'vitest';
import { broadcastLook } from './broadcastLook.ts';

const control = 'conference.recordingControl';
const ready = 'conference.manage.readyToStart';

test.each([
  [
    { finalizing: true, recording: true, paused: true },
    ['conference.media.stopBroadcast', 'conference.media.stopBroadcast', 'finalizing'],
  ],
  [
    { recording: true, paused: true, resuming: true },
    [`${control}.resuming`, `${control}.resuming`, 'active'],
  ],
  [
    { recording: true, paused: true, pausing: true },
    [`${control}.paused`, `${control}.paused`, 'active'],
  ],
  [{ recording: true, pausing: true }, [`${control}.pausing`, `${control}.pausing`, 'active']],
  [{ recording: true }, ['conference.liveBadge', undefined, 'active']],
  [{ stopping: true }, ['conference.liveBadge', undefined, 'active']],
  [
    { finished: true },
    ['conference.phase.ended', 'conference.media.broadcastFinished', 'finished'],
  ],
  [
    { finished: true, loss: 'ended' as const },
    ['conference.phase.ended', 'conference.takeOver.ended', 'finished'],
  ],
  [
    { finished: true, loss: 'takenOver' as const, recording: true },
    ['conference.liveBadge', 'conference.takeOver.takenOver', 'active'],
  ],
  [
    { finished: true, loss: 'ended' as const, recording: true },
    ['conference.phase.ended', 'conference.takeOver.ending', 'active'],
  ],
  [{ sentElsewhere: true }, ['conference.liveBadge', 'conference.media.publisherIdle', 'idle']],
  [{ starting: true }, [ready, 'conference.media.publisherIdle', 'idle']],
])('%o', (phase, [status, description, actions]) => {
  expect(broadcastLook(phase)).toEqual({ status, description, actions });
});
