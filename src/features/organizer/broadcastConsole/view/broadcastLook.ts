import { hasSound, isPaused } from '#features/recorderState/phase.ts';
import type { TextKey } from '#i18n/keys.ts';
import type { BroadcastPhase } from './workspaceProps.ts';

interface BroadcastLook {
  /** The label beside the name of the organizer. */
  status: TextKey;
  /** The text on the card. Undefined while the broadcast is running without problems. */
  description?: TextKey;
  /** Which group of buttons is shown. */
  actions: 'ending' | 'active' | 'finished' | 'idle';
}

/** Whether the broadcast is starting or ending, so that its buttons are disabled. */
export const isBroadcastBusy = ({ phase, busy }: BroadcastPhase): boolean =>
  busy !== undefined || phase === 'starting' || phase === 'stopping';

const live = 'conference.liveBadge';

/** The labels for a recording that continues without its broadcast. */
const withoutAudience = {
  ended: 'conference.phase.ended',
  takenOver: live,
  offAir: 'conference.phase.ended',
  // A user who no longer organizes the session can't find out whether it is still on the air.
  shutOut: 'record.dockRunning',
} as const;

/** Whether the broadcast has ended on all devices, as far as this device knows. */
export const isOffAir = ({ stopped, conferenceLoss: loss }: BroadcastPhase): boolean =>
  stopped === true && loss !== 'takenOver' && loss !== 'shutOut';

/** Returns the texts and the buttons for the state of a broadcast. */
export function broadcastLook(broadcast: BroadcastPhase): BroadcastLook {
  const { resuming, busy, stopped, conferenceLoss: loss, sentElsewhere, endedEarly } = broadcast;
  if (busy === 'completing') {
    // After the broadcast is over, only the private recording remains to be stopped.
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
