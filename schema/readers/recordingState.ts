import {
  type RealtimeRecordingSnapshot,
  RecordingState,
} from '#schema/vorlane/recording/v1/state_pb.ts';
import { enumWord, type WordOf } from './enumWords.ts';

export interface ActiveRecordingState {
  /** Of the recording. */
  id: string;
  state: WordOf<typeof RecordingState>;
  /** Decimal text. */
  revision: string;
}

/** Nothing for a recording without an id or in a state that this client does not know. */
export function mapActiveRecordingState(
  snapshot: RealtimeRecordingSnapshot,
): ActiveRecordingState | undefined {
  const id = snapshot.recording?.recordingId;
  const state = enumWord(RecordingState, snapshot.state);
  return id && state ? { id, state, revision: String(snapshot.stateRevision) } : undefined;
}
