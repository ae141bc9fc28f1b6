import { hasSound, isPaused } from '#features/recorderState/phase.ts';
import type { TextKey } from '#i18n/keys.ts';
import type { BroadcastPhase, BroadcastWorkspaceProps } from './workspaceProps.ts';

interface BroadcastLook {
  /** The label beside the name of the organizer. */
  status: TextKey;
  /** The text on the card. Undefined while the broadcast is running without problems. */
  description?: TextKey;
  /** The label of the button that starts, resumes or takes over a broadcast. Without a label, there is no button. */
  begin?: TextKey;
  /** The label of the button that ends the broadcast, or the recording that remains of it. */
  end?: TextKey;
  /** Whether this device records, so that there is a button to pause. */
  isRecorded?: boolean;
}

const live = 'conference.liveBadge';
const over = 'conference.phase.ended';
const startAgain = 'conference.manage.startAnotherLive';
const endBroadcast = 'conference.media.stopBroadcast';
const endRecording = 'record.stopRecording';

const withoutAudience = { begin: startAgain, end: endRecording, isRecorded: true } as const;

const looks = {
  notStarted: {
    status: 'conference.manage.readyToStart',
    description: 'conference.media.publisherIdle',
    begin: 'conference.media.startBroadcast',
  },
  /** This device has opened the broadcast and stopped sending, so the audience is waiting. */
  interrupted: {
    status: 'conference.recordingControl.paused',
    description: 'conference.takeOver.interrupted',
    begin: 'conference.manage.resumeLive',
    end: endBroadcast,
  },
  sentElsewhere: {
    status: live,
    description: 'conference.takeOver.elsewhere',
    begin: 'conference.takeOver.confirm',
    end: endBroadcast,
  },
  onAir: { status: live, end: endBroadcast, isRecorded: true },
  /** The broadcast is over, and its last sound is still being recorded. */
  stopping: {
    status: live,
    description: 'conference.media.broadcastFinished',
    end: endBroadcast,
    isRecorded: true,
  },
  ending: { status: endBroadcast, description: endBroadcast, end: endBroadcast },

  // The recording continues without its audience. These stages have the names of the recorder's `conferenceLoss`.
  takenOver: { ...withoutAudience, status: live, description: 'conference.takeOver.takenOver' },
  offAir: { ...withoutAudience, status: over, description: 'conference.takeOver.offAir' },
  ended: { ...withoutAudience, status: over, description: 'conference.takeOver.ending' },
  shutOut: {
    ...withoutAudience,
    // A user who no longer organizes the session can't find out whether it is still on the air.
    status: 'record.dockRunning',
    description: 'conference.takeOver.shutOut',
  },
  endingRecording: { status: endRecording, description: endRecording, end: endRecording },

  // Nothing is recorded any more.
  finished: { status: over, description: 'conference.media.broadcastFinished', begin: startAgain },
  finishedEarly: { status: over, description: 'conference.media.endedEarly', begin: startAgain },
  finishedByOthers: { status: over, description: 'conference.takeOver.ended', begin: startAgain },
  continuedElsewhere: {
    status: live,
    description: 'conference.takeOver.elsewhere',
    begin: startAgain,
  },
} satisfies Record<string, BroadcastLook>;

/** A state of a broadcast, as its organizer sees it. */
type BroadcastStage = keyof typeof looks;

/** Whether the broadcast is starting or ending, so that its buttons are disabled. */
export const isBroadcastBusy = ({ phase, busy }: BroadcastPhase): boolean =>
  busy !== undefined || phase === 'starting' || phase === 'stopping';

/** Whether the broadcast has ended on all devices, as far as this device knows. */
export const isOffAir = ({ stopped, conferenceLoss: loss }: BroadcastPhase): boolean =>
  stopped === true && loss !== 'takenOver' && loss !== 'shutOut';

type Shown = BroadcastPhase & Pick<BroadcastWorkspaceProps, 'target'>;

/** Returns the first stage that applies. A pause is no stage, because it can occur in several of them. */
export function stageOf(broadcast: Shown): BroadcastStage {
  const { busy, stopped, conferenceLoss: loss } = broadcast;
  if (busy === 'completing') return stopped && loss ? 'endingRecording' : 'ending';
  if (hasSound(broadcast)) {
    if (loss) return loss;
    return stopped ? 'stopping' : 'onAir';
  }
  if (stopped) {
    if (!isOffAir(broadcast)) return 'continuedElsewhere';
    if (broadcast.endedEarly) return 'finishedEarly';
    return loss === 'ended' ? 'finishedByOthers' : 'finished';
  }
  if (broadcast.target.broadcast_id === undefined) return 'notStarted';
  return broadcast.sentElsewhere ? 'sentElsewhere' : 'interrupted';
}

/** Returns the texts and the buttons for the state of a broadcast. */
export function broadcastLook(broadcast: Shown): BroadcastLook {
  const look: BroadcastLook = looks[stageOf(broadcast)];
  if (!look.isRecorded || !isPaused(broadcast)) return look;
  const status =
    `conference.recordingControl.${broadcast.resuming ? 'resuming' : 'paused'}` as const;
  return { description: status, ...look, status };
}
