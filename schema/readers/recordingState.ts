import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';

const names = {
  [RecordingState.ACTIVE]: 'active',
  [RecordingState.PAUSING]: 'pausing',
  [RecordingState.PAUSED]: 'paused',
  [RecordingState.RESUMING]: 'resuming',
  [RecordingState.STOPPING]: 'stopping',
  [RecordingState.STOPPED]: 'stopped',
  [RecordingState.CANCELLED]: 'cancelled',
} as const;

export interface ActiveRecordingState {
  /** Of the recording. */
  id: string;
  state: (typeof names)[keyof typeof names];
  /** Decimal text. */
  revision: string;
}

/** Nothing for a recording without an id or in a state that this client does not know. */
export function mapActiveRecordingState(
  snapshot: RealtimeRecordingSnapshot,
): ActiveRecordingState | undefined {
  const id = snapshot.recording?.recordingId;
  if (!id || snapshot.state === RecordingState.UNSPECIFIED || !names[snapshot.state])
    return undefined;
  return { id, state: names[snapshot.state], revision: String(snapshot.stateRevision) };
}
