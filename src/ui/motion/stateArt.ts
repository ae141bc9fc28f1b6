/** The situations that have an illustration of their own, in the order in which they are shown together. */
export const stateArtKinds = [
  'empty',
  'load-failed',
  'offline',
  'no-results',
  'locked',
  'not-found',
  'error',
  'processing',
  'mic-permission',
  'update-required',
] as const;

export type StateArtKind = (typeof stateArtKinds)[number];
export type StateArtSize = 'sm' | 'md' | 'lg';
