import { registerRecordingParts } from '../recovery/recordingParts.ts';
import {
  completeSegmentedRecordingDirectFallback,
  discardSegmentedRecordingRecovery,
  prepareSegmentedRecordingDirectFallback,
} from '../segmented/directFallback.ts';
import { resumeRecordingMultipartFromBackup } from '../segmented/resume.ts';

export { activateRecordingUploadRecoveries } from '../recovery/activate.ts';
export { deactivateRecordingUploadRecoveries } from '../recovery/shelf.ts';
export { deactivateSegmentedRecordingRecoveries } from '../segmented/period.ts';
export { activateSegmentedRecordingRecoveries } from '../segmented/scan.ts';

registerRecordingParts({
  resumeMultipart: resumeRecordingMultipartFromBackup,
  endUpload: prepareSegmentedRecordingDirectFallback,
  complete: completeSegmentedRecordingDirectFallback,
  discard: discardSegmentedRecordingRecovery,
});
