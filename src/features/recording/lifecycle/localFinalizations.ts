import '#base/unbuilt.ts';

/** Tries at once again to finish the recording files that the desktop shell could not finish yet. */
export const retryPendingLocalFinalizations = (): void => undefined;
