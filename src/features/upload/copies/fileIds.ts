const ofPieces = 'segmented-recording-';
const ofFile = 'recovery-';

/** What the whole file of a recording is stored under. */
export const fileIdOf = (localId: string): string =>
  localId.startsWith(ofFile) ? localId.slice(ofFile.length) : ofPieces + localId;

/** The recording that a stored file belongs to. Earlier versions have kept one that had grown beside the shorter one. */
export const recordingIdOf = (fileId: string): string =>
  fileId.startsWith(ofPieces)
    ? fileId.slice(ofPieces.length).replace(/-bytes-\d+$/, '')
    : ofFile + fileId;
