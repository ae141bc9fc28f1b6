import '#base/unbuilt.ts';

/** Asks who spoke in the moments that the user worked on last. */
export const MomentActivityWatchers = (): null => null;
