import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';

/** The state of a recording that is made on another device. */
export interface FollowedRecording {
  id: string;
  /** Empty until the service has sent the id of the run. */
  runId: string;
  revision: bigint;
  /** Rises whenever another device continues the recording. */
  generation: bigint;
  state: RecordingState;
}

/** Returns the state from the snapshot, or the known state if the snapshot is older or invalid. */
export function mergeRecordingState(
  followed: FollowedRecording | undefined,
  { recording, stateRevision: revision, generation, state }: RealtimeRecordingSnapshot,
  runId: string,
): FollowedRecording | undefined {
  const id = recording?.recordingId;
  const isKnownState = state >= RecordingState.ACTIVE && state <= RecordingState.CANCELLED;
  if (!id || revision <= 0n || generation <= 0n || !isKnownState) return followed;
  if (followed) {
    const isOther = followed.id !== id || (followed.runId && runId && followed.runId !== runId);
    const isOlder = generation < followed.generation || revision <= followed.revision;
    if (isOther || isOlder) return followed;
  }
  return { id, runId: runId || followed?.runId || '', revision, generation, state };
}

const pauseLabels: Partial<Record<RecordingState, 'pausing' | 'paused' | 'resuming'>> = {
  [RecordingState.PAUSING]: 'pausing',
  [RecordingState.PAUSED]: 'paused',
  [RecordingState.RESUMING]: 'resuming',
};

/** Returns why the recording has no new sound, or undefined while it runs. */
export const conferenceRecordingPauseLabel = (recording?: FollowedRecording) =>
  recording && pauseLabels[recording.state];
