import { createListeners } from '#base/listeners.ts';

export interface RecordingUploadProgress {
  localId: string;
  uploadedBytes: number;
  /** Never below `uploadedBytes`. */
  totalBytes: number;
}

const followers = createListeners<[progress: RecordingUploadProgress]>((failure) =>
  console.error('[upload] a listener of the progress failed', failure),
);

/** Tells how far the uploads of recordings are. Returns what ends it. */
export const subscribeRecordingUploadProgress = followers.add;

export const tellUploadProgress = followers.tell;
