import '#base/unbuilt.ts';

/** Takes up the uploads of recordings that the user's earlier sessions left unfinished. */
export async function activateRecordingUploadRecoveries(_userId: number): Promise<void> {}

export function deactivateRecordingUploadRecoveries(): void {}

/** The same for recordings that are sent while they are still being made. */
export function activateSegmentedRecordingRecoveries(_userId: number): void {}

export async function deactivateSegmentedRecordingRecoveries(): Promise<void> {}
