import { registerRecordingParts } from '../recovery/recordingParts.ts';
import { segmentedRecordings } from '../segmented/device/segmentedDatabase.ts';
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
  areHere: async (localId) => (await segmentedRecordings.getManifest(localId)) !== undefined,
  complete: completeSegmentedRecordingDirectFallback,
  discard: discardSegmentedRecordingRecovery,
  lookAgain: lookAgainForUnsentRecordings,
});
