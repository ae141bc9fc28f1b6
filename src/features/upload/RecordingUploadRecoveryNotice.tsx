import '#base/unbuilt.ts';

/** Offers to upload, download or drop a recording that waits on this device. */
export const RecordingUploadRecoveryNotice = (): null => null;
