export type DirectFallbackState = 'COMPLETED' | 'FINALIZING' | 'READY';

/** Ends the upload in pieces, so that the whole file can be sent instead: READY. Unless it has arrived already. */
export async function prepareSegmentedRecordingDirectFallback(
  _localId: string,
  _signal?: AbortSignal,
  _fileSize?: number,
): Promise<DirectFallbackState> {
  throw new Error('Not there yet');
}
