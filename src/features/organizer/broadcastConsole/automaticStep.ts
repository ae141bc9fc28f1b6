import { isRecording } from '#features/recorderState/phase.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import type { BroadcastOutput } from './broadcastOutput.ts';
import type { BroadcastState } from './consoleBroadcast.ts';
import { isOpened } from './openedBroadcast.ts';

type Recorder = Pick<RecorderState, 'phase' | 'conferenceTarget' | 'authoritativeStopRequestId'>;

type Output = Pick<BroadcastOutput, 'state' | 'publisher' | 'maySendAgain'>;

/**
 * Returns what a console has to do after a change of the recorder or of the broadcast, without a click by the
 * organizer:
 *
 * - `end`: end the broadcast for everybody, because the service has requested it.
 * - `stopSending`: the recording was ended outside the console.
 * - `sendAgain`: send the recording again, for example after the organizer has returned to the console.
 * - `resume`: record and send again after a reload.
 */
export function automaticStep(
  recorder: Recorder,
  { target, stopped, busy, interruptedId, answeredStopId }: BroadcastState,
  output: Output,
): 'end' | 'stopSending' | 'sendAgain' | 'resume' | undefined {
  const { phase, conferenceTarget, authoritativeStopRequestId: stopId } = recorder;
  if (busy || output.state === 'left' || phase === 'starting' || phase === 'stopping')
    return undefined;
  const isSending = output.state === 'sending';
  const isBroadcastOpen = isOpened(target) && !stopped;
  if (isBroadcastOpen && stopId && stopId !== answeredStopId) return 'end';
  if (isSending && !isRecording(recorder)) return 'stopSending';
  if (!isBroadcastOpen || !output.publisher) return undefined;
  // A recording that was started elsewhere isn't part of this broadcast, so it stays private.
  const isOfBroadcast = conferenceTarget?.broadcast_id === target.broadcast_id;
  if (isOfBroadcast && !isSending && output.maySendAgain) return 'sendAgain';
  return phase === 'idle' && interruptedId === target.broadcast_id ? 'resume' : undefined;
}
