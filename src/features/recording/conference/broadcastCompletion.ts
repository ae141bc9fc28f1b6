import '#base/unbuilt.ts';

/** Tells the service again of broadcasts whose end it has not heard of. */
export const startBroadcastCompletionRetry =
  (_userId: number): (() => void) =>
  () =>
    undefined;
