import type { RealtimeRecordingCapabilities } from '#schema/vorlane/recording/v1/capabilities_pb.ts';
import { managedRecordingApi } from '../api.ts';

let asked: Promise<RealtimeRecordingCapabilities> | undefined;

const ask = () => managedRecordingApi.getRealtimeRecordingCapabilities(true);

/** Each start asks what the service can do before its microphone is open, so that the answer is there by then. */
export function askRecordingCapabilities(): void {
  asked = ask();
  asked.catch(() => {});
}

/** The answer to the start that is under way. It is good for one. */
export function readRecordingCapabilities(): Promise<RealtimeRecordingCapabilities> {
  const answer = asked ?? ask();
  asked = undefined;
  return answer;
}
