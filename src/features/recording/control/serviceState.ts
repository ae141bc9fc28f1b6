import { takeNewConnection } from '#features/realtime/transcription.ts';
import type { ManagedRecordingContinuity } from '#features/realtime/managed/continuity.ts';
import { hasEnded } from '#features/realtime/managed/device/deviceRecording.ts';
import { RecordingControlWaitTimeout } from '#features/realtime/managed/errors.ts';
import { recordingControlWaitMs } from '#features/realtime/managed/limits.ts';
import {
  type RecordingControl,
  RecordingControlAction,
} from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { t } from '#texts/texts.ts';
import { recorderErrorMessage } from '#features/recorder/recorderErrorMessage.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

const { ACTIVE, PAUSED, STOPPING } = RecordingState;

function assertUnended(snapshot: RealtimeRecordingSnapshot): void {
  if (snapshot.state === STOPPING || hasEnded(snapshot))
    throw new Error('Recording resume was superseded by an ended recording');
}

/** Where the recording stands at the service. Fails when it has ended there. */
export async function readServiceState(
  continuity: ManagedRecordingContinuity,
): Promise<'paused' | 'resuming' | 'recording'> {
  const snapshot = await continuity.refresh();
  assertUnended(snapshot);
  if (snapshot.state === PAUSED) return 'paused';
  return continuity.resuming ? 'resuming' : 'recording';
}

/** Pauses the recording at the service, which then holds all the audio before the pause. */
export async function pauseAtService(
  continuity: ManagedRecordingContinuity,
  known?: RecordingControl,
): Promise<void> {
  const pause = known ?? (await continuity.request(RecordingControlAction.PAUSE));
  await continuity.persisted();
  await continuity.seal(pause);
  const isPaused = (snapshot: RealtimeRecordingSnapshot) => {
    assertUnended(snapshot);
    return snapshot.state === PAUSED;
  };
  await continuity.waitFor(isPaused, recordingControlWaitMs, 'pause');
}

export const isActiveAtService = ({ snapshot }: ManagedRecordingContinuity): boolean =>
  snapshot?.state === ACTIVE;

/** A service that does not answer in time is asked once more over a new connection. */
export async function orOverNewConnection(
  agree: () => Promise<void>,
  isWanted: () => boolean,
): Promise<void> {
  try {
    await agree();
  } catch (failure) {
    const isLate = failure instanceof RecordingControlWaitTimeout && failure.stage !== undefined;
    if (!isLate || !isWanted() || !takeNewConnection()) throw failure;
    await agree();
  }
}

/** Those who run a conference are told what exactly has not been confirmed. */
export function controlErrorMessage(failure: unknown): string {
  const stage = failure instanceof RecordingControlWaitTimeout ? failure.stage : undefined;
  return stage && useRecorderStore.getState().conferenceTarget
    ? t(`conference.recordingControl.${stage}Timeout`)
    : recorderErrorMessage(failure);
}
