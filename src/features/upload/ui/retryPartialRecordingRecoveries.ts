/** Sends the local copies of a recording that has ended elsewhere. */
export function retryPartialRecordingRecoveries(
  _ownerId: number,
  _recordingId: string,
): Promise<void> {
  return Promise.reject(new Error('Not there yet'));
}

/** Does the same once the recording that now begins has ended. Gives what cancels it. */
export function scheduleRecordingRecoveryRetry(_ownerId: number, _recordingId: string): () => void {
  throw new Error('Not there yet');
}
