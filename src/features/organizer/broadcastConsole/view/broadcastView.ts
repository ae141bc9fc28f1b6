import { hasSound, isPaused } from '#features/recorderState/phase.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import type { TextKey } from '#i18n/keys.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { BroadcastState } from '../consoleBroadcast.ts';

/** The texts and buttons of a stage. */
interface StageView {
  /** The label beside the name of the organizer. */
  status: TextKey;
  /** The text on the card. Undefined while the broadcast is running without problems. */
  description?: TextKey;
  /** The label of the button that starts, resumes or takes over a broadcast. Without a label, there is no button. */
  begin?: TextKey;
  /** The label of the button that ends the broadcast. */
  end?: TextKey;
  /** Whether this device records, so that there is a button to pause. */
  isRecorded?: boolean;
}

const live = 'conference.liveBadge';
const over = 'conference.phase.ended';
const startAgain = 'conference.manage.startAnotherLive';
const endBroadcast = 'conference.media.stopBroadcast';

const stages = {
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

  // Nothing is recorded any more.
  finished: { status: over, description: 'conference.media.broadcastFinished', begin: startAgain },
  finishedEarly: { status: over, description: 'conference.media.endedEarly', begin: startAgain },
} satisfies Record<string, StageView>;

/** What a console shows of its broadcast. */
export interface BroadcastView extends StageView {
  /** The state of the broadcast, as its organizer sees it. */
  stage: keyof typeof stages;
  isStarting: boolean;
  /** Whether the broadcast is starting or ending, so that its buttons are disabled. */
  isBusy: boolean;
  isPaused: boolean;
  /** Whether the broadcast is over for this device, or is being ended. */
  isOver: boolean;
  /** When a rehearsal began that is still open, but paused or interrupted. Otherwise undefined. */
  rehearsedSince?: string;
}

interface ShownBroadcast extends Partial<Pick<BroadcastState, 'busy' | 'stopped' | 'stoppedAtMs'>> {
  target: ConferenceRecordingTarget;
  /** Set when another device has opened the broadcast and it hasn't ended. */
  sentElsewhere?: boolean;
  /** When the last pause began. Undefined after a reload of the page. */
  pausedAtMs?: number;
}

type ShownRecorder = Pick<RecorderState, 'phase'> & Partial<Pick<RecorderState, 'resuming'>>;

/** Returns the first stage that applies. A pause is no stage, because it can occur in several of them. */
function stageOf(broadcast: ShownBroadcast, recorder: ShownRecorder): BroadcastView['stage'] {
  const { target, busy, stopped, stoppedAtMs = Infinity } = broadcast;
  if (busy === 'completing' && !stopped) return 'ending';
  if (hasSound(recorder)) return stopped ? 'stopping' : 'onAir';
  if (stopped) {
    // The audience can't watch a broadcast that ended before the planned start of its session.
    return stoppedAtMs < Date.parse(target.session_starts_at ?? '') ? 'finishedEarly' : 'finished';
  }
  if (target.broadcast_id === undefined) return 'notStarted';
  return broadcast.sentElsewhere ? 'sentElsewhere' : 'interrupted';
}

const minuteMs = 60_000;

function rehearsedSince(
  { target, stopped, sentElsewhere, pausedAtMs }: ShownBroadcast,
  { phase }: ShownRecorder,
): string | undefined {
  const { broadcast_id, broadcast_started_at: startedAt = '', session_starts_at = '' } = target;
  const isInterrupted = phase === 'paused' || phase === 'idle';
  if (!isInterrupted || stopped || sentElsewhere || broadcast_id === undefined) return undefined;
  const plannedMs = Date.parse(session_starts_at);
  const aheadMs = plannedMs - Date.parse(startedAt);
  // A talk may begin a little early, and be paused later. If the start of the pause is unknown, only a broadcast that
  // began long before the planned time counts as a rehearsal.
  const isRehearsal =
    pausedAtMs === undefined
      ? aheadMs > 120 * minuteMs
      : aheadMs > 10 * minuteMs && pausedAtMs < plannedMs;
  return isRehearsal ? startedAt : undefined;
}

/** Returns the texts and buttons for a broadcast, and what they depend on. */
export function broadcastView(broadcast: ShownBroadcast, recorder: ShownRecorder): BroadcastView {
  const { busy, stopped = false } = broadcast;
  const { phase, resuming } = recorder;
  const stage = stageOf(broadcast, recorder);
  const view: StageView = stages[stage];
  const pauseText =
    view.isRecorded && isPaused(recorder)
      ? (`conference.recordingControl.${resuming ? 'resuming' : 'paused'}` as const)
      : undefined;
  return {
    ...view,
    status: pauseText ?? view.status,
    description: view.description ?? pauseText,
    stage,
    isStarting: busy === 'preparing' || phase === 'starting',
    isBusy: busy !== undefined || phase === 'starting' || phase === 'stopping',
    isPaused: isPaused(recorder),
    isOver: busy === 'completing' || stopped,
    rehearsedSince: rehearsedSince(broadcast, recorder),
  };
}
