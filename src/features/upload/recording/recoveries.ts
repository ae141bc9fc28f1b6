/*
 * Makes the functions for recovering and deleting recordings available from one place. Loading it
 * also registers the operations that act on the parts of a recording.
 */
import { registerRecordingParts } from '../copies/recordingParts.ts';
import {
  completeSegmentedRecordingDirectFallback,
  discardSegmentedRecordingRecovery,
  prepareSegmentedRecordingDirectFallback,
} from '../pieces/sending/directFallback.ts';
import { resumeRecordingMultipartFromBackup } from '../pieces/sending/resume.ts';
import { lookAgainForUnsentRecordings } from '../unsent/unsentRecordings.ts';

export {
  activateRecordingUploadRecoveries,
  deactivateRecordingUploadRecoveries,
} from '../unsent/unsentRecordings.ts';

export { deleteRecordingsOf } from '../unsent/deleteRecordings.ts';

// Runs once, when the module is first loaded, so importing a single re-exported function is enough
// to register these.
registerRecordingParts({
  resumeMultipart: resumeRecordingMultipartFromBackup,
  endUpload: prepareSegmentedRecordingDirectFallback,
  complete: completeSegmentedRecordingDirectFallback,
  discard: discardSegmentedRecordingRecovery,
  lookAgain: lookAgainForUnsentRecordings,
});
