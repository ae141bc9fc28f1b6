import '#base/unbuilt.ts';

/** Takes over the titles that the service finds for new threads. */
export const watchThreadTitles = (): (() => void) => () => undefined;
