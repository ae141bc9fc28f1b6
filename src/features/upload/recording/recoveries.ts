import { registerRecordingParts } from '../recovery/recordingParts.ts';
import {
  completeSegmentedRecordingDirectFallback,
  discardSegmentedRecordingRecovery,
  prepareSegmentedRecordingDirectFallback,
} from '../segmented/sending/directFallback.ts';
import { resumeRecordingMultipartFromBackup } from '../segmented/sending/resume.ts';
import { lookAgainForUnsentRecordings } from '../unsent/unsentRecordings.ts';

export {
  activateRecordingUploadRecoveries,
  deactivateRecordingUploadRecoveries,
} from '../unsent/unsentRecordings.ts';

registerRecordingParts({
  resumeMultipart: resumeRecordingMultipartFromBackup,
  endUpload: prepareSegmentedRecordingDirectFallback,
  complete: completeSegmentedRecordingDirectFallback,
  discard: discardSegmentedRecordingRecovery,
  lookAgain: lookAgainForUnsentRecordings,
});
