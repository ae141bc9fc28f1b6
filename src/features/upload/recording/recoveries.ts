import { registerRecordingParts } from '../recovery/recordingParts.ts';
import {
  completeSegmentedRecordingDirectFallback,
  discardSegmentedRecordingRecovery,
  prepareSegmentedRecordingDirectFallback,
} from '../segmented/directFallback.ts';
import { resumeRecordingMultipartFromBackup } from '../segmented/resume.ts';
import * as segmented from '../segmented/scan.ts';

export { activateRecordingUploadRecoveries } from '../recovery/activate.ts';
export { deactivateRecordingUploadRecoveries } from '../recovery/shelf.ts';
export { deactivateSegmentedRecordingRecoveries } from '../segmented/period.ts';

registerRecordingParts({
  resumeMultipart: resumeRecordingMultipartFromBackup,
  endUpload: prepareSegmentedRecordingDirectFallback,
  complete: completeSegmentedRecordingDirectFallback,
  discard: discardSegmentedRecordingRecovery,
});

/** Nobody waits for it: what cannot be looked through today is there at the next sign-in. */
export const activateSegmentedRecordingRecoveries = (userId: number): void =>
  void segmented
    .activateSegmentedRecordingRecoveries(userId)
    .catch((failure: unknown) => console.error('[upload] looking for recordings failed', failure));
