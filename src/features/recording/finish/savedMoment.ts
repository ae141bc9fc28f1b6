import { singleFlight } from '#base/singleFlight.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
// A recording may end without a network, which could not bring this any more.
import '#features/moments/processing/watchRecordedMoment.ts';
import { attachConferenceMoment } from '#features/recorder/conference/attachMoment.ts';
import { showSavedMoment } from '#features/recorder/changes.ts';
import type { RecordingFinish } from './recordingFinish.ts';

/** Follows what the service makes of a recording. */
export const followMoment = singleFlight(
  (momentId: number, preview: string) =>
    useMomentStore.getState().watchRecordedMoment(momentId, preview),
  String,
);

/** The recording is in its moment. */
export function markRecordingSaved(momentId: number, { take, handle }: RecordingFinish): void {
  if (take.conferenceTarget) void attachConferenceMoment(momentId, take.conferenceTarget);
  showSavedMoment(momentId);
  void followMoment(momentId, handle.transcriptPreview());
}
