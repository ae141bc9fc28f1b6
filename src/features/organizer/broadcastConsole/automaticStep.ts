import { isRecording } from '#features/recorderState/phase.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import type { BroadcastOutput } from './broadcastOutput.ts';
import type { BroadcastState } from './consoleBroadcast.ts';
import { isOpened } from './openedBroadcast.ts';

type Recorder = Pick<
  RecorderState,
  'phase' | 'conferenceTarget' | 'conferenceLoss' | 'authoritativeStopRequestId'
>;

type Output = Pick<BroadcastOutput, 'isLeft' | 'isSending' | 'publisher' | 'mayComeBack'>;

/**
 * Returns what a console has to do after a change of the recorder or of the broadcast, without a click by the
 * organizer:
 *
 * - `end`: end the broadcast for everybody, because the service has requested it.
 * - `stopSending`: the recording was ended outside the console.
 * - `leaveAudience`: continue the recording in private, because the audience can't follow this device any more (see
 *   `ConferenceLoss`). If the microphone is off, there is nothing to record, and the recording ends.
 * - `comeBack`: send the recording again, for example after the organizer has returned to the console.
 * - `resume`: record and send again after a reload.
 */
export function automaticStep(
  recorder: Recorder,
  { target, stopped, busy, interruptedId, answeredStopId }: BroadcastState,
  output: Output,
): 'end' | 'stopSending' | 'leaveAudience' | 'comeBack' | 'resume' | undefined {
  const { phase, conferenceTarget, authoritativeStopRequestId: stopId } = recorder;
  if (busy || output.isLeft || phase === 'starting' || phase === 'stopping') return undefined;
  const isOnAir = isOpened(target) && !stopped;
  if (isOnAir && stopId && stopId !== answeredStopId) return 'end';
  if (output.isSending && !isRecording(recorder)) return 'stopSending';
  if (!isOnAir || !output.publisher) return undefined;
  // A recording that was started elsewhere isn't part of this broadcast, so it stays private.
  if (conferenceTarget?.broadcast_id === target.broadcast_id) {
    if (isRecording(recorder) && recorder.conferenceLoss) return 'leaveAudience';
    if (!output.isSending && output.mayComeBack) return 'comeBack';
  }
  return phase === 'idle' && interruptedId === target.broadcast_id ? 'resume' : undefined;
}
