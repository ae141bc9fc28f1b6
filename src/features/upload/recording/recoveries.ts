import '#base/unbuilt.ts';

export { activateRecordingUploadRecoveries } from '../recovery/activate.ts';
export { deactivateRecordingUploadRecoveries } from '../recovery/shelf.ts';

/** The same for recordings that are sent while they are still being made. */
export function activateSegmentedRecordingRecoveries(_userId: number): void {}

export async function deactivateSegmentedRecordingRecoveries(): Promise<void> {}
