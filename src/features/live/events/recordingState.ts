import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';

/** What is known of a recording that others make. */
export interface FollowedRecording {
  id: string;
  /** Empty while the service has not named the run. */
  runId: string;
  revision: bigint;
  /** Rises whenever another device goes on with the recording. */
  generation: bigint;
  state: RecordingState;
}

/** The newer state of the recording, or the known one when the snapshot is older, unsound or of another recording. */
export function mergeRecordingState(
  known: FollowedRecording | undefined,
  { recording, stateRevision: revision, generation, state }: RealtimeRecordingSnapshot,
  runId: string,
): FollowedRecording | undefined {
  const id = recording?.recordingId;
  const isKnownState = state >= RecordingState.ACTIVE && state <= RecordingState.CANCELLED;
  if (!id || revision <= 0n || generation <= 0n || !isKnownState) return known;
  if (known) {
    const isOther = known.id !== id || (known.runId && runId && known.runId !== runId);
    const isOlder = generation < known.generation || revision <= known.revision;
    if (isOther || isOlder) return known;
  }
  return { id, runId: runId || known?.runId || '', revision, generation, state };
}

const pauseLabels: Partial<Record<RecordingState, 'pausing' | 'paused' | 'resuming'>> = {
  [RecordingState.PAUSING]: 'pausing',
  [RecordingState.PAUSED]: 'paused',
  [RecordingState.RESUMING]: 'resuming',
};

/** Why nothing is heard at the moment; nothing while the recording runs. */
export const conferenceRecordingPauseLabel = (recording?: FollowedRecording) =>
  recording && pauseLabels[recording.state];
