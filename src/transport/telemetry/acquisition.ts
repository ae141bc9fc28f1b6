import '#unbuilt.ts';

/** Tells the service once where this install came from. It never fails. */
export const runAcquisition = (): Promise<void> => Promise.resolve();
