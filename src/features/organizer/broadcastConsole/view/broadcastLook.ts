import { hasSound, isPaused } from '#features/recorderState/phase.ts';
import type { TextKey } from '#i18n/keys.ts';
import type { BroadcastPhase } from './workspaceProps.ts';

interface BroadcastLook {
  /** Beside the name of the organizer. */
  status: TextKey;
  /** On the card; absent while it tells whether the audience can follow. */
  description?: TextKey;
  /** Which buttons there are. */
  actions: 'ending' | 'active' | 'finished' | 'idle';
}

/** It begins or ends, and nobody can change that now. */
export const isBroadcastBusy = ({ phase, busy }: BroadcastPhase): boolean =>
  busy !== undefined || phase === 'starting' || phase === 'stopping';

const live = 'conference.liveBadge';

/** How a session is doing whose audience no longer follows this device. */
const withoutAudience = {
  ended: 'conference.phase.ended',
  takenOver: live,
  offAir: 'conference.phase.ended',
  // Nobody tells its organizer more.
  shutOut: 'record.dockRunning',
} as const;

/** As far as this device knows, nobody sends the session any more. */
export const isOffAir = ({ stopped, conferenceLoss: loss }: BroadcastPhase): boolean =>
  stopped === true && loss !== 'takenOver' && loss !== 'shutOut';

/** What an organizer reads about a broadcast, and what they can do with it. */
export function broadcastLook(broadcast: BroadcastPhase): BroadcastLook {
  const { resuming, busy, stopped, conferenceLoss: loss, sentElsewhere, endedEarly } = broadcast;
  if (busy === 'completing') {
    // What is recorded after its end belongs to its user alone.
    const ending = stopped && loss ? 'record.stopRecording' : 'conference.media.stopBroadcast';
    return { status: ending, description: ending, actions: 'ending' };
  }
  const isEndedElsewhere = loss === 'ended';
  const minutes = isEndedElsewhere
    ? 'conference.takeOver.ended'
    : 'conference.media.broadcastFinished';
  const end = endedEarly ? 'conference.media.endedEarly' : minutes;
  if (!hasSound(broadcast)) {
    if (isOffAir(broadcast))
      return { status: 'conference.phase.ended', description: end, actions: 'finished' };
    if (stopped)
      return { status: live, description: 'conference.takeOver.elsewhere', actions: 'finished' };
    return {
      status: sentElsewhere ? live : 'conference.manage.readyToStart',
      description: 'conference.media.publisherIdle',
      actions: 'idle',
    };
  }
  const pause = isPaused(broadcast)
    ? (`conference.recordingControl.${resuming ? 'resuming' : 'paused'}` as const)
    : undefined;
  const recorded = stopped ? end : pause;
  return {
    status: pause ?? (loss ? withoutAudience[loss] : live),
    description: loss ? `conference.takeOver.${isEndedElsewhere ? 'ending' : loss}` : recorded,
    actions: 'active',
  };
}
