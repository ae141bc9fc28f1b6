import type { TextKey } from '#i18n/keys.ts';
import type { BroadcastPhase } from './workspaceProps.ts';

interface BroadcastLook {
  /** Beside the name of the organizer. */
  status: TextKey;
  /** On the card; absent while it tells whether the audience can follow. */
  description?: TextKey;
  /** Which buttons there are. */
  actions: 'finalizing' | 'active' | 'finished' | 'idle';
}

/** A recording has begun, and has not ended yet. */
export const isBroadcastActive = (phase: BroadcastPhase): boolean =>
  [phase.recording, phase.paused, phase.pausing, phase.resuming, phase.stopping].includes(true);

function pauseText({ paused, pausing, resuming }: BroadcastPhase): TextKey | undefined {
  if (paused && resuming) return 'conference.recordingControl.resuming';
  if (paused) return 'conference.recordingControl.paused';
  return pausing ? 'conference.recordingControl.pausing' : undefined;
}

/** What an organizer reads about a broadcast, and what they can do with it. */
export function broadcastLook(phase: BroadcastPhase): BroadcastLook {
  const { finalizing, finished, loss, sentElsewhere } = phase;
  const pause = pauseText(phase);
  if (finalizing) {
    const ending = 'conference.media.stopBroadcast';
    return { status: ending, description: ending, actions: 'finalizing' };
  }
  const isActive = isBroadcastActive(phase);
  const isEndedElsewhere = loss === 'ended';
  if (loss && isActive)
    return {
      status: pause ?? (loss === 'takenOver' ? 'conference.liveBadge' : 'conference.phase.ended'),
      description: `conference.takeOver.${isEndedElsewhere ? 'ending' : loss}`,
      actions: 'active',
    };
  const rest = finished ? 'conference.phase.ended' : 'conference.manage.readyToStart';
  const live = isActive ? undefined : 'conference.media.publisherIdle';
  const end = isEndedElsewhere ? 'conference.takeOver.ended' : 'conference.media.broadcastFinished';
  return {
    status: pause ?? (isActive || (sentElsewhere && !finished) ? 'conference.liveBadge' : rest),
    description: finished ? end : (pause ?? live),
    actions: (isActive && 'active') || (finished && 'finished') || 'idle',
  };
}
