const ofPieces = 'segmented-recording-';
const ofFile = 'recovery-';

/** Returns the id under which the whole file of a recording is stored. */
export const fileIdOf = (localId: string): string =>
  localId.startsWith(ofFile) ? localId.slice(ofFile.length) : ofPieces + localId;

/** Returns the id of the recording to which a stored file belongs. */
export const recordingIdOf = (fileId: string): string =>
  fileId.startsWith(ofPieces) ? fileId.slice(ofPieces.length) : ofFile + fileId;
