export interface RecordingUploadProgress {
  localId: string;
  uploadedBytes: number;
  /** Never below `uploadedBytes`. */
  totalBytes: number;
}

const listeners = new Set<(progress: RecordingUploadProgress) => void>();

/** Tells how far the uploads of recordings are. Gives the end of it. */
export function subscribeRecordingUploadProgress(
  listener: (progress: RecordingUploadProgress) => void,
): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function tellUploadProgress(progress: RecordingUploadProgress): void {
  for (const listener of listeners) {
    try {
      listener(progress);
    } catch (failure) {
      console.error('[upload] a listener of the progress failed', failure);
    }
  }
}
