import { singleFlight } from '#base/singleFlight.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
// A recording may end without a network, which could not bring this any more.
import '#features/moments/processing/watchRecordedMoment.ts';
import type { RealtimeFinishHandle } from '#features/realtime/session/finishHandle.ts';
import { attachConferenceMoment } from '#features/recorder/conference/attachMoment.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';

/** Follows what the service makes of a recording. */
export const followMoment = singleFlight(
  (momentId: number, preview: string) =>
    useMomentStore.getState().watchRecordedMoment(momentId, preview),
  String,
);

/** The recording is in its moment. */
export function markRecordingSaved(momentId: number, handle: RealtimeFinishHandle): void {
  if (handle.conferenceTarget) void attachConferenceMoment(momentId, handle.conferenceTarget);
  useRecorderStore.setState({ lastSavedMomentId: momentId });
  void followMoment(momentId, handle.transcriptPreview());
}
