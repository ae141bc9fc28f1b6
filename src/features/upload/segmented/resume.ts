export type RecordingResumeState = 'COMPLETED' | 'FINALIZING' | 'UPLOADING';

/** Sends the copy of a recording in parts, from wherever the last try ended. */
export async function resumeRecordingMultipartFromBackup(
  _recoveryId: string,
  _signal?: AbortSignal,
): Promise<RecordingResumeState> {
  throw new Error('Not there yet');
}
