import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { enumWord, type WordOf } from './enumWords.ts';

export interface ActiveRecordingState {
  /** The id of the recording. */
  id: string;
  state: WordOf<typeof RecordingState>;
  /** The revision of the state, as a decimal number. */
  revision: string;
}

/** Returns the state of a recording. Undefined if the recording has no id, or its state is unknown to this client. */
export function mapActiveRecordingState(
  snapshot: RealtimeRecordingSnapshot,
): ActiveRecordingState | undefined {
  const id = snapshot.recording?.recordingId;
  const state = enumWord(RecordingState, snapshot.state);
  return id && state ? { id, state, revision: String(snapshot.stateRevision) } : undefined;
}
