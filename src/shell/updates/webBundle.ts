import '#unbuilt.ts';

/** Tells the native shell that this bundle has started cleanly. */
export const notifyWebBundleReady = (): Promise<void> => Promise.resolve();
