import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls that load and change the speaker map of a run. */
export const speakerMapApi = lazyApi(() => import('./calls.ts'));
