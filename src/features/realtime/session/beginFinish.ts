import type { ConferenceRecordingTarget } from '#features/recording/conference/target.ts';
import type { RealtimeFinishHandle } from './finishHandle.ts';

/** Takes the stopped session out of the channel, which is free for the next recording, and follows it to its end. */
export function beginRealtimeFinish(
  _conferenceTarget?: ConferenceRecordingTarget,
): RealtimeFinishHandle {
  throw new Error('Not there yet');
}
