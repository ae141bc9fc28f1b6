import type { RealtimeFinishHandle } from '#features/realtime/session/finishHandle.ts';
import type { SegmentedRecordingFinish } from '#features/upload/pieces/capture/captureFinish.ts';
import type { RecordingUploadRecoveryRegistration } from '#features/upload/copies/register.ts';
import type { LocalCommit } from '#features/recorder/localCommits.ts';
import type { PreparedTake } from '../take/take.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
// A recording may end without a network, which could not bring this any more.
import '#features/moments/processing/watchRecordedMoment.ts';
import { attachConferenceMoment } from '#features/recorder/conference/attachMoment.ts';
import { showSavedMoment } from '#features/recorder/changes.ts';

/** One stopped recording on its way into a moment. Several may be under way, each with what is its own. */
export interface RecordingFinish {
  readonly take: PreparedTake;
  /** Knows the last words and the moment of the live session. */
  readonly handle: RealtimeFinishHandle;
  /** Aborted when the user is gone. */
  readonly signal: AbortSignal;
  /** As the clock has counted. */
  readonly durationSec: number;
  readonly commit: LocalCommit;
  /** The copy that was sent in pieces while it was recorded. */
  readonly pieces?: SegmentedRecordingFinish;
  /** The whole file, kept on this device until a moment holds it. */
  kept?: RecordingUploadRecoveryRegistration & { size: number };
}

/** Follows what the service makes of a recording. */
export const followMoment = singleFlight(
  (momentId: number, preview: string) =>
    useMomentStore.getState().watchRecordedMoment(momentId, preview),
  String,
);

/** The recording is in its moment. */
export function markRecordingSaved(momentId: number, { take, handle }: RecordingFinish): void {
  const { conferenceTarget } = take.request;
  if (conferenceTarget) void attachConferenceMoment(momentId, conferenceTarget);
  showSavedMoment(momentId, take.identity.idempotencyKey);
  void followMoment(momentId, handle.transcriptPreview());
}
